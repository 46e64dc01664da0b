#include "DeviceModel/parameters/TimeParameter.h"

#include "DeviceModel/parameters/NumberPattern.h"
#include "framework/base/LanguageSupport.h"
#include "platform/Format.h"

#include <chrono>
#include <limits>

namespace {
using std::chrono::days;
using std::chrono::milliseconds;

constexpr std::chrono::sys_days c_firstDay = std::chrono::year(1984) / 1 / 1;

struct Time
{
    std::uint32_t milliseconds = 0;
    std::uint16_t days = 0;
};

class CTimeValueWrapper final : public CValueWrapper
{
public:
    CTimeValueWrapper(IVirtualMemory& store, std::uint32_t parameterId)
        : CValueWrapper(ValueType::ETime, 6, store, parameterId)
    {
    }

    Time Get() const
    {
        const LockedValues values = LockValues();
        // A time is stored as milliseconds (4 bytes) followed by days (2 bytes). The days may be missing if the store
        // was loaded from a short buffer.
        const bool hasDays = values.workingCopy.GetSize() > GetBufferOffset() + 4;
        return {values.workingCopy.ReadUInt32(GetBufferOffset()),
                hasDays ? values.workingCopy.ReadUInt16(GetBufferOffset() + 4) : std::uint16_t{0}};
    }

    void Set(const Time& time)
    {
        {
            const LockedValues values = LockValues();
            values.workingCopy.WriteUInt32(time.milliseconds, GetBufferOffset());
            values.workingCopy.WriteUInt16(time.days, GetBufferOffset() + 4);
        }
        NotifyValueChanged();
    }

    Text GetString() const override
    {
        const Time time = Get();
        return Format(u"%d-%d", time.milliseconds, time.days);
    }

    std::uint32_t GetTime32() const override { return Get().milliseconds; }
    std::uint16_t GetTime16() const override { return Get().days; }
    void SetTime32(std::uint32_t time) override
    {
        LockValues().workingCopy.WriteUInt32(time, GetBufferOffset());
        NotifyValueChanged();
    }
    void SetTime16(std::uint16_t time) override
    {
        LockValues().workingCopy.WriteUInt16(time, GetBufferOffset() + 4);
        NotifyValueChanged();
    }
};

Text TimeText(milliseconds time)
{
    const std::chrono::hh_mm_ss parts(time); // The hours can exceed 23.
    return Format(u"%02d:%02d:%02d.%03d", parts.hours().count(), parts.minutes().count(), parts.seconds().count(),
                  parts.subseconds().count());
}

// `time` contains hours, minutes, seconds and milliseconds.
std::optional<std::uint32_t> ToMilliseconds(std::span<const int> time)
{
    if (time[0] > 23 || time[1] > 59 || time[2] > 59) return std::nullopt;
    return static_cast<std::uint32_t>(((time[0] * 60 + time[1]) * 60 + time[2]) * 1000 + time[3]);
}

// Returns the number of days since c_firstDay (may be negative), or nullopt if the date does not exist.
std::optional<int> ToDays(std::span<const int> date)
{
    const auto day = std::chrono::year(date[0]) / date[1] / date[2];
    if (!day.ok()) return std::nullopt;
    return static_cast<int>((std::chrono::sys_days(day) - c_firstDay).count());
}

std::optional<Time> ParseTime(std::u16string_view text, TimeFormat format)
{
    constexpr std::u16string_view patterns[] = {u"4-2-2 2:2:2.3", u"2:2:2.3", u"9Days-2:2:2.3"};
    const std::vector<int> numbers = ParseNumbers(text, patterns[static_cast<std::size_t>(format)]);
    if (numbers.empty()) return std::nullopt;

    const auto time = ToMilliseconds(std::span(numbers).last<4>());
    std::optional<int> day = 0;
    if (format == TimeFormat::DateAndTime) day = ToDays(std::span(numbers).first<3>());
    if (format == TimeFormat::Duration) day = numbers.front();
    if (!time || !day || *day < 0 || *day > std::numeric_limits<std::uint16_t>::max()) return std::nullopt;
    return Time{*time, static_cast<std::uint16_t>(*day)};
}
} // namespace

CTimeParameter::CTimeParameter(Text name, IVirtualMemory& store, std::uint32_t id, TimeFormat format)
    : CPrimitiveParameter(ValueType::ETime, std::move(name), store, id, std::make_unique<CTimeValueWrapper>(store, id)),
      m_format(format)
{
}

Text CTimeParameter::GetEngineeringValue() const
{
    const Time time = static_cast<const CTimeValueWrapper&>(GetValueWrapper()).Get();
    const milliseconds sinceMidnight(time.milliseconds);
    if (m_format == TimeFormat::TimeOfDay) return TimeText(sinceMidnight);
    if (m_format == TimeFormat::Duration) return Format(u"%dDays-", time.days) + TimeText(sinceMidnight);

    const auto moment = c_firstDay + days(time.days) + sinceMidnight;
    const auto midnight = std::chrono::floor<days>(moment);
    const std::chrono::year_month_day date(midnight);
    return Format(u"%04d-%02d-%02d ", int{date.year()}, unsigned{date.month()}, unsigned{date.day()}) +
           TimeText(moment - midnight);
}

bool CTimeParameter::SetFromEngineeringValue(std::u16string_view text, Text& error)
{
    const auto time = ParseTime(text, m_format);
    if (!time) {
        error = GetLanguageText(u"TIMEPARAMETER_INVALID_TIME_FORMAT");
        return false;
    }
    static_cast<CTimeValueWrapper&>(GetValueWrapper()).Set(*time);
    return true;
}

void CTimeParameter::SetToDefaultValue() { static_cast<CTimeValueWrapper&>(GetValueWrapper()).Set({}); }
