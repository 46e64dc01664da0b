// A parameter either has a value (CPrimitiveParameter) or refers to other parameters (CReferenceParameterBase). Each
// parameter is owned by a parameter store (IVirtualMemory).
#pragma once

#include "DeviceModel/parameters/IDisplayable.h"
#include "DeviceModel/parameters/IRuntimeEvaluation.h"
#include "DeviceModel/parameters/ITransmittable.h"
#include "DeviceModel/parameters/ValueType.h"

class IVirtualMemory;

class CParameterBase : public ITransmittable, public IRuntimeEvaluation, public IDisplayable
{
public:
    CParameterBase(ParameterKind kind, Text name, IVirtualMemory& store, std::uint32_t id);
    CParameterBase(const CParameterBase&) = delete;
    CParameterBase& operator=(const CParameterBase&) = delete;

    ParameterKind GetParameterKind() const { return m_kind; }
    const Text& GetName() const { return m_name; }
    std::uint32_t GetID() const { return m_id; }
    std::vector<std::uint8_t> GetData() const { return GetTransmitData(); }
    bool IsAvailable() const { return true; } // For the value, call IsValueAvailable.
    Text GetAdditionalDescription() const { return u"<AdditionalDescription/>"; }

    const Text& GetLabel() const override { return m_labelKey; }
    const Text& GetHelp() const override { return m_helpKey; }
    void SetLabel(Text key) { m_labelKey = std::move(key); }
    void SetHelp(Text key) { m_helpKey = std::move(key); }

    // The time when the device last sent the value (seconds since 1970). Initially, the parameter's creation time.
    std::int64_t GetTimestamp() const;
    void SetTimestamp(std::int64_t receiveTime);

    // Both functions return false until the device sends the value, even if there is a default or loaded value.
    bool IsFullyReceived() const;
    bool WasReceivedWithin(std::int64_t seconds) const; // Also true if only part of the value was received.

    // Call this after SetTimestamp() if the device sent only part of the value.
    void MarkValueIncomplete();

protected:
    IVirtualMemory& GetStore() const { return m_store; }

private:
    const ParameterKind m_kind;
    const Text m_name;
    IVirtualMemory& m_store;
    const std::uint32_t m_id;
    Text m_labelKey;
    Text m_helpKey;

    // The members below are guarded by IVirtualMemory::LockValues().
    std::int64_t m_timestamp;
    bool m_isReceived = false;
    bool m_isPartlyReceived = false;
};
