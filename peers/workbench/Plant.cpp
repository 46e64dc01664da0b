#include "peers/workbench/Plant.h"

#include <cmath>

using namespace std::chrono_literals;

namespace {

struct Measured
{
    std::uint8_t loop;
    std::uint8_t type; // As the DTM's list of devices names them.
    const char* tag;
    std::uint8_t unit;
    float low; // Of the range that the current stands for.
    float high;
};

constexpr std::uint8_t c_pressure = 0x11, c_temperature = 0x12, c_level = 0x13, c_flow = 0x14;
constexpr std::uint8_t c_bar = 7, c_cubicMetresAnHour = 19, c_celsius = 32, c_metres = 45;
constexpr Measured c_instruments[] = {
    {0, c_pressure, "PT-101", c_bar, 0, 10},
    {1, c_pressure, "PT-102", c_bar, 0, 10},
    {2, c_temperature, "TT-103", c_celsius, -20, 120},
    {4, c_temperature, "TT-104", c_celsius, -20, 120},
    {5, c_level, "LT-105", c_metres, 0, 12},
    {7, c_flow, "FT-106", c_cubicMetresAnHour, 0, 80},
    {10, c_flow, "FT-107", c_cubicMetresAnHour, 0, 80},
    {12, c_pressure, "PT-108", c_bar, 0, 25},
    {16, c_level, "LT-109", c_metres, 0, 12},
    {21, c_temperature, "TT-110", c_celsius, -20, 120},
    {25, c_pressure, "PT-111", c_bar, 0, 25},
    {31, c_flow, "FT-112", c_cubicMetresAnHour, 0, 80},
};
constexpr std::uint8_t c_badContact = 16;

} // namespace

Plant::Plant(std::shared_ptr<CallLog> log)
    : m_parent(
          MakeObject<ParentChannel>(std::move(log), [this](const auto&... request) { return Exchange(request...); })),
      m_pace(50ms, [this] { m_line.Post([this] { m_parent->Answer(); }); })
{
    m_parent->AnswerWhen(ParentChannel::When::Told);
    for (const Measured& each : c_instruments)
        m_multiplexer.Plug({.loop = each.loop,
                            .identity = {.maker = 0xDE, .type = each.type, .id = {0x10, 0x27, each.loop}},
                            .tag = each.tag});
}

double Plant::Seconds() const { return std::chrono::duration<double>(Clock::Ticks() - m_start).count(); }

void Plant::Move()
{
    for (const Measured& each : c_instruments) {
        const double share = 0.5 + 0.3 * std::sin(Seconds() / (8 + each.loop) + each.loop); // Of the range.
        m_multiplexer.Measure(each.loop, {.current = static_cast<float>(4 + 16 * share),
                                          .unit = each.unit,
                                          .value = static_cast<float>(each.low + (each.high - each.low) * share)});
    }
}

std::optional<Multiplexer::Reply> Plant::Exchange(const Multiplexer::Address& address, std::uint8_t command,
                                                  std::span<const std::uint8_t> data)
{
    Move();
    m_multiplexer.TakeExchanges(); // Nobody else does, and they would pile up.
    const bool isCut = address.isLong && address.bytes[4] == c_badContact && std::fmod(Seconds(), 40) > 35;
    if (isCut && command == 3) return std::nullopt;
    return m_multiplexer.Exchange(address, command, data);
}
