// A parameter store. It contains the parameters of a device, and one buffer with the bytes of all their values.
//
// CParameterFactory creates the parameters. Each parameter with a value has a value wrapper (CValueWrapper), which
// reserves space in the store's buffer and converts between the bytes there and numbers or strings. The parameter
// itself formats the value for the user, parses and validates entered values, and notifies its observers.
//
// A store can have a before image, which is a working copy of the value buffer. The user's changes are then stored only
// in the before image, until they are applied to the value buffer or discarded. Values from the device are stored in
// both buffers.
//
// All parameters must be created on one thread before other threads use the store. After that, the parameters and their
// names, possible values, ranges and observers must not change, but any thread can read and change the values.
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

// Provides exclusive access to the values of a store while this object exists. Keep it only for a few lines. Its lock
// is the innermost of all locks: while holding it, do not load texts from the language file, write to the log, or
// notify other objects.
struct LockedValues
{
    std::unique_lock<std::mutex> lock;
    CBinaryBuffer& applied; // The value buffer: the values that the device has sent or will receive.
    CBinaryBuffer& working; // The values that the user sees: the before image, or the value buffer if there is none.
};

class IVirtualMemory
{
public:
    virtual ~IVirtualMemory() = default;

    // If the id is already in use, writes a log entry and replaces the old parameter. The store keeps the old parameter
    // alive, because the code that created it may still use it.
    virtual void AddParameter(std::unique_ptr<CParameterBase> parameter, std::uint32_t id) = 0;

    // If the id is unknown, GetParameter writes a log entry and returns null. GetPrimitiveParameter and
    // GetNumericParameter throw if the id is unknown or if the parameter has another type.
    virtual bool HasParameter(std::uint32_t id) const = 0;
    virtual CParameterBase* GetParameter(std::uint32_t id) const = 0;
    virtual CPrimitiveParameter& GetPrimitiveParameter(std::uint32_t id) const = 0;
    virtual CNumericParameter& GetNumericParameter(std::uint32_t id) const = 0;

    // Returns the parameter with the id `index`, or null if there is none. Throws if `index` is not less than the
    // number of added parameters, so this function is useful only for stores whose ids start at 0.
    virtual CParameterBase* GetParameterAt(std::uint32_t index) const = 0;

    // Return parameter ids in ascending order. `other` must contain every parameter of this store. A parameter counts
    // as modified if its value in the before image has not been applied yet.
    virtual std::vector<std::uint32_t> CollectDifferingParameters(const IVirtualMemory& other) const = 0;
    virtual std::vector<std::uint32_t> CollectModifiedParameters() const = 0;
    virtual std::vector<std::uint32_t> CollectParametersWithObservers() const = 0;
    virtual std::vector<std::uint32_t> CollectReadableParameters() const = 0;

    // GetBuffer returns a copy of the before image or of the value buffer. If there is no before image, it always
    // returns the value buffer. SetBuffer replaces the value buffer, but not the before image.
    virtual CBinaryBuffer GetBuffer(bool beforeImage) const = 0;
    virtual void SetBuffer(const CBinaryBuffer& values) = 0;
    virtual IParameterBufferAdministration& GetBufferAdministration() = 0;

    // Stores a value that the device has sent, and notifies the user interfaces.
    virtual void WriteParameterData(std::uint32_t id, std::span<const std::uint8_t> bytes) = 0;

    // Called by the parameter's value wrapper after it has changed the value.
    virtual void OnParameterChanged(std::uint32_t id) = 0;
    virtual void NotifyAllObservers() = 0;

    // The user interfaces that are notified of changes in this store, identified by their ProgIDs. The UI manager
    // delivers the notifications. If it is null, no notifications are sent.
    virtual void SetUIManager(IUIManager* manager) = 0;
    virtual IUIManager* GetUIManager() const = 0;
    virtual void AddUserInterface(Text progId) = 0;
    virtual const std::vector<Text>& GetUserInterfaces() const = 0;
    virtual void NotifyUserInterfaces(std::int32_t code, std::u16string_view text) const = 0;

    virtual const Text& GetName() const = 0;
    virtual bool IsOnlineMemory() const = 0;

    // The registry that contains this store, and the store's id in the registry. GetLock returns the lock of the
    // registry, or null if the store is not registered.
    virtual void SetParent(IParameters* parent) = 0;
    virtual void SetID(std::uint32_t id) = 0;
    virtual std::uint32_t GetID() const = 0;
    virtual std::recursive_mutex* GetLock() const = 0;

private:
    // Only for the classes that implement parameters and stores. The lock is not recursive, so calling a parameter
    // while holding the lock causes a deadlock.
    friend class CNumericOptions;
    friend class CParameterBase;
    friend class CParameters;
    friend class CPrimitiveParameter;
    friend class CValueWrapper;
    virtual LockedValues LockValues() = 0;
};
