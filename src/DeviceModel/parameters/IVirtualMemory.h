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

// Locks a store's values while this object exists. Do not take any other lock during that time; writing to the log
// takes one, too.
struct LockedValues
{
    std::unique_lock<std::mutex> lock;
    CBinaryBuffer& appliedValues; // Requests to the device are built from these values.
    CBinaryBuffer& workingCopy;   // Edited by the user. The same buffer as appliedValues if there is no copy.
};

// Once all parameters have been created, any thread can read and write the values. Names, possible values, ranges and
// observers are not locked, so do not change them after that.
class IVirtualMemory
{
public:
    virtual ~IVirtualMemory() = default;

    // If `id` is in use, logs an error and replaces the old parameter without deleting it, because other code may still
    // be using it.
    virtual void AddParameter(std::unique_ptr<CParameterBase> parameter, std::uint32_t id) = 0;

    virtual bool HasParameter(std::uint32_t id) const = 0;

    // If the id is unknown, logs an error and returns null.
    virtual CParameterBase* GetParameter(std::uint32_t id) const = 0;

    // Both functions throw std::runtime_error if the id is unknown or the parameter has a different type.
    virtual CPrimitiveParameter& GetPrimitiveParameter(std::uint32_t id) const = 0;
    virtual CNumericParameter& GetNumericParameter(std::uint32_t id) const = 0;

    // Works only if the parameter ids are consecutive and start at 0. Throws std::runtime_error if `index` is too
    // large.
    virtual CParameterBase* GetParameterAt(std::uint32_t index) const = 0;

    // The Collect functions return parameter ids in ascending order.

    // `other` must contain the same parameters as this store.
    virtual std::vector<std::uint32_t> CollectDifferingParameters(const IVirtualMemory& other) const = 0;

    // Returns the ids of the parameters with unapplied changes from the user.
    virtual std::vector<std::uint32_t> CollectModifiedParameters() const = 0;

    virtual std::vector<std::uint32_t> CollectParametersWithObservers() const = 0;
    virtual std::vector<std::uint32_t> CollectReadableParameters() const = 0;

    // Returns a copy of all values: the applied values, or the ones that the user is editing if `useBeforeImage` is
    // true.
    virtual CBinaryBuffer GetBuffer(bool useBeforeImage) const = 0;

    // Replaces the applied values, but keeps the user's unapplied changes.
    virtual void SetBuffer(const CBinaryBuffer& values) = 0;

    virtual IParameterBufferAdministration& GetBufferAdministration() = 0;

    // Stores a value from the device, and notifies the registered user interfaces.
    virtual void WriteParameterData(std::uint32_t id, std::span<const std::uint8_t> bytes) = 0;

    // Notifies the observers and user interfaces that the user or a device method changed the value.
    virtual void OnParameterChanged(std::uint32_t id) = 0;

    virtual void NotifyAllObservers() = 0;

    // Without a UI manager, the user interfaces of this store receive no notifications.
    virtual void SetUIManager(IUIManager* manager) = 0;
    virtual IUIManager* GetUIManager() const = 0;

    // Registers the ProgID of a user interface, which is then notified of changes in this store.
    virtual void AddUserInterface(Text progId) = 0;
    virtual const std::vector<Text>& GetUserInterfaces() const = 0;

    // The codes are defined in DtmNotification.h, which also describes the text of each notification.
    virtual void NotifyUserInterfaces(std::int32_t notificationCode, std::u16string_view notificationText) const = 0;

    virtual const Text& GetName() const = 0;
    virtual bool IsOnlineMemory() const = 0;

    // Only IParameters::AddVirtualMemory() may call these two setters.
    virtual void SetParent(IParameters* registry) = 0;
    virtual void SetID(std::uint32_t id) = 0;

    virtual std::uint32_t GetID() const = 0;
    virtual std::recursive_mutex* GetLock() const = 0; // The registry's lock. Null before SetParent() is called.

private:
    friend class CNumericOptions;
    friend class CParameterBase;
    friend class CParameters;
    friend class CPrimitiveParameter;
    friend class CValueWrapper;

    // Do not call a parameter's functions while holding this lock. Most of them lock the values too, and deadlock.
    virtual LockedValues LockValues() = 0;
};
