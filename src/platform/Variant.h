// The COM type VARIANT can hold a number, a string, an object or an array. The class Variant owns a VARIANT and frees
// its memory automatically.
#pragma once

#include "platform/Bstr.h"
#include "platform/Result.h"

#include <concepts>
#include <cstdint>
#include <span>
#include <vector>

struct IUnknown;
struct IDispatch;

using VARIANT_BOOL = std::int16_t;
inline constexpr VARIANT_BOOL VARIANT_TRUE = -1; // COM defines true as -1, and some functions do not accept 1.
inline constexpr VARIANT_BOOL VARIANT_FALSE = 0;
inline constexpr VARIANT_BOOL ToVariantBool(bool value) { return value ? VARIANT_TRUE : VARIANT_FALSE; }

using VARTYPE = std::uint16_t;
enum : VARTYPE
{
    VT_EMPTY = 0,
    VT_NULL = 1,
    VT_I2 = 2,
    VT_I4 = 3,
    VT_R4 = 4,
    VT_R8 = 5,
    VT_CY = 6,
    VT_DATE = 7,
    VT_BSTR = 8,
    VT_DISPATCH = 9,
    VT_ERROR = 10,
    VT_BOOL = 11,
    VT_UNKNOWN = 13,
    VT_DECIMAL = 14,
    VT_I1 = 16,
    VT_UI1 = 17,
    VT_UI2 = 18,
    VT_UI4 = 19,
    VT_I8 = 20,
    VT_UI8 = 21,
    VT_INT = 22,
    VT_UINT = 23,
    VT_ARRAY = 0x2000,
};

// A byte array.
struct SAFEARRAY
{
    std::int32_t lowerBound; // 0 in our own arrays. Ignored in arrays from other libraries.
    std::uint32_t count;
    std::uint8_t* bytes;
};

struct DECIMAL
{
    std::uint16_t reserved; // Overlaps VARIANT::vt.
    std::uint8_t scale;
    std::uint8_t sign;
    std::uint32_t high;
    std::uint64_t low;
};

struct VARIANT
{
    union
    {
        struct
        {
            VARTYPE vt;
            std::uint16_t reserved[3];
            union
            {
                std::int8_t i1;
                std::int16_t i2;
                std::int32_t i4;
                std::int64_t i8; // For VT_CY, in units of 1/10000.
                std::uint8_t ui1;
                std::uint16_t ui2;
                std::uint32_t ui4;
                std::uint64_t ui8;
                float r4;
                double r8; // For VT_DATE, in days since 30 December 1899.
                VARIANT_BOOL boolean;
                HRESULT error;
                BSTR bstr;
                IUnknown* unknown;
                IDispatch* dispatch;
                SAFEARRAY* array;
            };
        };
        DECIMAL decimal;
    };
};

// Owns a VARIANT. A copy has its own string or array, but shares a COM object with the original.
class Variant
{
public:
    Variant();
    Variant(std::u16string_view text);
    Variant(const char16_t* text) : Variant(std::u16string_view(text)) {}
    template <std::same_as<bool> T> // Not a plain bool parameter, because pointers would be converted to bool.
    Variant(T value) : Variant(FromInteger(VT_BOOL, value))
    {
    }
    Variant(std::int32_t value);
    Variant(std::uint32_t value);
    Variant(double value);
    Variant(IUnknown* object);
    Variant(IDispatch* object);
    Variant(std::span<const std::uint8_t> bytes);
    explicit Variant(const VARIANT& other); // Copies the value. The caller still owns `other`.
    Variant(const Variant& other) : Variant(other.m_value) {}
    Variant(Variant&& other) noexcept;
    Variant& operator=(Variant other) noexcept;
    ~Variant();

    static Variant Adopt(const VARIANT& value);                   // Takes ownership of the value.
    static Variant ZeroOrNull(VARTYPE type);                      // 0, false or a null pointer, depending on the type.
    static Variant FromInteger(VARTYPE type, std::int64_t value); // For integer types, VT_BOOL and VT_ERROR.

    VARTYPE Type() const { return m_value.vt; }
    bool IsEmpty() const { return m_value.vt == VT_EMPTY; }

    const VARIANT& Get() const { return m_value; } // For use as an argument. The Variant still owns the value.
    operator const VARIANT&() const { return m_value; }

    // For output arguments: frees the current value and returns a pointer to the empty VARIANT.
    VARIANT* Out();

    // Returns the value and leaves this object empty. The caller must free the value.
    VARIANT Detach();

private:
    VARIANT m_value;
};

// All conversions below throw ComError(DISP_E_TYPEMISMATCH) if the value cannot be converted.

// Formats dates in the user's short date format. Converts VT_EMPTY to an empty string, but rejects VT_NULL.
Text VariantToText(const VARIANT& value);

// These functions accept numbers and numeric strings, and round fractions.
std::uint8_t VariantToByte(const VARIANT& value);
std::int32_t VariantToInt(const VARIANT& value);
std::uint32_t VariantToUInt(const VARIANT& value);

// Converts `text` to a value of `type`. Dates must look like "2009-03-07" in every locale.
Variant VariantFromText(VARTYPE type, std::u16string_view text);

// `value` must be a byte array (VT_ARRAY | VT_UI1).
std::vector<std::uint8_t> VariantToBytes(const VARIANT& value);
