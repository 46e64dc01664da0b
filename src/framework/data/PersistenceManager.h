// The data set of a DTM: saves it into a stream and loads it, knows whether it was modified, and locks it at the frame.
//
// The DTM's thread saves and loads. Any thread may lock and unlock, ask for a save, and ask whether something was
// modified.
#pragma once

#include "framework/base/ModifiedFlag.h"
#include "framework/data/IPersistence.h"
#include "framework/data/Repository.h"
#include "platform/Event.h"
#include "platform/Stream.h"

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
enum class DTMStatusItem : std::int32_t;

class CPersistenceManager
{
public:
    ~CPersistenceManager();

    // Once, before anything else. All must outlive this object.
    void SetCallbacks(IDTMStatus& status, IDTMNotification& notification, IContainerServices& container,
                      IDTMBaseCallback& callback, CDeviceType& deviceType);

    // Adds an object to the data set. Their order is that of their texts in the stream.
    void RegisterPersistentObject(IPersistence& object) { m_objects.push_back(&object); }
    IRepository& GetRepository() { return m_repository; }

    // The frame holds one lock for the DTM, which all who need it share. Before the last one gives it back, the frame
    // is asked to save. Who locks at that moment waits, serving calls, and then asks the frame anew.
    bool LockDataSet();
    bool UnlockDataSet();
    bool IsLocked() const;
    void SetExternallyLocked(bool isLocked); // By somebody else: the DTM gets no lock then.

    void SetModified() { m_isModified = true; }
    bool IsModified() const;
    void SaveRequest(); // Asks the frame to save, if anything was modified.

    // Throw CBaseException. With `clearDirty` everything counts as unmodified afterwards; without, nothing changes.
    void Save(IStream* stream, bool clearDirty);
    void Load(IStream* stream);                 // Also data sets of all older versions.
    std::uint32_t CalculatePersistSize() const; // In bytes. Nobody is told.

private:
    // The parts of the DTM that has the data set.
    struct Owner
    {
        IDTMStatus& status;
        IDTMNotification& notification;
        IContainerServices& container;
        IDTMBaseCallback& callback;
        CDeviceType& deviceType;
    };

    const Owner& GetOwner(const SourceLocation& location) const; // Throws before SetCallbacks.
    void Write(IStream* target) const;
    void Read(CStreamWrapper& stream);
    bool AcceptDeviceType(const CDeviceType& deviceType);
    void ResetModified();
    void Tell(DTMStatusItem item) const;
    bool AskFrame(std::unique_lock<std::mutex>& lock, bool (IContainerServices::*question)()) const;
    bool WaitForUnlock(std::unique_lock<std::mutex>& lock);

    std::optional<Owner> m_owner;
    std::vector<IPersistence*> m_objects;
    CRepository m_repository;
    ModifiedFlag m_isModified = true;

    mutable std::mutex m_mutex; // Guards the members below. Never held while the frame is called.
    bool m_isExternallyLocked = false;
    std::uint32_t m_lockCount = 0;             // How many share the frame's lock.
    std::uint32_t m_unlockCount = 0;           // How often it was to be given back.
    std::optional<std::thread::id> m_unlocker; // Who is just giving it back.
    Event m_unlockEnded{Event::Reset::Manual};
};
