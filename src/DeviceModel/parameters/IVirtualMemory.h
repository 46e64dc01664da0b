// A parameter store. It contains all parameters of a device, and one buffer with the bytes of all their values.
//
// Parameters are created with CParameterFactory. A parameter formats its value for the user, parses and validates new
// values, and notifies its observers. It accesses the bytes of the value through a value wrapper (CValueWrapper), which
// converts them to and from numbers and strings.
//
// A store can have a before image, which is a working copy of the value buffer. The user then edits this copy, and the
// changes are later applied to the value buffer or discarded. Values from the device are written to both buffers.
//
// All parameters must be created on one thread before other threads use the store. After that, any thread can read and
// change the values, but nothing else: the names, possible values, ranges and observers of the parameters must stay the
// same.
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

// Locks the values of a store while this object exists. Hold the lock only for a few lines. Do not acquire any other
// lock while you hold it. In particular, do not load texts from the language file, write to the log, or notify other
// objects.
struct LockedValues
{
    std::unique_lock<std::mutex> lock;
    CBinaryBuffer& appliedValues; // The value buffer. Requests to the device are built from it.
    CBinaryBuffer& workingCopy;   // The before image, which the user edits. If there is none, the value buffer.
};

class IVirtualMemory
{
public:
    virtual ~IVirtualMemory() = default;

    // If the id is already in use, logs an error and replaces the old parameter. The store does not delete the old
    // parameter, because the code that created it may still use it.
    virtual void AddParameter(std::unique_ptr<CParameterBase> parameter, std::uint32_t id) = 0;

    // If the id is unknown, GetParameter logs an error and returns null. GetPrimitiveParameter and GetNumericParameter
    // throw an exception if the id is unknown or if the parameter does not have the requested type.
    virtual bool HasParameter(std::uint32_t id) const = 0;
    virtual CParameterBase* GetParameter(std::uint32_t id) const = 0;
    virtual CPrimitiveParameter& GetPrimitiveParameter(std::uint32_t id) const = 0;
    virtual CNumericParameter& GetNumericParameter(std::uint32_t id) const = 0;

    // Returns the parameter with the id `index`, or null if this id is not used. Throws an exception if `index` is not
    // less than the number of AddParameter calls. Useful only for stores whose ids start at 0.
    virtual CParameterBase* GetParameterAt(std::uint32_t index) const = 0;

    // Return the ids of all matching parameters in ascending order. CollectDifferingParameters compares the values with
    // those in `other`, which must contain the same parameters. CollectModifiedParameters returns the parameters with
    // changes that have not been applied yet.
    virtual std::vector<std::uint32_t> CollectDifferingParameters(const IVirtualMemory& other) const = 0;
    virtual std::vector<std::uint32_t> CollectModifiedParameters() const = 0;
    virtual std::vector<std::uint32_t> CollectParametersWithObservers() const = 0;
    virtual std::vector<std::uint32_t> CollectReadableParameters() const = 0;

    // GetBuffer returns a copy of all values. If `beforeImage` is true, the copy includes the changes that the user has
    // not applied yet. SetBuffer replaces the applied values, but not these changes.
    virtual CBinaryBuffer GetBuffer(bool beforeImage) const = 0;
    virtual void SetBuffer(const CBinaryBuffer& values) = 0;
    virtual IParameterBufferAdministration& GetBufferAdministration() = 0;

    // Stores a value that the device has sent, and notifies the user interfaces of this store.
    virtual void WriteParameterData(std::uint32_t id, std::span<const std::uint8_t> bytes) = 0;

    // Value wrappers must call this function after they have changed the value of the parameter.
    virtual void OnParameterChanged(std::uint32_t id) = 0;
    virtual void NotifyAllObservers() = 0;

    // The user interfaces that are notified of changes in this store. They are identified by their ProgIDs. `manager`
    // delivers the notifications. If it is null, no notifications are sent. For `code` and `text`, see
    // DtmNotification.h.
    virtual void SetUIManager(IUIManager* manager) = 0;
    virtual IUIManager* GetUIManager() const = 0;
    virtual void AddUserInterface(Text progId) = 0;
    virtual const std::vector<Text>& GetUserInterfaces() const = 0;
    virtual void NotifyUserInterfaces(std::int32_t code, std::u16string_view text) const = 0;

    virtual const Text& GetName() const = 0;
    virtual bool IsOnlineMemory() const = 0;

    // `parent` is the registry that contains this store, and `id` is the id of the store in this registry. GetLock
    // returns the lock of the registry, or null if the store is not registered.
    virtual void SetParent(IParameters* parent) = 0;
    virtual void SetID(std::uint32_t id) = 0;
    virtual std::uint32_t GetID() const = 0;
    virtual std::recursive_mutex* GetLock() const = 0;

private:
    // Only the classes that implement parameters and stores may call LockValues. The lock is not recursive, so calling
    // a parameter while holding the lock causes a deadlock.
    friend class CNumericOptions;
    friend class CParameterBase;
    friend class CParameters;
    friend class CPrimitiveParameter;
    friend class CValueWrapper;
    virtual LockedValues LockValues() = 0;
};
