// The data set of a DTM: saves it into a stream and loads it, knows whether it was modified, and locks it at the frame.
//
// The DTM's thread saves and loads. Any thread may lock and unlock, ask for a save, and ask whether something was
// modified.
#pragma once

#include "framework/IPersistence.h"
#include "framework/ModifiedFlag.h"
#include "framework/Repository.h"
#include "platform/Stream.h"

#include <mutex>
#include <optional>
#include <vector>

class CDeviceType;
class IContainerServices;
class IDTMBaseCallback;
class IDTMNotification;
class IDTMStatus;

class CPersistenceManager
{
public:
    ~CPersistenceManager();

    // Once, before anything is saved or loaded. All must outlive this object.
    void SetCallbacks(IDTMStatus& status, IDTMNotification& notification, IContainerServices& container,
                      IDTMBaseCallback& callback, CDeviceType& deviceType);

    // Adds an object to the data set. Their order is that of their texts in the stream.
    void RegisterPersistentObject(IPersistence& object);
    IRepository& GetRepository() { return m_repository; }

    // The frame holds one lock for the DTM; all who need it share that. The last unlock lets the frame save first.
    bool LockDataSet();
    bool UnlockDataSet();
    bool IsLocked() const;
    void SetExternallyLocked(bool isLocked); // By somebody else: the DTM gets no lock then.

    void SetModified() { m_isModified = true; }
    bool IsModified() const;
    void SaveRequest(); // Asks the frame to save, if anything was modified.

    // Throw CBaseException. With `clearDirty` everything counts as unmodified afterwards.
    void Save(IStream* stream, bool clearDirty);
    void Load(IStream* stream);
    std::uint32_t CalculatePersistSize() const; // In bytes. Tells nobody.

private:
    struct Dtm
    {
        IDTMStatus& status;
        IDTMNotification& notification;
        IContainerServices& container;
        IDTMBaseCallback& callback;
        CDeviceType& deviceType;
    };

    std::optional<Dtm> m_dtm;
    std::vector<IPersistence*> m_objects;
    CRepository m_repository;
    ModifiedFlag m_isModified = true;

    mutable std::mutex m_mutex; // Guards the lock count and flag below. Never held while the frame is called.
    std::uint32_t m_lockCount = 0;
    bool m_isExternallyLocked = false;
};
