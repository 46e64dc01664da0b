// Saves, loads and locks a DTM's data set. The frame application decides where the data is stored.
#pragma once

#include "framework/base/ModifiedFlag.h"
#include "framework/data/IPersistence.h"
#include "framework/data/Repository.h"
#include "platform/Apartment.h"
#include "platform/Event.h"
#include "platform/Stream.h"

#include <memory>
#include <mutex>
#include <optional>
#include <thread>
#include <vector>

class CDeviceType;
class IContainerServices;
class IDTMBaseCallback;
class IDTMNotification;
class IDTMStatus;
class SourceLocation;
enum class DTMStatusEvent : std::int32_t;

class CPersistenceManager
{
public:
    ~CPersistenceManager();

    // Must be called first. The arguments must outlive this object.
    void SetCallbacks(IDTMStatus& status, IDTMNotification& notification, IContainerServices& container,
                      IDTMBaseCallback& callback, CDeviceType& deviceType);

    // Always register the objects in the same order, because saved data sets depend on it.
    void RegisterPersistentObject(IPersistence& object) { m_persistentObjects.push_back(&object); }
    IRepository& GetRepository() { return m_repository; }

    // The functions from LockDataSet() to SaveRequest() are thread-safe.

    // Release all mutexes before this call, to avoid a deadlock with incoming COM calls.
    bool LockDataSet();

    // Call this once for each successful LockDataSet(). The last call saves and unlocks the data set.
    bool UnlockDataSet();

    bool IsLocked() const;

    // Returns true if the current call was made by the frame application while it was locking the data set for the DTM.
    // The DTM cannot save or unlock the data set before this call has returned.
    bool IsCalledDuringLockRequest() const;

    // Call this when another client of the frame application has locked or unlocked the data set.
    void SetExternallyLocked(bool isLocked);

    void SetModified() { m_isModified = true; }
    bool IsModified() const;
    void SaveRequest(); // Asks the frame application to save a modified data set.

    // Call Save() and Load() on the DTM's thread. They throw CBaseException on failure.
    void Save(IStream* stream, bool clearDirty);
    void Load(IStream* stream); // Accepts data sets from all older versions.

    // Returns the number of bytes that Save() would write.
    std::uint32_t CalculatePersistSize() const;

private:
    // The arguments of SetCallbacks().
    struct Dependencies
    {
        IDTMStatus& status;
        IDTMNotification& notification;
        IContainerServices& container;
        IDTMBaseCallback& callback;
        CDeviceType& deviceType;
    };

    // Throws CBaseException (NotInitialized) if SetCallbacks() has not been called.
    const Dependencies& GetDependencies(const SourceLocation& location) const;

    void WriteDataSet(IStream* target) const;
    void ReadDataSet(CStreamWrapper& stream);
    bool AdoptDeviceTypeIfMissing(const CDeviceType& deviceType);
    void ResetModified();
    void NotifyStatusChanged(DTMStatusEvent event) const;

    // A lock or unlock request that the frame application has not answered yet.
    struct LockRequest
    {
        // These two members identify the thread that sent the request. They are used to detect deadlocks.
        const std::thread::id thread = std::this_thread::get_id();
        const std::shared_ptr<Apartment> apartment = Apartment::Current();
        Event finished{Event::Reset::Manual};

        // Returns true if the current thread cannot wait for this request, because it is handling a call that the
        // request caused.
        bool IsWaitingForCurrentThread() const;
    };
    bool SendLockRequest(std::unique_lock<std::mutex>& lock, bool (IContainerServices::*lockOrUnlock)());
    bool WaitForOtherLockRequests(std::unique_lock<std::mutex>& lock) const;

    std::optional<Dependencies> m_dependencies;
    std::vector<IPersistence*> m_persistentObjects;
    CRepository m_repository;
    ModifiedFlag m_isModified = true;

    // Guards the members below. Never hold this mutex while calling the frame application.
    mutable std::mutex m_mutex;
    bool m_isLockedByOtherClient = false;
    std::uint32_t m_lockCount = 0;
    std::shared_ptr<LockRequest> m_lockRequest; // The request that the frame application is handling, or null.
};
