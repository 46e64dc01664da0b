// A parameter store. Contains all parameters of a device, and one buffer with the bytes of all values.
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

// Locks the values of a store while this object exists. Don't take another lock during this time. Logging,
// notifications and GetLanguageText() also take locks.
struct LockedValues
{
    std::unique_lock<std::mutex> lock;
    CBinaryBuffer& appliedValues;

    // The values that the user is editing. In some stores, this is the same buffer as appliedValues.
    CBinaryBuffer& workingCopy;
};

// Parameter values can be read and written on any thread. No lock protects the list of parameters, or their names,
// possible values, ranges and observers, so set them up before other threads use the store.
class IVirtualMemory
{
public:
    virtual ~IVirtualMemory() = default;

    // If `id` is already in use, logs an error and replaces the parameter.
    virtual void AddParameter(std::unique_ptr<CParameterBase> parameter, std::uint32_t id) = 0;

    virtual bool HasParameter(std::uint32_t id) const = 0;

    // If the id is unknown, logs an error and returns null.
    virtual CParameterBase* GetParameter(std::uint32_t id) const = 0;

    // These functions throw std::runtime_error if the id is unknown or the parameter has a different type.
    virtual CPrimitiveParameter& GetPrimitiveParameter(std::uint32_t id) const = 0;
    virtual CNumericParameter& GetNumericParameter(std::uint32_t id) const = 0;

    // Works only if the parameter ids are 0, 1, 2 and so on. Throws std::runtime_error if `index` is too large.
    virtual CParameterBase* GetParameterAt(std::uint32_t index) const = 0;

    // Returns the ids of all parameters that have a different value in `other`. Both stores must contain the same
    // parameters.
    virtual std::vector<std::uint32_t> CollectDifferingParameters(const IVirtualMemory& other) const = 0;
    virtual std::vector<std::uint32_t> CollectModifiedParameters() const = 0; // Changed by the user, but not applied.
    virtual std::vector<std::uint32_t> CollectParametersWithObservers() const = 0;
    virtual std::vector<std::uint32_t> CollectReadableParameters() const = 0;

    // Returns the applied values, or the working copy if `useBeforeImage` is true. Despite the name "before image", the
    // working copy includes the changes that the user has not applied yet.
    virtual CBinaryBuffer GetBuffer(bool useBeforeImage) const = 0;

    // Replaces all applied values. Does not change the working copy, which the user edits.
    virtual void SetBuffer(const CBinaryBuffer& values) = 0;

    virtual IParameterBufferAdministration& GetBufferAdministration() = 0;

    // Stores a value from the device, and notifies the registered user interfaces.
    virtual void WriteParameterData(std::uint32_t id, std::span<const std::uint8_t> bytes) = 0;

    // Notifies the parameter's observers that the user or a device method has changed the value.
    virtual void OnParameterChanged(std::uint32_t id) = 0;

    virtual void NotifyAllObservers() = 0;

    // The store notifies its user interfaces through `manager`, or not at all if `manager` is null.
    virtual void SetUIManager(IUIManager* manager) = 0;
    virtual IUIManager* GetUIManager() const = 0;

    // Adds a user interface that will receive the notifications from this store.
    virtual void AddUserInterface(Text progId) = 0;
    virtual const std::vector<Text>& GetUserInterfaces() const = 0;

    // DtmNotification.h describes the codes and texts.
    virtual void NotifyUserInterfaces(std::int32_t notificationCode, std::u16string_view notificationText) const = 0;

    virtual const Text& GetName() const = 0;
    virtual bool IsOnlineMemory() const = 0;

    // For IParameters::AddVirtualMemory() only. Don't call SetParent() or SetID() from anywhere else.
    virtual void SetParent(IParameters* registry) = 0;
    virtual void SetID(std::uint32_t id) = 0;

    virtual std::uint32_t GetID() const = 0;

    // Returns the lock of the IParameters object that contains this store, or null until SetParent() is called.
    virtual std::recursive_mutex* GetLock() const = 0;

private:
    friend class CNumericOptions;
    friend class CParameterBase;
    friend class CParameters;
    friend class CPrimitiveParameter;
    friend class CValueWrapper;

    // Locks the values until the returned object is destroyed. Until then, don't call functions of parameter objects
    // (CParameterBase). Most of these functions call LockValues() too, which would cause a deadlock.
    virtual LockedValues LockValues() = 0;
};
