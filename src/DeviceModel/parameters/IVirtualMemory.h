// A parameter store. It contains all parameters of a device, and one buffer with the bytes of all their values.
//
// CParameterFactory creates the parameters. A parameter formats its value for the user, parses and validates new
// values, and notifies its observers. Its value wrapper (CValueWrapper) converts the bytes in the buffer to and from
// numbers and strings.
//
// A store can have a before image, which is a working copy of the value buffer for the user to edit. The changes are
// later applied to the value buffer or discarded. Values from the device are written to both buffers.
//
// Create all parameters on one thread before other threads use the store. After that, any thread can read and change
// the values, but the names, possible values, ranges and observers of the parameters must not change.
#pragma once

#include "DeviceModel/parameters/BinaryBuffer.h"

#include <cstdint>
#include <memory>
#include <mutex>
#include <vector>

class CNumericParameter;
class CParameterBase;
class CPrimitiveParameter;
class IParameterBufferAdministration;
class IParameters;
class IUIManager;

// Locks the values of a store while this object exists. Hold the lock only for a few lines, and do not acquire any
// other lock while you hold it. For example, do not write to the log, load texts from the language file, or notify
// other objects.
struct LockedValues
{
    std::unique_lock<std::mutex> lock;
    CBinaryBuffer& appliedValues; // The value buffer, from which requests to the device are built.
    CBinaryBuffer& workingCopy;   // The before image, or the value buffer if there is no before image.
};

class IVirtualMemory
{
public:
    virtual ~IVirtualMemory() = default;

    // If the id is already in use, logs an error and replaces the old parameter. The old parameter is not deleted,
    // because other code may still be using it.
    virtual void AddParameter(std::unique_ptr<CParameterBase> parameter, std::uint32_t id) = 0;

    // If the id is unknown, GetParameter logs an error and returns null. GetPrimitiveParameter and GetNumericParameter
    // throw an exception if the id is unknown or the parameter has a different type.
    virtual bool HasParameter(std::uint32_t id) const = 0;
    virtual CParameterBase* GetParameter(std::uint32_t id) const = 0;
    virtual CPrimitiveParameter& GetPrimitiveParameter(std::uint32_t id) const = 0;
    virtual CNumericParameter& GetNumericParameter(std::uint32_t id) const = 0;

    // Returns the parameter with the id `index`, or null if there is none. Throws an exception if `index` is not less
    // than the number of AddParameter calls, so this works only for stores with the ids 0, 1, 2 and so on.
    virtual CParameterBase* GetParameterAt(std::uint32_t index) const = 0;

    // These functions return ids in ascending order. CollectDifferingParameters compares the values with those in
    // `other`, which must contain the same parameters. CollectModifiedParameters finds the user's unapplied changes.
    virtual std::vector<std::uint32_t> CollectDifferingParameters(const IVirtualMemory& other) const = 0;
    virtual std::vector<std::uint32_t> CollectModifiedParameters() const = 0;
    virtual std::vector<std::uint32_t> CollectParametersWithObservers() const = 0;
    virtual std::vector<std::uint32_t> CollectReadableParameters() const = 0;

    // GetBuffer returns a copy of all values, including the user's unapplied changes if `useBeforeImage` is true.
    // SetBuffer replaces the applied values and keeps the user's changes.
    virtual CBinaryBuffer GetBuffer(bool useBeforeImage) const = 0;
    virtual void SetBuffer(const CBinaryBuffer& values) = 0;
    virtual IParameterBufferAdministration& GetBufferAdministration() = 0;

    // Stores a value from the device, and notifies the user interfaces of this store.
    virtual void WriteParameterData(std::uint32_t id, std::span<const std::uint8_t> bytes) = 0;

    // Value wrappers must call this function after changing the value of the parameter.
    virtual void OnParameterChanged(std::uint32_t id) = 0;
    virtual void NotifyAllObservers() = 0;

    // The user interfaces with these ProgIDs are notified of changes in this store. `manager` delivers the
    // notifications. If it is null, no notifications are sent. DtmNotification.h defines the codes and their texts.
    virtual void SetUIManager(IUIManager* manager) = 0;
    virtual IUIManager* GetUIManager() const = 0;
    virtual void AddUserInterface(Text progId) = 0;
    virtual const std::vector<Text>& GetUserInterfaces() const = 0;
    virtual void NotifyUserInterfaces(std::int32_t notificationCode, std::u16string_view notificationText) const = 0;

    virtual const Text& GetName() const = 0;
    virtual bool IsOnlineMemory() const = 0;

    // The registry calls SetParent and SetID when it adds this store. GetLock returns the lock of the registry, or null
    // if the store is not registered.
    virtual void SetParent(IParameters* registry) = 0;
    virtual void SetID(std::uint32_t id) = 0;
    virtual std::uint32_t GetID() const = 0;
    virtual std::recursive_mutex* GetLock() const = 0;

private:
    // Only parameters and stores may lock the values. The lock is not recursive, so calling a parameter while holding
    // the lock causes a deadlock.
    friend class CNumericOptions;
    friend class CParameterBase;
    friend class CParameters;
    friend class CPrimitiveParameter;
    friend class CValueWrapper;
    virtual LockedValues LockValues() = 0;
};
