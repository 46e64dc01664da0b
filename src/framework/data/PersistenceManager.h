// Saves and loads the data set of a DTM, which the frame stores. Also tracks whether the data set has unsaved changes,
// and asks the frame to lock it.
//
// Save() and Load() must be called on the DTM's thread. LockDataSet(), UnlockDataSet(), IsLocked(), SetModified(),
// IsModified() and SaveRequest() are thread-safe.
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

    // Must be called once, before all other functions. The arguments must outlive this object.
    void SetCallbacks(IDTMStatus& status, IDTMNotification& notification, IContainerServices& container,
                      IDTMBaseCallback& callback, CDeviceType& deviceType);

    // Adds an object to the data set. Objects are saved in the order in which they are registered, so this order must
    // never change.
    void RegisterPersistentObject(IPersistence& object) { m_persistentObjects.push_back(&object); }
    IRepository& GetRepository() { return m_repository; }

    // Must be called before the data set is changed. Returns false if the DTM must not change the data set now.
    //
    // All callers share one lock, so each successful LockDataSet() needs its own UnlockDataSet(). While another thread
    // is asking the frame to lock or unlock the data set, both functions wait and keep handling calls. They return
    // false if waiting could cause a deadlock.
    bool LockDataSet();

    // When no caller needs the lock any more, asks the frame to save the data set and then to release the lock.
    bool UnlockDataSet();

    bool IsLocked() const;

    // Must be called when the frame reports that another client has locked or unlocked the data set. While another
    // client holds the lock, LockDataSet() returns false.
    void SetExternallyLocked(bool isLocked);

    void SetModified() { m_isModified = true; }
    bool IsModified() const;
    void SaveRequest(); // If the data set has been modified, asks the frame to save it.

    // Throws CBaseException on failure. If `clearDirty` is true, also marks the data set as unmodified.
    void Save(IStream* stream, bool clearDirty);
    void Load(IStream* stream); // Throws CBaseException on failure. Accepts data sets from all older versions.

    // Returns the size of the saved data set in bytes. Unlike Save(), does not call Callback_StatusChanged().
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

    // A request to the frame to lock or unlock the data set. Create this object on the thread that sends the request.
    struct LockRequest
    {
        const std::thread::id thread = std::this_thread::get_id();
        const std::shared_ptr<Apartment> apartment = Apartment::Current();
        Event finished{Event::Reset::Manual};
    };
    bool SendLockRequest(std::unique_lock<std::mutex>& lock, bool (IContainerServices::*lockOrUnlock)());
    bool WaitForOtherLockRequests(std::unique_lock<std::mutex>& lock) const;

    std::optional<Dependencies> m_dependencies;
    std::vector<IPersistence*> m_persistentObjects;
    CRepository m_repository;
    ModifiedFlag m_isModified = true;

    mutable std::mutex m_mutex; // Guards the members below. Never held while the frame is called.
    bool m_isLockedByOtherClient = false;
    std::uint32_t m_lockCount = 0;              // The number of callers that hold the lock.
    std::shared_ptr<LockRequest> m_lockRequest; // The request that the frame is handling, or null.
};
