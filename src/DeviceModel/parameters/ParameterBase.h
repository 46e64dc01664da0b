// What every parameter has, whether it holds a value itself or refers to others. Its store owns it.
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
    std::uint32_t GetID() const { return m_id; } // 0xFFFFFFFF for a local variable of a method.
    std::vector<std::uint8_t> GetData() const { return GetTransmitData(); }
    bool IsAvailable() const { return true; } // Always; a value may have none (IsValueAvailable).
    Text GetAdditionalDescription() const { return u"<AdditionalDescription/>"; }

    const Text& GetLabel() const override { return m_label; }
    const Text& GetHelp() const override { return m_help; }
    void SetLabel(Text key) { m_label = std::move(key); }
    void SetHelp(Text key) { m_help = std::move(key); }

    // When the device sent the value, in seconds since 1970; before that the parameter's creation.
    std::int64_t GetTimestamp() const;
    void SetTimestamp(std::int64_t time);

    // Whether the device has sent the value, and whether it did so within that time. What a store is created with, or
    // gets from a data set, never counts.
    bool IsReceived() const; // All of it.
    bool IsFresh(std::int64_t seconds) const;
    void SetIncomplete(); // The last answer did not hold it whole.

protected:
    IVirtualMemory& GetStore() const { return m_store; }

private:
    const ParameterKind m_kind;
    const Text m_name;
    IVirtualMemory& m_store;
    const std::uint32_t m_id;
    Text m_label;
    Text m_help;

    // Guarded by the store's values.
    std::int64_t m_timestamp;
    bool m_isReceived = false;
    bool m_isIncomplete = false;
};
