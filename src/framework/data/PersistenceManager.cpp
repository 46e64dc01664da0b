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

// A data set, from its beginning:
//
//     header                 since version 1; see StorageHeader.h
//     text of the device type
//     data-set state         since version 2
//     modified in device     since version 3
//     repository             since version 4
//     a text for each registered object
//
// Later versions may add to its end.

CPersistenceManager::~CPersistenceManager()
{
    if (m_lockCount > 0)
        GetLogger().Log(LogLevel::Error, {}, u"CPersistenceManager::~CPersistenceManager", u"Missing UnlockDataSet!");
}

void CPersistenceManager::SetCallbacks(IDTMStatus& status, IDTMNotification& notification,
                                       IContainerServices& container, IDTMBaseCallback& callback,
                                       CDeviceType& deviceType)
{
    m_owner.emplace(status, notification, container, callback, deviceType);
}

const CPersistenceManager::Owner& CPersistenceManager::GetOwner(const SourceLocation& location) const
{
    if (!m_owner) throw CBaseException(location, BaseErrorCode::NotInitialized);
    return *m_owner;
}

// Whoever asks the frame is alone with it, so the answer holds when it comes.
bool CPersistenceManager::AskFrame(std::unique_lock<std::mutex>& lock, bool (IContainerServices::*request)())
{
    const auto question = std::make_shared<Question>();
    m_question = question;
    lock.unlock();
    const bool answer = (m_owner->container.*request)();
    lock.lock();
    m_question = nullptr;
    question->isAnswered.Set();
    return answer;
}

// False for a call that the frame makes before it answers: that would wait for itself.
bool CPersistenceManager::WaitForAnswer(std::unique_lock<std::mutex>& lock) const
{
    constexpr std::chrono::seconds c_longestAnswer{5}; // That call may also come by way of further threads.
    while (const std::shared_ptr<Question> question = m_question) {
        const std::shared_ptr<Apartment>& asker = question->apartment;
        if (question->thread == std::this_thread::get_id() || (asker && asker->IsWaitingForThisThread())) return false;
        lock.unlock();
        const bool isAnswered = WaitForObjectPumpingMessages(question->isAnswered, c_longestAnswer);
        lock.lock();
        if (!isAnswered) return false;
    }
    return true;
}

bool CPersistenceManager::LockDataSet()
{
    std::unique_lock lock(m_mutex);
    if (!WaitForAnswer(lock) || !m_owner || m_isExternallyLocked) return false;
    if (m_lockCount == 0 && !AskFrame(lock, &IContainerServices::LockDataSet)) return false;
    ++m_lockCount;
    return true;
}

bool CPersistenceManager::UnlockDataSet()
{
    std::unique_lock lock(m_mutex);
    if (!WaitForAnswer(lock) || !m_owner || m_isExternallyLocked || m_lockCount == 0) return false;
    if (m_lockCount == 1) {
        lock.unlock();
        SaveRequest();
        lock.lock();
        if (!WaitForAnswer(lock) || m_lockCount == 0) return false;
    }
    if (m_lockCount == 1 && !AskFrame(lock, &IContainerServices::UnlockDataSet)) return false;
    --m_lockCount;
    return true;
}

bool CPersistenceManager::IsLocked() const
{
    const std::scoped_lock lock(m_mutex);
    return m_lockCount > 0 && !m_isExternallyLocked;
}

void CPersistenceManager::SetExternallyLocked(bool isLocked)
{
    const std::scoped_lock lock(m_mutex);
    m_isExternallyLocked = isLocked;
}

bool CPersistenceManager::IsModified() const
{
    return m_isModified || (m_owner && m_owner->deviceType.IsDirty()) || m_repository.IsModified() ||
           std::ranges::any_of(m_objects, &IPersistence::IsDirty);
}

void CPersistenceManager::ResetModified()
{
    m_isModified = false;
    m_owner->deviceType.ResetDirty();
    m_repository.ResetModified();
    std::ranges::for_each(m_objects, &IPersistence::ResetDirty);
}

void CPersistenceManager::SaveRequest()
{
    if (!m_owner || !IsModified()) return;
    const bool isLockedHere = !IsLocked() && LockDataSet();
    if (IsLocked()) m_owner->notification.SignalSaveRequest();
    if (isLockedHere) UnlockDataSet(); // Asks once more if the frame did not save.
}

void CPersistenceManager::Tell(DTMStatusItem item) const
try {
    m_owner->callback.Callback_StatusChanged(item);
} catch (...) {
    ReportException(m_owner->status.GetTag());
}

void CPersistenceManager::Save(IStream* stream, bool clearDirty)
{
    constexpr auto here = u"CPersistenceManager::WriteToStream";
    const Owner& owner = GetOwner(here);
    Tell(DTMStatusItem::Saving);
    try {
        if (clearDirty) ResetModified(); // Before: what another thread changes from here on is not saved yet.
        Write(stream);
        if (clearDirty) owner.notification.SignalParameterChanged();
    } catch (...) {
        if (clearDirty) SetModified();
        Tell(DTMStatusItem::Saved);
        RethrowException(here);
    }
    Tell(DTMStatusItem::Saved);
}

void CPersistenceManager::Write(IStream* target) const
{
    CStreamWrapper stream(target);
    CStorageHeader header;
    header.SetObjectCount(static_cast<std::uint32_t>(m_objects.size()));
    header.Write(stream);
    stream.WriteString(m_owner->deviceType.WriteToXML());
    stream.WriteDWORD(static_cast<std::uint32_t>(m_owner->status.GetDataSetState()));
    stream.WriteDWORD(m_owner->status.IsModifiedInDevice());
    m_repository.WriteToStream(stream);
    for (const IPersistence* object : m_objects)
        stream.WriteString(object->WriteToXML());
}

std::uint32_t CPersistenceManager::CalculatePersistSize() const
try {
    GetOwner(u"CPersistenceManager::CalculatePersistSize");
    const ComPtr<IStream> stream = CStreamWrapper::CreateMemoryStream();
    Write(stream.Get());
    return GetStreamSize(*stream);
} catch (...) {
    RethrowException(u"CPersistenceManager::CalculatePersistSize");
}

void CPersistenceManager::Load(IStream* source)
{
    constexpr auto here = u"CPersistenceManager::ReadFromStream";
    GetOwner(here);
    CStreamWrapper stream(source);
    stream.FindInitialReadPosition();
    try {
        Read(stream);
    } catch (...) {
        Tell(DTMStatusItem::Loaded);
        RethrowException(here);
    }
    Tell(DTMStatusItem::Loaded);
}

void CPersistenceManager::Read(CStreamWrapper& stream)
{
    CStorageHeader header;
    header.Read(stream);
    CDeviceType deviceType;
    deviceType.ReadFromXML(stream.ReadString());
    const bool isFirstLoad = AcceptDeviceType(deviceType);
    Tell(DTMStatusItem::Loading);

    const std::uint32_t version = header.GetVersion();
    if (version >= 2) m_owner->status.SetDataSetState(static_cast<FdtDataSetState>(stream.ReadDWORD()));
    if (version >= 3) m_owner->status.SetIsModifiedInDevice(stream.ReadDWORD() != 0);
    if (version >= 4) m_repository.ReadFromStream(stream);

    std::size_t count = m_objects.size();
    if (version > 0) count = std::min<std::size_t>(count, header.GetObjectCount());
    for (std::size_t i = 0; i < count; ++i)
        m_objects[i]->ReadFromXML(stream.ReadString());

    m_isModified = !isFirstLoad; // Last: the status marks the data set as modified.
}

// A DTM without a device type takes over that of its data set; every other one keeps its own. Answers whether it took
// it.
bool CPersistenceManager::AcceptDeviceType(const CDeviceType& deviceType)
{
    constexpr auto here = u"CPersistenceManager::ReadFromStream";
    if (!m_owner->callback.Callback_IsDeviceTypeSupported(deviceType))
        throw CBaseException(here, BaseErrorCode::DeviceTypeNotSupported);
    if (m_owner->deviceType.HasNode()) return false;
    if (m_owner->status.GetState() == DTMState::Zombie)
        throw CBaseException(here, BaseErrorCode::RejectedByStateMachine, u"Reload in state Zombie not allowed!");

    m_owner->callback.Callback_Initialize(deviceType);
    m_owner->deviceType = deviceType;
    return true;
}
