/*
 * Owns and converts COM VARIANT values. The Variant class wraps one raw VARIANT and manages its
 * strings, references and arrays through CopyValue() and Free(). Conversions go through the table
 * c_conversions, which GetConversions() searches by type, and a type missing there ends in
 * ComError(DISP_E_TYPEMISMATCH). Conversions to integers pass through double, while amounts of
 * money and decimals have an exact path to and from text.
 */
#include "platform/Variant.h"

#include "platform/ComError.h"
#include "platform/Format.h"
#include "platform/Numbers.h"
#include "platform/Unknown.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <clocale>
#include <cmath>
#include <ctime>
#include <limits>
#include <memory>
#include <stdexcept>
#include <type_traits>

namespace {
constexpr VARTYPE c_byteArray = VT_ARRAY | VT_UI1;

[[noreturn]] void ThrowMismatch() { throw ComError(DISP_E_TYPEMISMATCH); }

VARIANT MakeZeroValue(VARTYPE type)
{
    VARIANT value{};
    value.vt = type;
    return value;
}

// Converts VARIANTs of one type. c_conversions lists all supported types.
struct TypeConversions
{
    VARTYPE type;
    Text (*toText)(const VARIANT&);
    double (*toNumber)(const VARIANT&);
    void (*fromText)(VARIANT&, std::u16string_view);
    // Null for the types that Variant::FromInteger() refuses, such as VT_BSTR and VT_R8.
    void (*fromInteger)(VARIANT&, std::int64_t) = nullptr;
};

template <auto Member>
using TypeOf = std::remove_cvref_t<decltype(std::declval<VARIANT>().*Member)>;

template <auto Member>
constexpr TypeConversions IntegerConversions(VARTYPE type)
{
    using T = TypeOf<Member>;
    return {type, [](const VARIANT& value) { return NumberToText(value.*Member); },
            [](const VARIANT& value) { return static_cast<double>(value.*Member); },
            [](VARIANT& value, std::u16string_view text) { value.*Member = ParseNumber<T>(text); },
            [](VARIANT& value, std::int64_t number) { value.*Member = static_cast<T>(number); }};
}

template <auto Member>
constexpr TypeConversions RealConversions(VARTYPE type)
{
    return {type,
            [](const VARIANT& value) {
                // Seven digits hide the rounding error of a float: 0.1 is stored as about
                // 0.100000001 and still prints as 0.1. A double allows 15 digits.
                return Format(sizeof(TypeOf<Member>) == sizeof(float) ? u"%.7G" : u"%.15G", value.*Member);
            },
            [](const VARIANT& value) { return static_cast<double>(value.*Member); },
            [](VARIANT& value, std::u16string_view text) {
                const double number = ParseNumber<double>(text);
                // Checked before the cast, because converting a double that is out of range for
                // float is undefined. 1e39 is refused for VT_R4 but fits in VT_R8.
                if (std::abs(number) > std::numeric_limits<TypeOf<Member>>::max()) ThrowMismatch();
                value.*Member = static_cast<TypeOf<Member>>(number);
            }};
}

// An exact decimal number, for VT_CY (amounts of money) and VT_DECIMAL.
struct DecimalNumber
{
    // The value is digits / 10^scale, so 1250 with scale 2 is 12.50.
    unsigned __int128 digits = 0;
    unsigned scale = 0; // The number of digits after the decimal point.
    bool negative = false;
};
constexpr unsigned c_currencyScale = 4;
constexpr unsigned c_largestScale = 28;
constexpr unsigned __int128 c_decimalLimit = static_cast<unsigned __int128>(1) << 96;

Text DecimalToText(DecimalNumber number)
{
    // Drops trailing zeros, so a currency amount of 125000 with scale 4 becomes 125 with scale 1
    // and prints as 12.5.
    while (number.scale > 0 && number.digits % 10 == 0) {
        number.digits /= 10;
        --number.scale;
    }
    Text text; // The digits are added in reverse order.
    // Goes on until the digit before the point is written, even if the digits run out: 5 with
    // scale 2 yields "50.0", which reversed is "0.05". Zero still gives one digit.
    for (unsigned written = 0; number.digits != 0 || written <= number.scale; ++written) {
        if (written == number.scale && written != 0) text += u'.';
        text += static_cast<char16_t>(u'0' + static_cast<unsigned>(number.digits % 10));
        number.digits /= 10;
    }
    if (number.negative) text += u'-';
    std::ranges::reverse(text);
    return text;
}

DecimalNumber ParseDecimal(std::u16string_view text)
{
    DecimalNumber number;
    number.negative = text.starts_with(u'-');
    if (number.negative) text.remove_prefix(1);
    // Without a point, `point` is the size of the text, which leads to a scale of 0. The next
    // check refuses empty text, ".5" and "5.".
    const std::size_t point = std::min(text.find(u'.'), text.size());
    if (point == 0 || point + 1 == text.size()) ThrowMismatch();
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (i == point) continue;
        if (text[i] < u'0' || text[i] > u'9') ThrowMismatch();
        number.digits = number.digits * 10 + (text[i] - u'0');
        // Checked after each digit, because a number below 2^96 can take one more digit without
        // overflowing 128 bits.
        if (number.digits >= c_decimalLimit) ThrowMismatch();
    }
    number.scale = static_cast<unsigned>(text.size() - std::min(point + 1, text.size()));
    if (number.scale > c_largestScale) ThrowMismatch();
    return number;
}

double DecimalToDouble(const DecimalNumber& number)
{
    const double value = static_cast<double>(number.digits) / std::pow(10.0, number.scale);
    return number.negative ? -value : value;
}

DecimalNumber GetCurrency(const VARIANT& value)
{
    const auto bits = static_cast<std::uint64_t>(value.i8);
    // Negates as unsigned, because the smallest int64 has no positive counterpart. A stored
    // -125000 becomes 125000 with the negative flag, which is -12.5.
    return {value.i8 < 0 ? 0 - bits : bits, c_currencyScale, value.i8 < 0};
}

void ParseCurrency(VARIANT& value, std::u16string_view text)
{
    DecimalNumber number = ParseDecimal(text);
    if (number.scale > c_currencyScale) ThrowMismatch();
    // VT_CY counts ten-thousandths, so "12.5" (125 with scale 1) is raised to 125000.
    for (; number.scale < c_currencyScale; ++number.scale)
        number.digits *= 10;
    const auto digits = static_cast<std::uint64_t>(number.digits);
    const std::uint64_t largest = std::numeric_limits<std::int64_t>::max();
    // The limit is one higher for negative amounts: 2^63 fits as the smallest int64, but not as a
    // positive number.
    if (number.digits > largest + number.negative) ThrowMismatch();
    value.i8 = static_cast<std::int64_t>(number.negative ? 0 - digits : digits);
}

DecimalNumber GetDecimal(const VARIANT& value)
{
    const DECIMAL& decimal = value.decimal;
    const auto high = static_cast<unsigned __int128>(decimal.high) << 64;
    return {high | decimal.low, std::min<unsigned>(decimal.scale, c_largestScale), decimal.sign != 0};
}

void ParseDecimalValue(VARIANT& value, std::u16string_view text)
{
    const DecimalNumber number = ParseDecimal(text);
    value.decimal.scale = static_cast<std::uint8_t>(number.scale);
    value.decimal.sign = number.negative ? 0x80 : 0;
    value.decimal.high = static_cast<std::uint32_t>(number.digits >> 64);
    value.decimal.low = static_cast<std::uint64_t>(number.digits);
}

// Day 0 of a VT_DATE, which counts days from here and is negative for earlier dates.
constexpr std::chrono::sys_days c_firstDate = std::chrono::year(1899) / 12 / 30;

Text DateToText(const VARIANT& value)
{
    constexpr double firstDay = -657434; // 1 January 100
    constexpr double lastDay = 2958465;  // 31 December 9999
    // The cast below drops the time of day by rounding toward zero, so the bounds reach almost one
    // day beyond the first and last day. The negated form also refuses NaN, which would make the
    // cast undefined.
    if (!(value.r8 > firstDay - 1 && value.r8 < lastDay + 1)) ThrowMismatch();
    const std::chrono::sys_days day = c_firstDate + std::chrono::days(static_cast<int>(value.r8));
    const std::chrono::year_month_day date(day);

    std::tm time{};
    time.tm_year = static_cast<int>(date.year()) - 1900;
    time.tm_mon = static_cast<int>(static_cast<unsigned>(date.month())) - 1;
    time.tm_mday = static_cast<int>(static_cast<unsigned>(date.day()));
    time.tm_wday = static_cast<int>(std::chrono::weekday(day).c_encoding());

    struct Free
    {
        void operator()(locale_t locale) const { freelocale(locale); }
    };
    // An empty name selects the locale from the environment. This fails if that locale is not
    // installed, and then the C locale serves instead.
    std::unique_ptr<std::remove_pointer_t<locale_t>, Free> userLocale(newlocale(LC_ALL_MASK, "", nullptr));
    if (!userLocale) userLocale.reset(newlocale(LC_ALL_MASK, "C", nullptr));
    std::array<char, 256> text;
    return FromUtf8({text.data(), strftime_l(text.data(), text.size(), "%x", &time, userLocale.get())});
}

// Dates must look like "2009-03-07", regardless of the user's locale.
void ParseDate(VARIANT& value, std::u16string_view text)
{
    if (text.size() != 10 || text[4] != u'-' || text[7] != u'-') ThrowMismatch();
    const std::chrono::year_month_day date(std::chrono::year(ParseNumber<std::uint16_t>(text.substr(0, 4))),
                                           std::chrono::month(ParseNumber<std::uint8_t>(text.substr(5, 2))),
                                           std::chrono::day(ParseNumber<std::uint8_t>(text.substr(8, 2))));
    // Refuses dates that do not exist, such as 2009-02-30. The valid date 2009-03-07 is stored as
    // 39879.
    if (!date.ok()) ThrowMismatch();
    value.r8 = static_cast<double>((std::chrono::sys_days(date) - c_firstDate).count());
}

// The order of the rows does not matter. VT_NULL, interfaces and byte arrays are absent, so a
// Variant can hold and copy them but not convert them to text or numbers.
constexpr TypeConversions c_conversions[] = {
    {VT_EMPTY, [](const VARIANT&) { return Text(); }, [](const VARIANT&) { return 0.0; },
     [](VARIANT&, std::u16string_view) {}},
    {VT_BSTR, [](const VARIANT& value) { return ToText(value.bstr); },
     [](const VARIANT& value) { return ParseNumber<double>(View(value.bstr)); },
     [](VARIANT& value, std::u16string_view text) { value.bstr = AllocateBstr(text); }},
    {VT_BOOL, [](const VARIANT& value) { return NumberToText(value.boolean); },
     [](const VARIANT& value) { return static_cast<double>(value.boolean); },
     [](VARIANT& value, std::u16string_view text) { value.boolean = ToVariantBool(ParseNumber<double>(text) != 0); },
     [](VARIANT& value, std::int64_t number) { value.boolean = ToVariantBool(number != 0); }},
    IntegerConversions<&VARIANT::i1>(VT_I1),
    IntegerConversions<&VARIANT::i2>(VT_I2),
    IntegerConversions<&VARIANT::i4>(VT_I4),
    IntegerConversions<&VARIANT::i8>(VT_I8),
    IntegerConversions<&VARIANT::i4>(VT_INT),
    IntegerConversions<&VARIANT::ui1>(VT_UI1),
    IntegerConversions<&VARIANT::ui2>(VT_UI2),
    IntegerConversions<&VARIANT::ui4>(VT_UI4),
    IntegerConversions<&VARIANT::ui8>(VT_UI8),
    IntegerConversions<&VARIANT::ui4>(VT_UINT),
    IntegerConversions<&VARIANT::error>(VT_ERROR),
    RealConversions<&VARIANT::r4>(VT_R4),
    RealConversions<&VARIANT::r8>(VT_R8),
    {VT_CY, [](const VARIANT& value) { return DecimalToText(GetCurrency(value)); },
     [](const VARIANT& value) { return DecimalToDouble(GetCurrency(value)); }, ParseCurrency},
    {VT_DECIMAL, [](const VARIANT& value) { return DecimalToText(GetDecimal(value)); },
     [](const VARIANT& value) { return DecimalToDouble(GetDecimal(value)); }, ParseDecimalValue},
    {VT_DATE, DateToText, [](const VARIANT& value) { return value.r8; }, ParseDate},
};

const TypeConversions& GetConversions(VARTYPE type)
{
    const TypeConversions* const kind = std::ranges::find(c_conversions, type, &TypeConversions::type);
    if (kind == std::end(c_conversions)) ThrowMismatch();
    return *kind;
}

// Returns the result of `conversion`. Throws ComError(DISP_E_TYPEMISMATCH) if a string cannot be read as a number.
template <typename Conversion>
auto ConvertOrThrowMismatch(Conversion conversion)
{
    // The empty handlers lead to ThrowMismatch() below. Exceptions of other kinds, such as
    // std::bad_alloc, pass through unchanged.
    try {
        return conversion();
    } catch (const std::invalid_argument&) {
    } catch (const std::runtime_error&) {
    }
    ThrowMismatch();
}

double VariantToNumber(const VARIANT& value)
{
    return ConvertOrThrowMismatch([&] { return GetConversions(value.vt).toNumber(value); });
}

template <typename T>
T VariantToInteger(const VARIANT& value)
{
    // In the default rounding mode, halves go to the even neighbour: 2.5 becomes 2 and 3.5 becomes
    // 4.
    const double number = std::nearbyint(VariantToNumber(value));
    // Refuses NaN too. T must have limits that a double holds exactly, as 8-bit and 32-bit types
    // do. The largest int64 would round up to 2^63 and let that value through to an undefined
    // cast.
    if (!(number >= std::numeric_limits<T>::min() && number <= std::numeric_limits<T>::max())) ThrowMismatch();
    return static_cast<T>(number);
}

SAFEARRAY* AllocateArray(std::span<const std::uint8_t> bytes)
{
    auto copy = std::make_unique<std::uint8_t[]>(bytes.size());
    std::ranges::copy(bytes, copy.get());
    // `new` allocates before it evaluates release(), so the copy still has an owner if the
    // allocation fails. Free() deletes both blocks.
    return new SAFEARRAY{0, static_cast<std::uint32_t>(bytes.size()), copy.release()};
}

std::span<const std::uint8_t> BytesOf(const SAFEARRAY* array)
{
    return array ? std::span<const std::uint8_t>(array->bytes, array->count) : std::span<const std::uint8_t>();
}

// Returns a VARIANT with content of its own: strings and arrays are duplicated, and interfaces get
// another reference. Null pointers stay null. The result must end up in Free(), usually by way of
// a Variant.
VARIANT CopyValue(const VARIANT& value)
{
    VARIANT copy = value;
    switch (value.vt) {
    case VT_BSTR:
        if (value.bstr) copy.bstr = AllocateBstr(View(value.bstr));
        break;
    case VT_UNKNOWN:
        if (value.unknown) value.unknown->AddRef();
        break;
    case VT_DISPATCH:
        if (value.dispatch) value.dispatch->AddRef();
        break;
    case c_byteArray:
        if (value.array) copy.array = AllocateArray(BytesOf(value.array));
        break;
    case VT_NULL:
        break;
    default:
        // The plain copy above is enough for the remaining types. Call GetConversions() only because it throws an
        // exception if the type is unknown.
        GetConversions(value.vt);
    }
    return copy;
}

// Releases what CopyValue() duplicates, so a new owning type needs a case in both. The pointers in
// `value` are left dangling, so do not use it afterwards.
void Free(const VARIANT& value) noexcept
{
    if (value.vt == VT_BSTR) FreeBstr(value.bstr);
    if (value.vt == VT_UNKNOWN && value.unknown) value.unknown->Release();
    if (value.vt == VT_DISPATCH && value.dispatch) value.dispatch->Release();
    if (value.vt == c_byteArray && value.array) {
        delete[] value.array->bytes;
        delete value.array;
    }
}
} // namespace

Variant::Variant() : m_value(MakeZeroValue(VT_EMPTY)) {}
Variant::Variant(std::u16string_view text) : m_value(MakeZeroValue(VT_BSTR)) { m_value.bstr = AllocateBstr(text); }
Variant::Variant(std::int32_t value) : m_value(MakeZeroValue(VT_I4)) { m_value.i4 = value; }
Variant::Variant(std::uint32_t value) : m_value(MakeZeroValue(VT_UI4)) { m_value.ui4 = value; }
Variant::Variant(double value) : m_value(MakeZeroValue(VT_R8)) { m_value.r8 = value; }

Variant::Variant(IUnknown* object) : m_value(MakeZeroValue(VT_UNKNOWN))
{
    m_value.unknown = object;
    if (object) object->AddRef();
}

Variant::Variant(IDispatch* object) : m_value(MakeZeroValue(VT_DISPATCH))
{
    m_value.dispatch = object;
    if (object) object->AddRef();
}

Variant::Variant(std::span<const std::uint8_t> bytes) : m_value(MakeZeroValue(c_byteArray))
{
    m_value.array = AllocateArray(bytes);
}

Variant::Variant(const VARIANT& other) : m_value(CopyValue(other)) {}
Variant::Variant(Variant&& other) noexcept : m_value(other.Detach()) {}

// Takes the argument by value, so it serves copies and moves alike. After the swap, `other` holds
// the former value and frees it when it is destroyed.
Variant& Variant::operator=(Variant other) noexcept
{
    std::swap(m_value, other.m_value);
    return *this;
}

Variant::~Variant() { Free(m_value); }

// Takes over the content without copying it or adding a reference. The caller must not free
// `value` afterwards.
Variant Variant::Adopt(const VARIANT& value)
{
    Variant owner;
    owner.m_value = value;
    return owner;
}

Variant Variant::ZeroOrNull(VARTYPE type) { return Adopt(MakeZeroValue(type)); }

Variant Variant::FromInteger(VARTYPE type, std::int64_t value)
{
    const TypeConversions& kind = GetConversions(type);
    if (!kind.fromInteger) ThrowMismatch();
    Variant number = ZeroOrNull(type);
    // Narrows with a plain cast and no range check: 300 stored as VT_UI1 becomes 44.
    kind.fromInteger(number.m_value, value);
    return number;
}

// For functions that fill in a VARIANT. The old content is freed first, because it would leak when
// overwritten. Whatever is written belongs to this object.
VARIANT* Variant::Out()
{
    *this = Variant();
    return &m_value;
}

// Hands the content over to the caller, who must free it. The VT_EMPTY left behind gives the
// destructor nothing to free.
VARIANT Variant::Detach() { return std::exchange(m_value, MakeZeroValue(VT_EMPTY)); }

Text VariantToText(const VARIANT& value) { return GetConversions(value.vt).toText(value); }
std::uint8_t VariantToByte(const VARIANT& value) { return VariantToInteger<std::uint8_t>(value); }
std::int32_t VariantToInt(const VARIANT& value) { return VariantToInteger<std::int32_t>(value); }
std::uint32_t VariantToUInt(const VARIANT& value) { return VariantToInteger<std::uint32_t>(value); }

Variant VariantFromText(VARTYPE type, std::u16string_view text)
{
    VARIANT value = MakeZeroValue(type);
    // `value` has no owner until Adopt() takes it. This leaks nothing, because a conversion that
    // throws has not stored a string yet.
    ConvertOrThrowMismatch([&] { GetConversions(type).fromText(value, text); });
    return Variant::Adopt(value);
}

std::vector<std::uint8_t> VariantToBytes(const VARIANT& value)
{
    // Does not convert: anything but a byte array is refused. A null array gives an empty result.
    if (value.vt != c_byteArray) ThrowMismatch();
    const auto bytes = BytesOf(value.array);
    return {bytes.begin(), bytes.end()};
}
