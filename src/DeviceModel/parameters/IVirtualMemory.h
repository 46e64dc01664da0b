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

    // If the id is already in use, logs an error and replaces the old parameter. Does not delete the old parameter,
    // because other code may still be using it.
    virtual void AddParameter(std::unique_ptr<CParameterBase> parameter, std::uint32_t id) = 0;

    virtual bool HasParameter(std::uint32_t id) const = 0;

    // If the id is unknown, logs an error and returns null.
    virtual CParameterBase* GetParameter(std::uint32_t id) const = 0;

    // Both functions throw std::runtime_error if the id is unknown or the parameter has a different type.
    virtual CPrimitiveParameter& GetPrimitiveParameter(std::uint32_t id) const = 0;
    virtual CNumericParameter& GetNumericParameter(std::uint32_t id) const = 0;

    // Use this function only if the parameters have the ids 0, 1, 2 and so on. Returns the parameter with the id
    // `index`, or null if there is none. Throws std::runtime_error if `index` is not less than the number of parameters
    // added.
    virtual CParameterBase* GetParameterAt(std::uint32_t index) const = 0;

    // Returns the ids of the parameters whose values differ from those in `other`, which must contain the same
    // parameters. All Collect functions return the ids in ascending order.
    virtual std::vector<std::uint32_t> CollectDifferingParameters(const IVirtualMemory& other) const = 0;

    // Returns the ids of the parameters with unapplied changes from the user.
    virtual std::vector<std::uint32_t> CollectModifiedParameters() const = 0;

    virtual std::vector<std::uint32_t> CollectParametersWithObservers() const = 0;
    virtual std::vector<std::uint32_t> CollectReadableParameters() const = 0;

    // Returns a copy of all values. If `useBeforeImage` is true, the copy includes the user's unapplied changes.
    virtual CBinaryBuffer GetBuffer(bool useBeforeImage) const = 0;

    // Replaces the applied values, but keeps the user's unapplied changes.
    virtual void SetBuffer(const CBinaryBuffer& values) = 0;

    virtual IParameterBufferAdministration& GetBufferAdministration() = 0;

    // Stores a value from the device, and notifies the user interfaces of this store.
    virtual void WriteParameterData(std::uint32_t id, std::span<const std::uint8_t> bytes) = 0;

    // Value wrappers must call this function after changing the value of the parameter.
    virtual void OnParameterChanged(std::uint32_t id) = 0;

    virtual void NotifyAllObservers() = 0;

    // The UI manager delivers the notifications to the user interfaces of this store. Without a UI manager, no
    // notifications are sent.
    virtual void SetUIManager(IUIManager* manager) = 0;
    virtual IUIManager* GetUIManager() const = 0;

    // Registers the ProgID of a user interface, which is then notified of changes in this store.
    virtual void AddUserInterface(Text progId) = 0;
    virtual const std::vector<Text>& GetUserInterfaces() const = 0;

    // DtmNotification.h defines the codes and their texts.
    virtual void NotifyUserInterfaces(std::int32_t notificationCode, std::u16string_view notificationText) const = 0;

    virtual const Text& GetName() const = 0;
    virtual bool IsOnlineMemory() const = 0;

    // The registry calls these two functions when it adds this store.
    virtual void SetParent(IParameters* registry) = 0;
    virtual void SetID(std::uint32_t id) = 0;

    virtual std::uint32_t GetID() const = 0;
    virtual std::recursive_mutex* GetLock() const = 0; // Returns the registry's lock, or null if not registered.

private:
    // Only parameters and stores may lock the values. While holding the lock, do not call functions of a parameter:
    // most of them lock the values too, and locking them twice causes a deadlock.
    friend class CNumericOptions;
    friend class CParameterBase;
    friend class CParameters;
    friend class CPrimitiveParameter;
    friend class CValueWrapper;
    virtual LockedValues LockValues() = 0;
};
