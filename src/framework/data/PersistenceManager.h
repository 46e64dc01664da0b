// The data set of a DTM: saves it into a stream and loads it, knows whether it was modified, and locks it at the frame.
//
// The DTM's thread saves and loads. Any thread may lock and unlock, ask for a save, and ask whether something was
// modified.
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
    // is asked to save. While the frame is asked to lock or to unlock, others wait, serving calls; a call that it makes
    // before it answers gets no lock.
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

    // The frame is being asked to lock or to unlock, by the thread that made this.
    struct Question
    {
        const std::thread::id thread = std::this_thread::get_id();
        const std::shared_ptr<Apartment> apartment = Apartment::Current();
        Event isAnswered{Event::Reset::Manual};
    };
    bool AskFrame(std::unique_lock<std::mutex>& lock, bool (IContainerServices::*request)());
    bool WaitForAnswer(std::unique_lock<std::mutex>& lock) const;

    std::optional<Owner> m_owner;
    std::vector<IPersistence*> m_objects;
    CRepository m_repository;
    ModifiedFlag m_isModified = true;

    mutable std::mutex m_mutex; // Guards the members below. Never held while the frame is called.
    bool m_isExternallyLocked = false;
    std::uint32_t m_lockCount = 0; // How many share the frame's lock.
    std::shared_ptr<Question> m_question;
};
