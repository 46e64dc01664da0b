/*
 * Routes each command to the multiplexer itself, to one instrument or to nobody, and records the
 * outcome. Exchange() picks the target and tries the preset responses first; otherwise
 * ExecuteOwnCommand() or the instrument answers. The setters prepare the state that these answers
 * report, and some commands change it as well. The public functions lock m_mutex, which is not
 * recursive, so the private functions rely on their caller's lock and must not call a public one.
 */
#include "peers/multiplexer/Multiplexer.h"

#include <algorithm>
#include <utility>

namespace {

// Response codes.
constexpr std::uint8_t c_tooLittleData = 5;
constexpr std::uint8_t c_unknownCommand = 64;

// The command that reads the multiplexer mode. In mode 1, the multiplexer forwards commands to its instruments.
constexpr std::uint8_t c_readMode = 246;

// The commands that the multiplexer accepts, in addition to the commands in m_settings.
constexpr struct
{
    // A request shorter than `requestSize` is refused, which lets the handlers index their data
    // without checking. `responseSize` matters only for commands that are answered with zeros.
    std::uint8_t command;
    std::uint8_t requestSize;
    std::uint8_t responseSize;
} c_commands[] = {
    {0, 0, 12},      {11, 6, 12},    {38, 0, 0},      {41, 0, 0},      {42, 0, 0},      {48, 0, 18},
    {106, 0, 0},     {128, 0, 18},   {129, 1, 11},    {130, 2, 2},     {131, 6, 7},     {132, 220, 242},
    {133, 192, 224}, {134, 2, 247},  {135, 42, 197},  {136, 186, 248}, {137, 217, 248}, {138, 162, 243},
    {139, 192, 224}, {140, 96, 240}, {141, 192, 224}, {142, 0, 24},    {143, 0, 0},     {154, 2, 96},
    {155, 250, 248}, {242, 1, 3},    {243, 1, 2},     {245, 0, 3},
};

// The HART device types, in the order of Multiplexer::Model.
constexpr std::uint8_t c_types[] = {239, 238, 237, 236, 235};

// A new model also needs an entry in c_types, or this reads past its end. KX21_22 has the value 3,
// so its type is 236.
HartIdentity SampleIdentity(Multiplexer::Model model)
{
    return {.manufacturer = 64, .type = c_types[static_cast<std::size_t>(model)], .id = {5, 6, 7}};
}

void Append(Bytes& bytes, std::span<const std::uint8_t> more) { bytes.insert(bytes.end(), more.begin(), more.end()); }

} // namespace

// The initial values also fix the length of each setting, because a write replaces exactly that
// many bytes. For example, the message has 32 characters and so takes 24 bytes.
Multiplexer::Multiplexer()
    : m_identity(SampleIdentity(Model::KX20)),
      m_settings{
          // Read command, write command, initial value.
          {12, 17, EncodePackedAscii("", 32)}, // Message.
          {13, 18, PackTagDescriptorDate("MUX")},
          {20, 22, Bytes(32, ' ')}, // Long tag.
          {59, 59, {5}},            // Preambles.
          {144, 145, {0, 0}},       // Retry counts for busy instruments and for communication errors.
          {146, 147, {1}},          // Scan command.
          {148, 149, {0}},          // Scan mode.
          {150, 151, {0}},          // Gender.
          {152, 153, {0}},          // Search algorithm.
          {c_readMode, 247, {0}},
      }
{
}

// Requests that nobody answers are recorded too, with an empty response. Instruments are reachable
// only by long address and in mode 1, and the multiplexer's own address takes precedence over
// theirs.
std::optional<Multiplexer::Response> Multiplexer::Exchange(const Address& address, std::uint8_t command, ByteSpan data)
{
    ExchangeRecord record = {c_noDevice, command, Bytes(data.begin(), data.end()), {}};
    std::function<void(const ExchangeRecord&)> callback;
    {
        // The lock covers the choice of the target and the execution, so `instrument` stays valid
        // and exchanges from several threads do not mix.
        const std::scoped_lock lock(m_mutex);
        const bool reachesInstruments = address.isLong && GetSetting(c_readMode).front() == 1;
        const bool isMine = IsOwnAddress(address);
        FrameCounts& frames = isMine ? m_ownFrameCounts : m_otherFrameCounts;
        ++frames.requests;
        if (isMine) {
            // The target must be set before TryUsePresetResponse(), which compares it with the
            // rules.
            record.target = c_self;
            if (!TryUsePresetResponse(record)) record.response = ExecuteOwnCommand(command, data);
        } else if (const HartInstrument* instrument = reachesInstruments ? FindInstrument(address.bytes) : nullptr) {
            record.target = instrument->loop;
            if (!TryUsePresetResponse(record)) {
                std::optional<Bytes> response = instrument->ExecuteCommand(command);
                record.response = response ? Response{0, 0, std::move(*response)} : Response{c_unknownCommand};
            }
        }
        if (record.response) ++frames.responses;
        m_exchanges.push_back(record);
        // Copy the listener and call it after unlocking: it may call functions of this class,
        // which would deadlock on the held mutex. As a result, listeners can run concurrently if
        // several threads exchange commands.
        callback = m_exchangeListener;
    }
    if (callback) callback(record);
    return record.response;
}

bool Multiplexer::IsOwnAddress(const Address& address) const
{
    return address.isLong ? m_identity.HasAddress(address.bytes) : address.bytes[0] == m_pollingAddress;
}

// If several instruments match, the one added first wins. The pointer is valid only until
// m_instruments changes, so use it under the lock.
const HartInstrument* Multiplexer::FindInstrument(ByteSpan longAddress) const
{
    for (const HartInstrument& instrument : m_instruments) {
        if (instrument.identity.HasAddress(longAddress)) return &instrument;
    }
    return nullptr;
}

// `readCommand` must be the read command of an entry in m_settings, because the search result is
// not checked.
const Bytes& Multiplexer::GetSetting(std::uint8_t readCommand) const
{
    return std::ranges::find(m_settings, readCommand, &Setting::readCommand)->value;
}

// Returns true if a rule applied, even if its response is empty, which means silence. A rule with
// 2 remaining uses answers twice and is then erased, so the third exchange falls to the next
// matching rule or to normal execution.
bool Multiplexer::TryUsePresetResponse(ExchangeRecord& record)
{
    const auto rule = std::ranges::find_if(m_presetResponses, [&](const PresetResponse& candidate) {
        // A rule without a command is compared with the record's own command, so it matches every
        // command.
        return candidate.target == record.target && candidate.command.value_or(record.command) == record.command;
    });
    if (rule == m_presetResponses.end()) return false;
    record.response = rule->response;
    if (rule->remainingUses != c_always && --rule->remainingUses == 0) m_presetResponses.erase(rule);
    return true;
}

// Looks for the command in m_settings first, then in c_commands. An empty result means that the
// multiplexer stays silent.
std::optional<Multiplexer::Response> Multiplexer::ExecuteOwnCommand(std::uint8_t command, ByteSpan data)
{
    for (Setting& setting : m_settings) {
        if (command != setting.readCommand && command != setting.writeCommand) continue;
        // Command 59 both reads and writes, so it counts as a write and needs data. Surplus bytes
        // are ignored, and a write answers with the stored value.
        if (command == setting.writeCommand) {
            if (data.size() < setting.value.size()) return Response{c_tooLittleData};
            std::ranges::copy(data.first(setting.value.size()), setting.value.begin());
        }
        return Response{0, 0, setting.value};
    }

    const auto known = std::ranges::find(c_commands, command, [](const auto& entry) { return entry.command; });
    if (known == std::end(c_commands)) return Response{c_unknownCommand};
    if (data.size() < known->requestSize) return Response{c_tooLittleData};
    // Starting a task again restarts its countdown. This comes after the size check, so a request
    // that is too short starts nothing.
    for (LongRunningTask& task : m_longRunningTasks) {
        if (task.command == command) task.remainingPolls = task.durationInPolls;
    }

    switch (command) {
    case 0:
        return Response{0, 0, m_identity.GetCommand0Response()};
    case 11:
        // Only the multiplexer with the requested tag may answer. The first 6 bytes of setting 13
        // are the tag: 8 characters of 6 bits.
        if (!std::ranges::equal(data.first(6), ByteSpan(GetSetting(13)).first(6))) return {};
        return Response{0, 0, m_identity.GetCommand0Response()};
    // The other settings keep their values. Instruments cannot be reached again until command 247
    // writes mode 1.
    case 42: // A reset sets the multiplexer mode to 0.
        std::ranges::find(m_settings, c_readMode, &Setting::readCommand)->value = {0};
        return Response{};
    case 48:
        return Response{0, 0, ReadStatus()};
    case 128:
        return Response{0, 0, ReadConfiguration()};
    case 130:
        return Response{0, 0, ListInstrumentAddresses(data)};
    case 131:
        return ReadStaticData(data);
    case 142:
        return Response{0, 0, ReadFrameCounts()};
    case 143:
        // Exchange() counts the response to this command after the reset. The next command 142
        // therefore reports 1 request and 1 response if no other frame comes between them.
        m_ownFrameCounts = m_otherFrameCounts = {};
        return Response{0, 0, {}};
    case 242:
        // The module bits go out with the low byte first, unlike the numbers from
        // AppendBigEndian(): 0x0102 is sent as 2, 1.
        if (m_model != Model::KX21_22) return Response{c_unknownCommand};
        return Response{
            0,
            0,
            {7, static_cast<std::uint8_t>(m_installedModules), static_cast<std::uint8_t>(m_installedModules >> 8)}};
    case 243:
        return Response{0, 0, AcknowledgeAndReadEvent(data[0])};
    case 245:
        return Response{0, 0, {1, 0x03, 0x40}}; // Hardware type and firmware build.
    default:
        // The command is not simulated, so respond with zeros.
        return Response{0, 0, Bytes(known->responseSize)};
    }
}

// Each poll reports the running tasks and also advances them. A duration of 2 sets the status bit
// in two responses and clears it in the third. A preset response to command 48 bypasses this
// function, so it does not count as a poll.
Bytes Multiplexer::ReadStatus()
{
    // These 14 bytes and the 4 bytes of loop alarms make up the 18 bytes of the response.
    Bytes response(14);
    for (LongRunningTask& task : m_longRunningTasks) {
        if (task.remainingPolls == 0) continue;
        --task.remainingPolls;
        response[0] |= task.statusBit;
    }
    response[1] = m_selfTestResult;
    AppendBigEndian(response, m_loopAlarms, 4);
    return response;
}

// The current request is already counted, but its response is not: a new multiplexer reports 1
// request and 0 responses for itself.
Bytes Multiplexer::ReadFrameCounts() const
{
    Bytes response;
    for (const FrameCounts& frames : {m_ownFrameCounts, m_otherFrameCounts}) {
        AppendBigEndian(response, frames.requests, 4);
        AppendBigEndian(response, frames.responses, 4);
        AppendBigEndian(response, 0, 4); // The number of burst frames, which are not simulated.
    }
    return response;
}

Bytes Multiplexer::ReadConfiguration() const
{
    Bytes response = {2, 2, // The maximum number of delayed responses for the primary and the secondary host.
                      0, 0, // The current number of delayed responses for each host.
                      0,    // The physical signaling of the loops.
                      15};  // The maximum number of instruments on a loop.
    AppendBigEndian(response, 256, 2); // The maximum number of instruments in the data store.
    AppendBigEndian(response, static_cast<std::uint32_t>(m_instruments.size()), 2);
    AppendBigEndian(response, 0, 2); // The number of instruments on the scan list.
    // This is the order of the fields in the response, not of the commands. Setting 144 has two
    // bytes and the others one, which brings the total to 18.
    for (const std::uint8_t readCommand : std::array<std::uint8_t, 5>{150, 152, 146, 148, 144})
        Append(response, GetSetting(readCommand));
    return response;
}

// The request holds the index of the first instrument, which the response repeats. With 60
// instruments, the request 0, 49 returns the last 11. An index past the end returns only the two
// index bytes.
Bytes Multiplexer::ListInstrumentAddresses(ByteSpan data) const
{
    // 49 addresses of 5 bytes and the index take 247 bytes.
    constexpr std::size_t c_maxInstruments = 49;
    const std::size_t first = static_cast<std::size_t>(data[0] << 8 | data[1]);
    Bytes response(data.begin(), data.begin() + 2);
    for (std::size_t i = first; i < std::min(m_instruments.size(), first + c_maxInstruments); ++i)
        Append(response, m_instruments[i].identity.LongAddress());
    return response;
}

Multiplexer::Response Multiplexer::ReadStaticData(ByteSpan data) const
{
    // For each instrument, the request contains the address (5 bytes) and the number of bytes that follow (1 byte).
    constexpr std::size_t c_groupSize = 6;
    Bytes response;
    do {
        // Check for a whole group first; otherwise data[5] could be out of range and the
        // subtraction could wrap around. An error discards the groups that were already answered.
        if (data.size() < c_groupSize || data.size() - c_groupSize < data[5]) return {c_tooLittleData};
        const ByteSpan address = data.first(5);
        // Continue with the bytes that the count announces. In a request for two instruments, the
        // first count is 6 and the second is 0, which ends the loop.
        data = data.subspan(c_groupSize, data[5]);

        Append(response, address);
        if (const HartInstrument* instrument = FindInstrument(address))
            response.insert(response.end(),
                            {5, 0, instrument->loop, instrument->pollingAddress, 0, instrument->identity.preambles});
        else
            response.insert(response.end(), {1, 0});
    } while (!data.empty());
    return {0, 0, std::move(response)};
}

// An event stays in the log until its number is acknowledged, so polling with 0 returns the same
// event again. With the events 5 and 6, acknowledging 0 returns event 5 and the count 2;
// acknowledging 5 returns event 6 and the count 1.
Bytes Multiplexer::AcknowledgeAndReadEvent(std::uint8_t acknowledgedNumber)
{
    m_events.remove_if([&](const Event& event) { return event.number == acknowledgedNumber; });
    const auto count = static_cast<std::uint8_t>(m_events.size());
    if (m_events.empty()) return {0, count};

    const Event& event = m_events.front();
    const bool hasLongLoop = m_model == Model::KX21_22 || m_model == Model::KX24;
    Bytes response = {event.number, count};
    AppendBigEndian(response, event.time, 4);
    // The width depends on the model: loop 300 (0x012C) is sent as 01 2C, or as 2C alone in the
    // short form.
    AppendBigEndian(response, event.loop, hasLongLoop ? 2 : 1);
    response.insert(response.end(), event.text.begin(), event.text.end());
    return response;
}

std::vector<Multiplexer::ExchangeRecord> Multiplexer::TakeExchanges()
{
    const std::scoped_lock lock(m_mutex);
    // Reading and emptying the list under one lock ensures that no record is lost or returned
    // twice.
    return std::exchange(m_exchanges, {});
}

// An exchange that has already copied the previous listener can still call it after this function
// returns, so keep the objects it uses alive until then.
void Multiplexer::SetExchangeListener(std::function<void(const ExchangeRecord&)> callback)
{
    const std::scoped_lock lock(m_mutex);
    m_exchangeListener = std::move(callback);
}

void Multiplexer::SetResponse(int target, std::optional<std::uint8_t> command, std::optional<Response> response,
                              int times)
{
    const std::scoped_lock lock(m_mutex);
    // Appending keeps the rules in call order, which TryUsePresetResponse() relies on to prefer
    // the earliest.
    m_presetResponses.push_back({target, command, std::move(response), times});
}

void Multiplexer::ClearResponses()
{
    const std::scoped_lock lock(m_mutex);
    m_presetResponses.clear();
}

void Multiplexer::AddInstrument(HartInstrument instrument)
{
    const std::scoped_lock lock(m_mutex);
    // The position in m_instruments is the index that command 130 uses, so removing an instrument
    // moves up those behind it.
    m_instruments.push_back(std::move(instrument));
}

void Multiplexer::RemoveInstrument(std::uint8_t loop)
{
    const std::scoped_lock lock(m_mutex);
    std::erase_if(m_instruments, [&](const HartInstrument& instrument) { return instrument.loop == loop; });
}

void Multiplexer::SetMeasurement(std::uint8_t loop, const HartMeasurement& measurement)
{
    const std::scoped_lock lock(m_mutex);
    for (HartInstrument& instrument : m_instruments) {
        if (instrument.loop == loop) instrument.measurement = measurement;
    }
}

// Call SetIdentity() after this function, not before, or its identity is overwritten.
void Multiplexer::SetModel(Model model)
{
    const std::scoped_lock lock(m_mutex);
    m_model = model;
    m_identity = SampleIdentity(model);
}

void Multiplexer::SetIdentity(const HartIdentity& identity)
{
    const std::scoped_lock lock(m_mutex);
    m_identity = identity;
}

void Multiplexer::SetPollingAddress(std::uint8_t address)
{
    const std::scoped_lock lock(m_mutex);
    m_pollingAddress = address;
}

void Multiplexer::SetInstalledModules(std::uint16_t moduleBits)
{
    const std::scoped_lock lock(m_mutex);
    m_installedModules = moduleBits;
}

// Applies from the next start; a task that is already running keeps its remaining polls.
// `startCommand` must belong to a task, because the search result is not checked.
void Multiplexer::SetTaskDuration(std::uint8_t startCommand, int durationInPolls)
{
    const std::scoped_lock lock(m_mutex);
    std::ranges::find(m_longRunningTasks, startCommand, &LongRunningTask::command)->durationInPolls = durationInPolls;
}

// Command 48 reports these bits whether or not a self-test was started.
void Multiplexer::SetSelfTestResult(std::uint8_t bits)
{
    const std::scoped_lock lock(m_mutex);
    m_selfTestResult = bits;
}

void Multiplexer::AddEvent(Event event)
{
    constexpr std::size_t c_maxEvents = 16;
    const std::scoped_lock lock(m_mutex);
    // The oldest event goes even if nobody has acknowledged it.
    if (m_events.size() == c_maxEvents) m_events.pop_front();
    m_events.push_back(std::move(event));
}

void Multiplexer::SetLoopAlarm(std::uint8_t loop, bool isOn)
{
    // `loop` must be below 32. Loop 4 gives 0x08000000.
    const std::uint32_t alarm = 0x80000000U >> loop;
    const std::scoped_lock lock(m_mutex);
    m_loopAlarms = isOn ? m_loopAlarms | alarm : m_loopAlarms & ~alarm;
}
