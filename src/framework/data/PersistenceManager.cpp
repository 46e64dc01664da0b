#include "framework/data/PersistenceManager.h"

#include "framework/IDTMBaseCallback.h"
#include "framework/IDTMStatus.h"
#include "framework/base/BaseException.h"
#include "framework/base/Logger.h"
#include "framework/data/DeviceType.h"
#include "framework/data/StorageHeader.h"
#include "framework/data/StreamWrapper.h"
#include "framework/frame/IContainerServices.h"
#include "framework/frame/IDTMNotification.h"

#include <algorithm>

// The format of a saved data set. Add new data only at the end, so that older versions can ignore it.
//
//     header                               since version 1, see StorageHeader.h
//     device type, as XML
//     state of the data set                since version 2
//     "modified in device" flag            since version 3
//     repository                           since version 4
//     one string for each object that was added with RegisterPersistentObject()

CPersistenceManager::~CPersistenceManager()
{
    if (m_lockCount > 0)
        GetLogger().Log(LogLevel::Error, {}, u"CPersistenceManager::~CPersistenceManager", u"Missing UnlockDataSet!");
}

void CPersistenceManager::SetCallbacks(IDTMStatus& status, IDTMNotification& notification,
                                       IContainerServices& container, IDTMBaseCallback& callback,
                                       CDeviceType& deviceType)
{
    m_dependencies.emplace(status, notification, container, callback, deviceType);
}

const CPersistenceManager::Dependencies& CPersistenceManager::GetDependencies(const SourceLocation& location) const
{
    if (!m_dependencies) throw CBaseException(location, BaseErrorCode::NotInitialized);
    return *m_dependencies;
}

// Unlocks the mutex while waiting for the frame application.
bool CPersistenceManager::SendLockRequest(std::unique_lock<std::mutex>& lock,
                                          bool (IContainerServices::*lockOrUnlock)())
{
    const auto request = std::make_shared<LockRequest>();
    m_lockRequest = request;
    // Other threads cannot change m_lockCount while the mutex is unlocked, because they wait in
    // WaitForOtherLockRequests() until this request has finished.
    lock.unlock();
    const bool isAccepted = (m_dependencies->container.*lockOrUnlock)();
    lock.lock();
    m_lockRequest = nullptr;
    request->finished.Set();
    return isAccepted;
}

bool CPersistenceManager::LockRequest::IsWaitingForCurrentThread() const
{
    return thread == std::this_thread::get_id() || (apartment && apartment->IsWaitingForCurrentThread());
}

// Returns false if waiting would cause a deadlock.
bool CPersistenceManager::WaitForOtherLockRequests(std::unique_lock<std::mutex>& lock) const
{
    // The loop below does not detect deadlocks between three or more threads. This timeout ends them.
    constexpr std::chrono::seconds c_maximumWait{5};
    while (const std::shared_ptr<LockRequest> request = m_lockRequest) {
        if (request->IsWaitingForCurrentThread()) return false;
        lock.unlock();
        const bool hasReturned = WaitForObjectPumpingMessages(request->finished, c_maximumWait);
        lock.lock();
        if (!hasReturned) return false;
    }
    return true;
}

bool CPersistenceManager::LockDataSet()
{
    std::unique_lock lock(m_mutex);
    if (!WaitForOtherLockRequests(lock) || !m_dependencies || m_isLockedByOtherClient) return false;
    if (m_lockCount == 0 && !SendLockRequest(lock, &IContainerServices::LockDataSet)) return false;
    ++m_lockCount;
    return true;
}

bool CPersistenceManager::UnlockDataSet()
{
    std::unique_lock lock(m_mutex);
    if (!WaitForOtherLockRequests(lock) || !m_dependencies || m_isLockedByOtherClient || m_lockCount == 0) return false;
    if (m_lockCount == 1) {
        lock.unlock();
        SaveRequest();
        lock.lock();
        // Check m_lockCount again, because another thread may have released the last lock while the mutex was unlocked.
        if (!WaitForOtherLockRequests(lock) || m_lockCount == 0) return false;
    }
    if (m_lockCount == 1 && !SendLockRequest(lock, &IContainerServices::UnlockDataSet)) return false;
    --m_lockCount;
    return true;
}

bool CPersistenceManager::IsLocked() const
{
    const std::scoped_lock lock(m_mutex);
    return m_lockCount > 0 && !m_isLockedByOtherClient;
}

bool CPersistenceManager::IsCalledDuringLockRequest() const
{
    const std::scoped_lock lock(m_mutex);
    return m_lockCount == 0 && m_lockRequest && m_lockRequest->IsWaitingForCurrentThread();
}

void CPersistenceManager::SetExternallyLocked(bool isLocked)
{
    const std::scoped_lock lock(m_mutex);
    m_isLockedByOtherClient = isLocked;
}

bool CPersistenceManager::IsModified() const
{
    return m_isModified || (m_dependencies && m_dependencies->deviceType.IsDirty()) || m_repository.IsModified() ||
           std::ranges::any_of(m_persistentObjects, &IPersistence::IsDirty);
}

void CPersistenceManager::ResetModified()
{
    m_isModified = false;
    m_dependencies->deviceType.ResetDirty();
    m_repository.ResetModified();
    std::ranges::for_each(m_persistentObjects, &IPersistence::ResetDirty);
}

void CPersistenceManager::SaveRequest()
{
    if (!m_dependencies || !IsModified()) return;
    const bool isLockedHere = !IsLocked() && LockDataSet();
    if (IsLocked()) m_dependencies->notification.SignalSaveRequest();
    if (isLockedHere) UnlockDataSet();
}

void CPersistenceManager::NotifyStatusChanged(DTMStatusEvent event) const
try {
    m_dependencies->callback.Callback_StatusChanged(event);
} catch (...) {
    LogException(m_dependencies->status.GetTag());
}

void CPersistenceManager::Save(IStream* stream, bool clearDirty)
{
    constexpr auto here = u"CPersistenceManager::WriteToStream";
    const Dependencies& dependencies = GetDependencies(here);
    NotifyStatusChanged(DTMStatusEvent::Saving);
    try {
        // Reset the modified flags first, so that changes made during WriteDataSet() are saved next time.
        if (clearDirty) ResetModified();
        WriteDataSet(stream);
        if (clearDirty) dependencies.notification.SignalParameterChanged();
    } catch (...) {
        if (clearDirty) SetModified();
        NotifyStatusChanged(DTMStatusEvent::Saved);
        RethrowException(here);
    }
    NotifyStatusChanged(DTMStatusEvent::Saved);
}

void CPersistenceManager::WriteDataSet(IStream* target) const
{
    CStreamWrapper stream(target);
    CStorageHeader header;
    header.SetObjectCount(static_cast<std::uint32_t>(m_persistentObjects.size()));
    header.Write(stream);
    stream.WriteString(m_dependencies->deviceType.WriteToXML());
    stream.WriteDWORD(static_cast<std::uint32_t>(m_dependencies->status.GetDataSetState()));
    stream.WriteDWORD(m_dependencies->status.IsModifiedInDevice());
    m_repository.WriteToStream(stream);
    for (const IPersistence* object : m_persistentObjects)
        stream.WriteString(object->WriteToXML());
}

std::uint32_t CPersistenceManager::CalculatePersistSize() const
try {
    GetDependencies(u"CPersistenceManager::CalculatePersistSize");
    const ComPtr<IStream> stream = CStreamWrapper::CreateMemoryStream();
    WriteDataSet(stream.Get());
    return GetStreamSize(*stream);
} catch (...) {
    RethrowException(u"CPersistenceManager::CalculatePersistSize");
}

void CPersistenceManager::Load(IStream* source)
{
    constexpr auto here = u"CPersistenceManager::ReadFromStream";
    GetDependencies(here);
    CStreamWrapper stream(source);
    stream.FindInitialReadPosition();
    try {
        ReadDataSet(stream);
    } catch (...) {
        NotifyStatusChanged(DTMStatusEvent::Loaded);
        RethrowException(here);
    }
    NotifyStatusChanged(DTMStatusEvent::Loaded);
}

void CPersistenceManager::ReadDataSet(CStreamWrapper& stream)
{
    CStorageHeader header;
    header.Read(stream);
    CDeviceType deviceType;
    deviceType.ReadFromXML(stream.ReadString());
    const bool isFirstLoad = AdoptDeviceTypeIfMissing(deviceType);
    NotifyStatusChanged(DTMStatusEvent::Loading);

    const std::uint32_t version = header.GetVersion();
    if (version >= 2) m_dependencies->status.SetDataSetState(static_cast<FdtDataSetState>(stream.ReadDWORD()));
    if (version >= 3) m_dependencies->status.SetIsModifiedInDevice(stream.ReadDWORD() != 0);
    if (version >= 4) m_repository.ReadFromStream(stream);

    std::size_t count = m_persistentObjects.size();
    if (version > 0) count = std::min<std::size_t>(count, header.GetObjectCount());
    for (std::size_t i = 0; i < count; ++i)
        m_persistentObjects[i]->ReadFromXML(stream.ReadString());

    // The functions above may have set m_isModified. Clear it after the first load, which is not a modification.
    m_isModified = !isFirstLoad;
}

// Returns false if the DTM already has a device type.
bool CPersistenceManager::AdoptDeviceTypeIfMissing(const CDeviceType& deviceType)
{
    constexpr auto here = u"CPersistenceManager::ReadFromStream";
    if (!m_dependencies->callback.Callback_IsDeviceTypeSupported(deviceType))
        throw CBaseException(here, BaseErrorCode::DeviceTypeNotSupported);
    if (m_dependencies->deviceType.HasNode()) return false;
    if (m_dependencies->status.GetState() == DTMState::Zombie)
        throw CBaseException(here, BaseErrorCode::RejectedByStateMachine, u"Reload in state Zombie not allowed!");

    m_dependencies->callback.Callback_Initialize(deviceType);
    m_dependencies->deviceType = deviceType;
    return true;
}
