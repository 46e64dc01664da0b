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

// Locks a store's values while this object exists. Do not acquire another lock in that time, not even by writing to the
// log.
struct LockedValues
{
    std::unique_lock<std::mutex> lock;
    CBinaryBuffer& appliedValues; // Requests to the device are built from these values.
    CBinaryBuffer& workingCopy;   // Edited by the user. The same buffer as appliedValues if there is no copy.
};

// The values are thread-safe once all parameters exist. Names, possible values, ranges and observers are not locked,
// and must not change any more.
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

    // Requires that the parameters have the ids 0, 1, 2 and so on. Throws std::runtime_error if `index` is too large.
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

    // DtmNotification.h defines the codes and their texts.
    virtual void NotifyUserInterfaces(std::int32_t notificationCode, std::u16string_view notificationText) const = 0;

    virtual const Text& GetName() const = 0;
    virtual bool IsOnlineMemory() const = 0;

    // Called only by IParameters::AddVirtualMemory(). Do not call these two setters yourself.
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

    // Most functions of a parameter also lock the values. Using these functions while the values are locked causes a
    // deadlock.
    virtual LockedValues LockValues() = 0;
};
