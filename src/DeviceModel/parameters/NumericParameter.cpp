/*
 * Converts between the number that is stored and the text that the user sees. Input is parsed,
 * unscaled, checked against the allowed ranges and then passed to StoreValue() of the derived
 * class, so ranges always apply to stored numbers. Output takes the opposite path: the stored
 * number is scaled and then formatted according to the value family. The allowed ranges and the
 * range of the data type are separate: the first can be changed or absent, the second is fixed at
 * construction.
 */
#include "DeviceModel/parameters/NumericParameter.h"

#include "DeviceModel/parameters/NumberFormat.h"
#include "common/Conversions.h"
#include "framework/base/LanguageSupport.h"
#include "platform/Format.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace {
bool IsReal(ValueType type) { return GetValueFamily(type) == ValueFamily::Real; }
bool IsIndex(ValueType type) { return GetValueFamily(type) == ValueFamily::Index; }

// Also returns true for index parameters, which are stored as unsigned numbers, but displayed as signed numbers.
bool IsSigned(ValueType type) { return GetValueFamily(type) != ValueFamily::Unsigned; }

Text RangeErrorText(const CNumericRange& range)
{
    return Format(GetLanguageText(u"EDMERROR_ENGINEERING_VALUE_OUT_OF_RANGE"), range.lower, range.upper);
}
} // namespace

CNumericParameter::CNumericParameter(ValueType type, const CNumericRange& typeRange, Text name, IVirtualMemory& store,
                                     std::uint32_t id, std::unique_ptr<CValueWrapper> value)
    : CPrimitiveParameter(type, std::move(name), store, id, std::move(value)),
      m_typeRange(typeRange),
      m_options(store)
{
}

Text CNumericParameter::GetEngineeringValue() const
{
    const double value = ToScaledValue(GetValueWrapper().GetDouble());
    // Tests the scaled value. Negative infinity has no special text and is formatted like other
    // numbers.
    if (IsReal(GetDataType()) && std::isnan(value)) return u"-/-";
    if (IsReal(GetDataType()) && std::isinf(value) && value > 0) return u">>>";
    return FormatValue(value);
}

// On failure, sets `error` and keeps the stored value unless StoreValue() itself changes it. For
// example, with factor 0.5 and offset 10, the text "12" is stored as (12 - 10) / 0.5 = 4.
bool CNumericParameter::SetFromEngineeringValue(std::u16string_view text, Text& error)
{
    double value = 0;
    try {
        value = ToStoredValue(CConversions::to_double(text));
    } catch (const std::exception&) {
        error = GetFormatErrorText();
        return false;
    }
    if (!IsInRanges(value)) {
        error = GetRangeErrorText();
        return false;
    }
    if (!StoreValue(value)) {
        error = RangeErrorText(m_typeRange);
        return false;
    }
    return true;
}

void CNumericParameter::SetToDefaultValue()
{
    // The text is a scaled value, so the stored number is not always 0: with factor 0.5 and offset
    // 10, it is -20. If that number is rejected, the old value remains.
    Text ignored;
    SetFromEngineeringValue(u"0", ignored);
}

void CNumericParameter::SetLowerRangeAt(double lowerLimit, std::uint32_t rangeIndex)
{
    std::vector<CNumericRange>& ranges = m_options.GetRanges();
    // The first range is added whatever `rangeIndex` is, and has no upper limit yet.
    if (ranges.empty())
        ranges.push_back({lowerLimit, CNumericRange::unlimited});
    else if (rangeIndex < ranges.size())
        ranges[rangeIndex].lower = lowerLimit;
}

void CNumericParameter::SetUpperRangeAt(double upperLimit, std::uint32_t rangeIndex)
{
    std::vector<CNumericRange>& ranges = m_options.GetRanges();
    // Never adds a range, so for a parameter without ranges, call SetLowerRangeAt() first.
    if (rangeIndex < ranges.size()) ranges[rangeIndex].upper = upperLimit;
}

bool CNumericParameter::IsInRanges(double storedValue) const
{
    // A limit such as 0.1 has no exact float value, so also accept the nearest float.
    const bool isFloat = GetDataType() == ValueType::EFloat;
    const auto isLimit = [&](double limit) {
        // The size check comes first, because converting a double beyond the float range is
        // undefined behavior. CNumericRange::unlimited is such a number.
        return isFloat && std::abs(limit) <= std::numeric_limits<float>::max() &&
               static_cast<double>(static_cast<float>(limit)) == storedValue;
    };
    const auto allows = [&](const CNumericRange& range) {
        return range.IsInRange(storedValue) || isLimit(range.lower) || isLimit(range.upper);
    };
    return GetRanges().empty() || std::ranges::any_of(GetRanges(), allows);
}

bool CNumericParameter::HasTypeRange() const { return GetRanges().size() == 1 && GetRanges().front() == m_typeRange; }

bool CNumericParameter::Validate(Text& error)
{
    const double value = GetValueWrapper().GetDouble();
    const bool isInfiniteFloat = GetDataType() == ValueType::EFloat && std::isinf(value) && value > 0;
    // Without ranges, IsInRanges() accepts every number, so NaN and an infinite float need their
    // own tests.
    if (std::isnan(value) || isInfiniteFloat || !IsInRanges(value)) {
        error = GetRangeErrorText();
        return false;
    }
    RunUpdater(error);
    return true;
}

Text CNumericParameter::GetRangeErrorText() const
{
    return GetRanges().empty() ? Text() : RangeErrorText(GetRanges().front());
}

Text CNumericParameter::GetFormatErrorText() const { return GetLanguageText(u"EDMERROR_INVALID_NUMBER_FORMAT"); }

Text CNumericParameter::GetMinimumText() const { return GetLimitText(&CNumericRange::lower); }
Text CNumericParameter::GetMaximumText() const { return GetLimitText(&CNumericRange::upper); }

Text CNumericParameter::GetLimitText(double CNumericRange::*limit) const
{
    // Only the first range counts. A limit that still has its default is treated as not set, and
    // the limit of the data type is shown instead. For example, the range {5, unlimited} gives a
    // minimum of 5 and the maximum of the type.
    const CNumericRange first = GetRanges().empty() ? CNumericRange() : GetRanges().front();
    if (first.*limit != CNumericRange().*limit) return FormatValue(ToScaledValue(first.*limit));
    if (IsReal(GetDataType())) return CConversions::double_to_string(m_typeRange.*limit);
    if (IsIndex(GetDataType())) return {}; // The user selects from a list instead of entering a number.
    return FormatIntegerDefault(m_typeRange.*limit, IsSigned(GetDataType()));
}

double CNumericParameter::ToStoredValue(double entered) const
{
    const double value = (entered - GetOffset()) / GetScalingFactor();
    // An unchanged number needs no rounding and keeps all its digits. Infinity and NaN, such as
    // after dividing by a factor of 0, skip the conversion to text.
    if (value == entered || !std::isfinite(value)) return value;
    // Remove rounding errors by rounding to 15 digits. For example, 0.3 / 0.1 is slightly less than 3.
    return CConversions::to_double(Format(u"%.15g", value));
}

double CNumericParameter::ToScaledValue(double stored) const { return stored * GetScalingFactor() + GetOffset(); }

Text CNumericParameter::FormatValue(double scaled) const
{
    if (IsReal(GetDataType())) return m_options.FormatAsReal(scaled);
    return m_options.FormatAsInteger(scaled, IsSigned(GetDataType()));
}
