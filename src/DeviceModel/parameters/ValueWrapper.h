// Reads and writes one value in a parameter store. In the offline store, the user's changes stay in a working copy
// until they are applied.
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
    bool IsNumeric() const; // Also true for enumerations, because they are stored as numbers.

    // Returns the applied value, which does not include changes that the user has not applied yet. Throws
    // std::runtime_error if the store does not contain the value.
    std::vector<std::uint8_t> GetData() const;

    // Sets the applied value and the working copy, so a change that the user has not applied yet is lost. Does not
    // notify the store.
    void SetData(std::span<const std::uint8_t> bytes);

    // Like SetData(), but does nothing if the applied value already equals `bytes`, so the user's change in the working
    // copy is kept. Use this function for values that the device has sent.
    void SetDataIfChanged(std::span<const std::uint8_t> bytes);

    // Applies the user's change by copying the value from `values.workingCopy` to `values.appliedValues`. Returns false
    // if there was no change.
    bool ApplyWorkingCopy(const LockedValues& values) const;

    // These functions compare the applied value with another value. They return false if either value is missing.
    bool IsEqual(const CValueWrapper& other) const;
    bool IsEqualToBeforeImage() const; // Compares with the working copy, which contains the user's changes.
    bool IsEqualToBuffer(const CBinaryBuffer& buffer) const;

    // The typed getters and setters below access the working copy. They throw std::logic_error if they do not match the
    // value's type. The setters notify the store if the value changes.
    virtual Text GetString() const { ThrowUnsupported(); }
    virtual void SetString(std::u16string_view) { ThrowUnsupported(); }

    virtual std::int8_t GetInt8() const { ThrowUnsupported(); }
    virtual std::int16_t GetInt16() const { ThrowUnsupported(); }
    virtual std::int32_t GetInt32() const { ThrowUnsupported(); }
    virtual std::int64_t GetInt64() const { ThrowUnsupported(); }
    virtual std::uint8_t GetUInt8() const { ThrowUnsupported(); }
    virtual std::uint16_t GetUInt16() const { ThrowUnsupported(); }
    virtual std::uint32_t GetUInt32() const { ThrowUnsupported(); }
    virtual std::uint64_t GetUInt64() const { ThrowUnsupported(); }
    virtual float GetFloat() const { ThrowUnsupported(); }
    virtual double GetDouble() const { ThrowUnsupported(); }

    // Some setters do not report a value that is out of range, so check the range first.
    virtual void SetInt8(std::int8_t) { ThrowUnsupported(); }
    virtual void SetInt16(std::int16_t) { ThrowUnsupported(); }
    virtual void SetInt32(std::int32_t) { ThrowUnsupported(); }
    virtual void SetInt64(std::int64_t) { ThrowUnsupported(); }
    virtual void SetUInt8(std::uint8_t) { ThrowUnsupported(); }
    virtual void SetUInt16(std::uint16_t) { ThrowUnsupported(); }
    virtual void SetUInt32(std::uint32_t) { ThrowUnsupported(); }
    virtual void SetUInt64(std::uint64_t) { ThrowUnsupported(); }
    virtual void SetFloat(float) { ThrowUnsupported(); }
    virtual void SetDouble(double) { ThrowUnsupported(); }

    virtual std::uint8_t GetDay() const { ThrowUnsupported(); }
    virtual std::uint8_t GetMonth() const { ThrowUnsupported(); }
    virtual std::uint16_t GetYear() const { ThrowUnsupported(); }
    virtual void SetDay(std::uint8_t) { ThrowUnsupported(); }
    virtual void SetMonth(std::uint8_t) { ThrowUnsupported(); }
    virtual void SetYear(std::uint16_t) { ThrowUnsupported(); }

    virtual std::uint32_t GetTime32() const { ThrowUnsupported(); } // Milliseconds.
    virtual std::uint16_t GetTime16() const { ThrowUnsupported(); } // Days.
    virtual void SetTime32(std::uint32_t) { ThrowUnsupported(); }
    virtual void SetTime16(std::uint16_t) { ThrowUnsupported(); }

protected:
    // Reserves `size` bytes for this value at the end of the store's buffer, and sets them to zero.
    CValueWrapper(ValueType type, std::uint32_t size, IVirtualMemory& store, std::uint32_t parameterId);

    LockedValues LockValues() const { return m_store.LockValues(); }
    std::uint32_t GetBufferOffset() const { return m_offset; }
    bool IsStoredIn(const CBinaryBuffer& buffer) const { return m_size == 0 || m_offset < buffer.GetSize(); }

    // Throws std::runtime_error if `buffer` does not contain the value.
    std::vector<std::uint8_t> ReadFrom(const CBinaryBuffer& buffer) const;
    void NotifyValueChanged() const { m_store.OnParameterChanged(m_parameterId); }

private:
    [[noreturn]] static void ThrowUnsupported();
    std::optional<std::vector<std::uint8_t>> TryReadFrom(const CBinaryBuffer& buffer) const;
    void WriteToBothBuffers(const LockedValues& values, std::span<const std::uint8_t> bytes) const;

    const ValueType m_type;
    const std::uint32_t m_size;
    IVirtualMemory& m_store;
    const std::uint32_t m_parameterId;
    const std::uint32_t m_offset;
};
