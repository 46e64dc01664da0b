#include "DeviceModel/parameters/DateParameter.h"

#include "DeviceModel/LanguageError.h"
#include "DeviceModel/parameters/NumberPattern.h"
#include "platform/Format.h"

#include <algorithm>

namespace {
// Describes one byte of a date: the day, the month, or the number of years since 1900.
struct DateField
{
    std::uint32_t offset;
    int lowest, highest;
    std::u16string_view error;
};
constexpr DateField c_day = {0, 1, 31, u"DATETIME_PARAMETER_INVALID_FORMAT_DAYOFMONTH"};
constexpr DateField c_month = {1, 1, 12, u"DATETIME_PARAMETER_INVALID_FORMAT_MONTH"};
constexpr DateField c_year = {2, 1, 255, u"DATETIME_PARAMETER_INVALID_FORMAT_YEAR"};
constexpr int c_firstYear = 1900;

// Checks each field on its own, so dates that do not exist, such as 31 February, are accepted.
std::uint8_t CheckFieldValue(const DateField& field, int value)
{
    if (value < field.lowest || value > field.highest) ThrowLocalizedError<std::range_error>(field.error);
    return static_cast<std::uint8_t>(value);
}

class CDateValueWrapper final : public CValueWrapper
{
public:
    CDateValueWrapper(IVirtualMemory& store, std::uint32_t parameterId)
        : CValueWrapper(ValueType::EDate, 3, store, parameterId)
    {
    }

    std::uint8_t GetDay() const override { return Get(c_day); }
    std::uint8_t GetMonth() const override { return Get(c_month); }
    std::uint16_t GetYear() const override { return static_cast<std::uint16_t>(Get(c_year) + c_firstYear); }
    void SetDay(std::uint8_t day) override { Set(c_day.offset, {CheckFieldValue(c_day, day)}); }
    void SetMonth(std::uint8_t month) override { Set(c_month.offset, {CheckFieldValue(c_month, month)}); }
    void SetYear(std::uint16_t year) override { Set(c_year.offset, {CheckFieldValue(c_year, year - c_firstYear)}); }

    Text GetString() const override
    {
        const std::vector<std::uint8_t> date = ReadFrom(LockValues().workingCopy);
        return Format(u"%04d-%02d-%02d", date[2] + c_firstYear, date[1], date[0]);
    }

    // Checks the whole date first, so that an invalid date changes nothing.
    void SetString(std::u16string_view text) override
    {
        const std::vector<int> date = ParseNumbers(text, u"4-2-2");
        if (date.empty()) ThrowLocalizedError(u"DATEPARAMETER_INVALID_DATE_FORMAT");
        Set(0, {CheckFieldValue(c_day, date[2]), CheckFieldValue(c_month, date[1]),
                CheckFieldValue(c_year, date[0] - c_firstYear)});
    }

private:
    std::uint8_t Get(const DateField& field) const { return ReadFrom(LockValues().workingCopy)[field.offset]; }

    void Set(std::uint32_t first, const std::vector<std::uint8_t>& fields)
    {
        {
            const LockedValues values = LockValues();
            if (IsStoredIn(values.workingCopy)) {
                const std::vector<std::uint8_t> date = ReadFrom(values.workingCopy);
                if (std::equal(fields.begin(), fields.end(), date.begin() + first)) return;
            }
            values.workingCopy.Write(fields, GetBufferOffset() + first);
        }
        NotifyValueChanged();
    }
};
} // namespace

CDateParameter::CDateParameter(Text name, IVirtualMemory& store, std::uint32_t id)
    : CPrimitiveParameter(ValueType::EDate, std::move(name), store, id, std::make_unique<CDateValueWrapper>(store, id))
{
}

bool CDateParameter::SetFromEngineeringValue(std::u16string_view text, Text& error)
{
    try {
        GetValueWrapper().SetString(text);
        return true;
    } catch (...) {
        error = GetLanguageText(u"DATEPARAMETER_INVALID_DATE_FORMAT");
        return false;
    }
}

void CDateParameter::SetToDefaultValue() { GetValueWrapper().SetString(u"2000-01-01"); }
