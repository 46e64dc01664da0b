// Typed access to the bytes of one value in its store. What a type does not offer throws; a number that does not fit
// into it changes nothing.
#pragma once

#include "DeviceModel/parameters/IVirtualMemory.h"
#include "DeviceModel/parameters/ValueType.h"

#include <optional>

class CValueWrapper
{
public:
    virtual ~CValueWrapper() = default;
    CValueWrapper(const CValueWrapper&) = delete;
    CValueWrapper& operator=(const CValueWrapper&) = delete;

    std::uint32_t GetSize() const { return m_size; }
    bool IsNumeric() const; // Also for enumerations: they are kept as numbers.

    // The raw bytes of the applied value. A store that was given fewer values than it has parameters may end before
    // this one: then there are none, and this throws std::runtime_error. Missing bytes at the end are 0.
    std::vector<std::uint8_t> GetData() const;

    // Sets the applied value and the working copy. Nobody is notified.
    void SetData(std::span<const std::uint8_t> bytes);
    void RefreshData(std::span<const std::uint8_t> bytes); // If they are new: else the working copy keeps its changes.

    bool Apply(const LockedValues& values) const; // Its value in the working copy. Answers whether it has changed.

    // Whether the applied value equals another. A value that is not there equals none.
    bool IsEqual(const CValueWrapper& other) const;
    bool IsEqualToBeforeImage() const;
    bool IsEqualToBuffer(const CBinaryBuffer& buffer) const;

    // Typed access works on the working copy. A change is reported to the store.
    virtual Text GetString() const { Refuse(); }
    virtual void SetString(std::u16string_view) { Refuse(); }

    virtual std::int8_t GetInt8() const { Refuse(); }
    virtual std::int16_t GetInt16() const { Refuse(); }
    virtual std::int32_t GetInt32() const { Refuse(); }
    virtual std::int64_t GetInt64() const { Refuse(); }
    virtual std::uint8_t GetUInt8() const { Refuse(); }
    virtual std::uint16_t GetUInt16() const { Refuse(); }
    virtual std::uint32_t GetUInt32() const { Refuse(); }
    virtual std::uint64_t GetUInt64() const { Refuse(); }
    virtual float GetFloat() const { Refuse(); }
    virtual double GetDouble() const { Refuse(); }

    virtual void SetInt8(std::int8_t) { Refuse(); }
    virtual void SetInt16(std::int16_t) { Refuse(); }
    virtual void SetInt32(std::int32_t) { Refuse(); }
    virtual void SetInt64(std::int64_t) { Refuse(); }
    virtual void SetUInt8(std::uint8_t) { Refuse(); }
    virtual void SetUInt16(std::uint16_t) { Refuse(); }
    virtual void SetUInt32(std::uint32_t) { Refuse(); }
    virtual void SetUInt64(std::uint64_t) { Refuse(); }
    virtual void SetFloat(float) { Refuse(); }
    virtual void SetDouble(double) { Refuse(); }

    virtual std::uint8_t GetDay() const { Refuse(); }
    virtual std::uint8_t GetMonth() const { Refuse(); }
    virtual std::uint16_t GetYear() const { Refuse(); }
    virtual void SetDay(std::uint8_t) { Refuse(); }
    virtual void SetMonth(std::uint8_t) { Refuse(); }
    virtual void SetYear(std::uint16_t) { Refuse(); }

    virtual std::uint32_t GetTime32() const { Refuse(); } // Milliseconds.
    virtual std::uint16_t GetTime16() const { Refuse(); } // Days.
    virtual void SetTime32(std::uint32_t) { Refuse(); }
    virtual void SetTime16(std::uint16_t) { Refuse(); }

protected:
    // Appends `size` zero bytes to the store.
    CValueWrapper(ValueType type, std::uint32_t size, IVirtualMemory& store, std::uint32_t parameterId);

    LockedValues LockValues() const { return m_store.LockValues(); }
    std::uint32_t Offset() const { return m_offset; }
    bool IsIn(const CBinaryBuffer& buffer) const { return m_size == 0 || m_offset < buffer.GetSize(); }
    std::vector<std::uint8_t> ReadFrom(const CBinaryBuffer& buffer) const; // Throws if the value is not there.
    void NotifyValueChanged() const { m_store.OnParameterChanged(m_parameterId); }

private:
    [[noreturn]] static void Refuse();
    std::optional<std::vector<std::uint8_t>> FindIn(const CBinaryBuffer& buffer) const;
    void Write(const LockedValues& values, std::span<const std::uint8_t> bytes) const;

    const ValueType m_type;
    const std::uint32_t m_size;
    IVirtualMemory& m_store;
    const std::uint32_t m_parameterId;
    const std::uint32_t m_offset;
};
