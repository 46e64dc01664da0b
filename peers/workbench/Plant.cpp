/*
 * Simulates a multiplexer and its instruments behind a communication channel. The channel passes
 * each request to Exchange, which first brings the measurements and the bad contact up to date and
 * then lets the multiplexer answer. Both depend on the time since the plant was created, so
 * nothing needs to advance the simulation between requests. A timer decides when the channel hands
 * out its responses.
 */
#include "peers/workbench/Plant.h"

#include "common/HartProtocol.h"

#include <cmath>
#include <utility>

using namespace std::chrono_literals;

namespace {

struct PlantInstrument
{
    std::uint8_t loop;
    std::uint8_t type; // The HART device type.
    const char* tag;
    std::uint8_t unit;
    // The measuring range: 4 mA means `low`, 20 mA means `high`.
    float low;
    float high;
};

constexpr std::uint8_t c_pressure = 0x11, c_temperature = 0x12, c_level = 0x13, c_flow = 0x14;
constexpr std::uint8_t c_bar = 7, c_cubicMetersPerHour = 19, c_celsius = 32, c_meters = 45;
// The loop numbers must differ, because they select the measurement and are also the last byte of
// each instrument's device id.
constexpr PlantInstrument c_instruments[] = {
    {0, c_pressure, "PT-101", c_bar, 0, 10},
    {1, c_pressure, "PT-102", c_bar, 0, 10},
    {2, c_temperature, "TT-103", c_celsius, -20, 120},
    {4, c_temperature, "TT-104", c_celsius, -20, 120},
    {5, c_level, "LT-105", c_meters, 0, 12},
    {7, c_flow, "FT-106", c_cubicMetersPerHour, 0, 80},
    {10, c_flow, "FT-107", c_cubicMetersPerHour, 0, 80},
    {12, c_pressure, "PT-108", c_bar, 0, 25},
    {16, c_level, "LT-109", c_meters, 0, 12},
    {21, c_temperature, "TT-110", c_celsius, -20, 120},
    {25, c_pressure, "PT-111", c_bar, 0, 25},
    {31, c_flow, "FT-112", c_cubicMetersPerHour, 0, 80},
};
// Must match the loop of LT-109 in the table above.
constexpr std::uint8_t c_badContact = 16; // The loop of LT-109, which loses its connection from time to time.

} // namespace

// m_responseTimer is the last member and so is destroyed first, while the receiver and the channel
// that its callback uses still exist.
Plant::Plant(std::shared_ptr<CallLog> log)
    : m_parent(
          MakeObject<ParentChannel>(std::move(log), [this](const auto&... request) { return Exchange(request...); })),
      m_responseTimer(50ms, [this] { m_messageReceiver.Post([this] { m_parent->RespondToOldestRequest(); }); })
{
    m_parent->SetResponseTiming(ParentChannel::ResponseTiming::OnDemand);
    SetUpMultiplexer();
    for (const PlantInstrument& each : c_instruments)
        m_multiplexer.AddInstrument(
            {.loop = each.loop,
             .identity = {.manufacturer = 0xDE, .type = each.type, .id = {0x10, 0x27, each.loop}},
             .tag = each.tag});
}

void Plant::SetUpMultiplexer()
{
    constexpr std::uint8_t c_rs485 = 2, c_hardwareRevision = 3 << 3, c_bridge = 4;
    // The hardware revision fills the upper five bits and the signaling code the lower three: 3 <<
    // 3 | 2 is 26.
    m_multiplexer.SetIdentity({.manufacturer = 64,
                               .type = 239,
                               .id = {0x01, 0x86, 0xA3},
                               .deviceRevision = 2,
                               .softwareRevision = 11,
                               .hardwareAndSignaling = c_hardwareRevision | c_rs485,
                               .flags = c_bridge});
    // Setup uses the multiplexer's own write commands with the short address 0, so it must run
    // before SetMultiplexerAddress can select another address.
    const auto write = [this](std::uint8_t command, Bytes data) {
        m_multiplexer.Exchange({.isLong = false, .bytes = {0}}, command, data);
    };
    const std::string longTag = "Tank farm north, cabinet 4      "; // Must have 32 characters.
    write(HartCommand::WriteTagDescriptorDate, PackTagDescriptorDate("MUX-1", "TANK FARM NORTH"));
    write(HartCommand::WriteLongTag, {longTag.begin(), longTag.end()});
    // Packed ASCII has no lower-case letters and needs six bits per character, so 32 characters
    // fill 24 bytes.
    write(HartCommand::WriteMessage, EncodePackedAscii("LT-109 HAS A BAD CONTACT", 32));
    write(HartCommand::WriteRetryCounts, {3, 2});
    AddEvent(0, "Power on");
}

double Plant::GetElapsedSeconds() const
{
    return std::chrono::duration<double>(Clock::GetMonotonicTime() - m_start).count();
}

void Plant::UpdateMeasurements()
{
    for (const PlantInstrument& each : c_instruments) {
        // 0 is the lower end of the measuring range, and 1 the upper end.
        const double position = 0.5 + 0.3 * std::sin(GetElapsedSeconds() / (8 + each.loop) + each.loop);
        // Current and value come from the same position and so agree with each other. The position
        // stays between 0.2 and 0.8, which keeps the current between 7.2 and 16.8 mA. PT-101
        // starts at 0.5, with 12 mA and 5 bar.
        m_multiplexer.SetMeasurement(each.loop,
                                     {.current = static_cast<float>(4 + 16 * position),
                                      .unit = each.unit,
                                      .value = static_cast<float>(each.low + (each.high - each.low) * position)});
    }
}

void Plant::SimulateBadContact()
{
    // The contact is broken in the last 5 of every 40 seconds. This is checked only when a request
    // arrives, so a break without a request in it leaves no event.
    const bool isCut = std::fmod(GetElapsedSeconds(), 40) > 35;
    // Go on only when the state changes. Otherwise each request would add another event.
    if (std::exchange(m_isContactBroken, isCut) == isCut) return;
    if (isCut) // Suppress the measurements, but let a search find the instrument.
        m_multiplexer.SetResponse(c_badContact, HartCommand::ReadMeasurements, Multiplexer::c_silence);
    else
        m_multiplexer.ClearResponses();
    m_multiplexer.SetLoopAlarm(c_badContact, isCut);
    AddEvent(c_badContact, isCut ? "LT-109 does not respond" : "LT-109 responds again");
}

void Plant::AddEvent(std::uint8_t loop, std::string text)
{
    constexpr double c_ticksInSecond = 32000;
    // The 8-bit number wraps after 255, so event 255 is followed by event 1.
    if (++m_lastEventNumber == 0) m_lastEventNumber = 1; // The number 0 means "no event".
    // The time counts 32000 ticks per second and wraps after about 37 hours. The cast to 64 bits
    // comes first, because converting a double that is too large for 32 bits is undefined.
    m_multiplexer.AddEvent(
        {.number = m_lastEventNumber,
         .time = static_cast<std::uint32_t>(static_cast<std::uint64_t>(GetElapsedSeconds() * c_ticksInSecond)),
         .loop = loop,
         .text = std::move(text)});
}

std::optional<Multiplexer::Response> Plant::Exchange(const Multiplexer::Address& address, std::uint8_t command,
                                                     std::span<const std::uint8_t> data)
{
    UpdateMeasurements();
    SimulateBadContact();
    m_multiplexer.TakeExchanges(); // Keeps the log from growing without limit.
    return m_multiplexer.Exchange(address, command, data);
}
