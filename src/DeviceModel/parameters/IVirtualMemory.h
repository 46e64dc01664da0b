// A parameter store: the parameters of a device by their ids, and the bytes of all their values in one buffer.
//
// How a value lives: a parameter (CParameterFactory creates it) has a value wrapper (CValueWrapper), which appends the
// value's bytes to the store's buffer and knows their place from then on. The parameter reads and shows texts, checks
// them against its ranges or entries and tells its observers; the wrapper turns numbers and texts into bytes and back.
// Once a store has a before image, users work on that copy until it is applied to the value buffer or taken anew. What
// a device sends goes into both.
//
// A store is filled at the start, by one thread. From then on its parameters, their names, entries, ranges and
// observers stay as they are, and any thread may read and change the values.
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

// The values of a store, held for a few lines. This is the innermost of all locks: take texts of the user's language,
// log and notify before it or after it.
struct LockedValues
{
    std::unique_lock<std::mutex> lock;
    CBinaryBuffer& applied; // The value buffer: what the device has or gets.
    CBinaryBuffer& working; // What users see and change: the before image, or without one the value buffer.
};

class IVirtualMemory
{
public:
    virtual ~IVirtualMemory() = default;

    // The store keeps the parameter as long as it lives, also if it has no place for it, or another takes that: whoever
    // created the parameter goes on using it. A taken id is logged.
    virtual void AddParameter(std::unique_ptr<CParameterBase> parameter, std::uint32_t id) = 0;

    // GetParameter logs an unknown id and answers null, the others throw, also if the parameter is of another kind.
    virtual bool HasParameter(std::uint32_t id) const = 0;
    virtual CParameterBase* GetParameter(std::uint32_t id) const = 0;
    virtual CPrimitiveParameter& GetPrimitiveParameter(std::uint32_t id) const = 0;
    virtual CNumericParameter& GetNumericParameter(std::uint32_t id) const = 0;

    // For ids that count from 0: null for a gap, and an exception from the number of additions on.
    virtual CParameterBase* GetParameterAt(std::uint32_t index) const = 0;

    // Ids in ascending order. To differ from another store it must have every parameter of this one.
    virtual std::vector<std::uint32_t> CollectDifferingParameters(const IVirtualMemory& other) const = 0;
    virtual std::vector<std::uint32_t> CollectModifiedParameters() const = 0; // Not applied yet.
    virtual std::vector<std::uint32_t> CollectParametersWithObservers() const = 0;
    virtual std::vector<std::uint32_t> CollectReadableParameters() const = 0;

    // The values as a whole. Buffers come and go as copies.
    virtual CBinaryBuffer GetBuffer(bool beforeImage) const = 0; // The value buffer if there is no before image.
    virtual void SetBuffer(const CBinaryBuffer& values) = 0;     // Replaces the value buffer.
    virtual IParameterBufferAdministration& GetBufferAdministration() = 0;
    // Raw bytes that the device sent for a value.
    virtual void WriteParameterData(std::uint32_t id, std::span<const std::uint8_t> bytes) = 0;

    // Value wrappers report here what they have changed.
    virtual void OnParameterChanged(std::uint32_t id) = 0;
    virtual void NotifyAllObservers() = 0;

    // The user interfaces that hear of this store, by their ProgIDs, through the manager. Without one nobody does.
    virtual void SetUIManager(IUIManager* manager) = 0;
    virtual IUIManager* GetUIManager() const = 0;
    virtual void AddUserInterface(Text progId) = 0;
    virtual const std::vector<Text>& GetUserInterfaces() const = 0;
    virtual void NotifyUserInterfaces(std::int32_t code, std::u16string_view text) const = 0;

    virtual const Text& GetName() const = 0;
    virtual bool IsOnlineMemory() const = 0;

    // The registry of the store, and its id there. The lock is the registry's; null without one.
    virtual void SetParent(IParameters* parent) = 0;
    virtual void SetID(std::uint32_t id) = 0;
    virtual std::uint32_t GetID() const = 0;
    virtual std::recursive_mutex* GetLock() const = 0;

private:
    // Only for those that build a parameter: whoever holds the values and asks a parameter waits for himself.
    friend class CNumericOptions;
    friend class CParameterBase;
    friend class CParameters;
    friend class CPrimitiveParameter;
    friend class CValueWrapper;
    virtual LockedValues LockValues() = 0;
};
