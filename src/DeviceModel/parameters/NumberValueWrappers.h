// Classes that read and write the value of a numeric parameter. Getters and setters that a class does not support must
// throw std::logic_error.
#pragma once

#include "DeviceModel/LanguageError.h"
#include "DeviceModel/parameters/ValueWrapper.h"
#include "common/Conversions.h"

#include <concepts>
#include <limits>
#include <type_traits>

// Converts the limit of an integer type to the limit of a smaller integer with `c_size` bytes. For example, INT32_MAX
// becomes 0x7FFFFF, the largest 24-bit integer.
template <std::uint32_t c_size, typename T>
constexpr T ToStoredLimit(T limit)
{
    // The shift keeps the sign, so both limits convert: INT32_MIN >> 8 gives -0x800000, and
    // UINT32_MAX >> 8 gives 0xFFFFFF. If the type already has `c_size` bytes, the shift is by 0.
    // Floating-point limits pass through unchanged.
    if constexpr (std::integral<T>) limit = static_cast<T>(limit >> 8 * (sizeof(T) - c_size));
    return limit;
}

// Both limits are inclusive. Only `value` determines T, because std::type_identity_t keeps the
// limits out of template deduction. This lets CUInt8ValueWrapper check a std::uint32_t value
// against limits of a narrower type.
template <std::integral T>
void ThrowIfOutOfRange(T value, std::type_identity_t<T> lowest, std::type_identity_t<T> highest)
{
    if (value >= lowest && value <= highest) return;
    if (std::signed_integral<T>) throw std::range_error("Int32 used for Int24Parameters is bigger than INT24_MAX");
    ThrowLocalizedError<std::range_error>(u"EDMERROR_ENGINEERING_VALUE_OUT_OF_RANGE");
}

// Implements reading, change detection and writing once for the number types below. `c_read` and
// `c_write` point to CBinaryBuffer methods, and the return type of `c_read` becomes Value. Derived
// classes add the typed getters and setters that they support, which end up in Get() and Set().
// Value may be wider than the `c_size` stored bytes, as with 24-bit numbers.
template <ValueType c_type, std::uint32_t c_size, auto c_read, auto c_write>
class CNumberValueWrapper : public CValueWrapper
{
public:
    using Value = std::invoke_result_t<decltype(c_read), const CBinaryBuffer&, std::uint32_t>;

    static constexpr ValueType type = c_type;
    // Uses lowest() because min() of a floating-point type is the smallest positive normal number,
    // not the most negative one.
    static constexpr Value lowest = ToStoredLimit<c_size>(std::numeric_limits<Value>::lowest());
    static constexpr Value highest = ToStoredLimit<c_size>(std::numeric_limits<Value>::max());

    CNumberValueWrapper(IVirtualMemory& store, std::uint32_t parameterId)
        : CValueWrapper(c_type, c_size, store, parameterId)
    {
    }

    // The temporary returned by LockValues() lives until the end of the full expression, so the
    // number is read before the temporary is destroyed.
    Value Get() const { return (LockValues().workingCopy.*c_read)(GetBufferOffset()); }

    // Notifies the store if the value changed.
    void Set(Value value)
    {
        // Needed only if Value can hold numbers that do not fit into the stored bytes. Throws
        // before anything is locked or written, so a rejected value leaves the old one in place.
        if constexpr (c_size < sizeof(Value)) ThrowIfOutOfRange(value, lowest, highest);
        {
            // This inner block ends the lifetime of `values` before NotifyValueChanged() is called
            // below.
            const LockedValues values = LockValues();
            // If IsStoredIn() returns false, the value is written without comparing it first. NaN
            // never equals itself, so writing NaN again counts as a change, while writing -0.0
            // over 0.0 does not.
            if (IsStoredIn(values.workingCopy) && (values.workingCopy.*c_read)(GetBufferOffset()) == value) return;
            (values.workingCopy.*c_write)(value, GetBufferOffset());
        }
        NotifyValueChanged();
    }

    // Exact for the integer types here, because a double represents all integers of up to 32 bits
    // without rounding.
    double GetDouble() const override { return Get(); }
    Text GetString() const override
    {
        if constexpr (std::integral<Value>)
            return NumberToText(Get());
        else
            return CConversions::double_to_string(Get());
    }
};

// Adds the conversions that work for every unsigned size: each value fits into 32 bits, and each
// size can store 8 bits.
template <ValueType c_type, std::uint32_t c_size, auto c_read, auto c_write>
class CUnsignedValueWrapper : public CNumberValueWrapper<c_type, c_size, c_read, c_write>
{
public:
    using CNumberValueWrapper<c_type, c_size, c_read, c_write>::CNumberValueWrapper;

    std::uint32_t GetUInt32() const override { return this->Get(); }
    void SetUInt8(std::uint8_t value) override { this->Set(value); }
    void SetInt8(std::int8_t value) override
    {
        // A negative number is ignored: the stored value stays and there is no notification. The
        // cast cannot change the others, which are 0 to 127.
        if (value >= 0) this->Set(static_cast<std::uint8_t>(value));
    }
};

class CUInt8ValueWrapper final
    : public CUnsignedValueWrapper<ValueType::EUInt8, 1, &CBinaryBuffer::ReadUInt8, &CBinaryBuffer::WriteUInt8>
{
public:
    using CUnsignedValueWrapper::CUnsignedValueWrapper;

    std::int32_t GetInt32() const override { return Get(); }
    std::uint16_t GetUInt16() const override { return Get(); }
    std::uint8_t GetUInt8() const override { return Get(); }
    // Checks the full 32-bit number before narrowing it. Without this check, the cast would turn
    // 256 into 0. Set() does not check here, because its argument already has the stored size.
    void SetUInt32(std::uint32_t value) override
    {
        ThrowIfOutOfRange(value, lowest, highest);
        Set(static_cast<std::uint8_t>(value));
    }
};

// Accepts at most 16 bits, so no setter here needs a range check.
class CUInt16ValueWrapper final
    : public CUnsignedValueWrapper<ValueType::EUInt16, 2, &CBinaryBuffer::ReadUInt16, &CBinaryBuffer::WriteUInt16>
{
public:
    using CUnsignedValueWrapper::CUnsignedValueWrapper;

    std::uint16_t GetUInt16() const override { return Get(); }
    void SetUInt16(std::uint16_t value) override { Set(value); }
};

class CUInt24ValueWrapper final
    : public CUnsignedValueWrapper<ValueType::EUInt24, 3, &CBinaryBuffer::ReadUInt24, &CBinaryBuffer::WriteUInt24>
{
public:
    using CUnsignedValueWrapper::CUnsignedValueWrapper;

    void SetUInt16(std::uint16_t value) override { Set(value); }
    // Set() checks the range, because 3 bytes hold less than the argument type. 16777215 is
    // stored, but 16777216 throws std::range_error.
    void SetUInt32(std::uint32_t value) override { Set(value); }
};

class CUInt32ValueWrapper final
    : public CUnsignedValueWrapper<ValueType::EUInt32, 4, &CBinaryBuffer::ReadUInt32, &CBinaryBuffer::WriteUInt32>
{
public:
    using CUnsignedValueWrapper::CUnsignedValueWrapper;

    void SetUInt16(std::uint16_t value) override { Set(value); }
    void SetUInt32(std::uint32_t value) override { Set(value); }
};

class CInt8ValueWrapper final
    : public CNumberValueWrapper<ValueType::EInt8, 1, &CBinaryBuffer::ReadInt8, &CBinaryBuffer::WriteInt8>
{
public:
    using CNumberValueWrapper::CNumberValueWrapper;

    std::int8_t GetInt8() const override { return Get(); }
    std::int16_t GetInt16() const override { return Get(); }
    std::int32_t GetInt32() const override { return Get(); }
    void SetInt8(std::int8_t value) override { Set(value); }
    // Numbers outside -128 to 127 are ignored without an exception: 127 is stored, but 128 leaves
    // the old value.
    void SetInt32(std::int32_t value) override
    {
        if (value >= lowest && value <= highest) Set(static_cast<std::int8_t>(value));
    }
};

class CInt16ValueWrapper final
    : public CNumberValueWrapper<ValueType::EInt16, 2, &CBinaryBuffer::ReadInt16, &CBinaryBuffer::WriteInt16>
{
public:
    using CNumberValueWrapper::CNumberValueWrapper;

    std::int16_t GetInt16() const override { return Get(); }
    std::int32_t GetInt32() const override { return Get(); }
    void SetInt8(std::int8_t value) override { Set(value); }
    void SetInt16(std::int16_t value) override { Set(value); }
    // Fits without a check, because 0 to 255 lies within the signed 16-bit range. The signed 8-bit
    // class has no such setter.
    void SetUInt8(std::uint8_t value) override { Set(value); }
};

class CInt24ValueWrapper final
    : public CNumberValueWrapper<ValueType::EInt24, 3, &CBinaryBuffer::ReadInt24, &CBinaryBuffer::WriteInt24>
{
public:
    using CNumberValueWrapper::CNumberValueWrapper;

    std::int32_t GetInt32() const override { return Get(); }
    void SetInt8(std::int8_t value) override { Set(value); }
    void SetInt16(std::int16_t value) override { Set(value); }
    // Set() accepts -8388608 to 8388607 and throws std::range_error for other numbers. The 8-bit
    // and 16-bit setters pass the same check, but always fit.
    void SetInt32(std::int32_t value) override { Set(value); }
};

class CInt32ValueWrapper final
    : public CNumberValueWrapper<ValueType::EInt32, 4, &CBinaryBuffer::ReadInt32, &CBinaryBuffer::WriteInt32>
{
public:
    using CNumberValueWrapper::CNumberValueWrapper;

    std::int32_t GetInt32() const override { return Get(); }
    void SetInt8(std::int8_t value) override { Set(value); }
    void SetInt16(std::int16_t value) override { Set(value); }
    void SetInt32(std::int32_t value) override { Set(value); }
    void SetUInt8(std::uint8_t value) override { Set(value); }
    // The largest value, 65535, fits into 32 signed bits. Unsigned 32-bit numbers have no setter
    // here, because their upper half would not fit.
    void SetUInt16(std::uint16_t value) override { Set(value); }
};

class CFloatValueWrapper final
    : public CNumberValueWrapper<ValueType::EFloat, 4, &CBinaryBuffer::ReadFloat, &CBinaryBuffer::WriteFloat>
{
public:
    using CNumberValueWrapper::CNumberValueWrapper;

    float GetFloat() const override { return Get(); }
    void SetFloat(float value) override { Set(value); }
    // A float represents integers exactly up to 2^24, so 8-bit and 16-bit numbers are stored
    // without rounding. Larger integers could lose digits and have no setter here.
    void SetInt8(std::int8_t value) override { Set(value); }
    void SetInt16(std::int16_t value) override { Set(value); }
    void SetUInt8(std::uint8_t value) override { Set(value); }
};

class CDoubleValueWrapper final
    : public CNumberValueWrapper<ValueType::EDouble, 8, &CBinaryBuffer::ReadDouble, &CBinaryBuffer::WriteDouble>
{
public:
    using CNumberValueWrapper::CNumberValueWrapper;

    // Widening a float is exact, but keeps its rounding: 0.1f is stored as about 0.100000001, not
    // as the double 0.1.
    void SetFloat(float value) override { Set(value); }
    void SetDouble(double value) override { Set(value); }
    void SetInt8(std::int8_t value) override { Set(value); }
    void SetInt16(std::int16_t value) override { Set(value); }
    void SetUInt8(std::uint8_t value) override { Set(value); }
};
