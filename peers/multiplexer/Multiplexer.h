// Simulates a HART multiplexer and the instruments on its loops. Executes commands immediately, without encoding them
// as HART frames. Thread-safe.
#pragma once

#include "peers/multiplexer/HartInstrument.h"

#include <functional>
#include <limits>
#include <list>
#include <mutex>

class Multiplexer
{
public:
    Multiplexer(); // Creates a KX20 with the polling address 0 and no instruments.

    struct Address // As in a HART frame, but without the master bit and the burst bit.
    {
        bool isLong;
        std::array<std::uint8_t, 5> bytes; // A short address uses only the first byte.
        bool operator==(const Address&) const = default;
    };
    struct Response
    {
        std::uint8_t status; // The response code, or a communication error if bit 7 is set.
        std::uint8_t deviceStatus;
        Bytes data;
    };

    // Executes a command. Returns nullopt if no device responds.
    std::optional<Response> Exchange(const Address& address, std::uint8_t command, std::span<const std::uint8_t> data);

    // The target of a command is a loop number or one of these constants.
    static constexpr int c_self = -1;
    static constexpr int c_noDevice = -2;

    struct ExchangeRecord
    {
        int target;
        std::uint8_t command;
        Bytes request;
        std::optional<Response> response; // Empty if no device responded.
    };
    std::vector<ExchangeRecord> TakeExchanges(); // Returns the exchanges since the last call.

    // Calls `callback` for each exchange, before Exchange() returns. `callback` may call any function of this class.
    void SetExchangeListener(std::function<void(const ExchangeRecord&)> callback);

    // Special arguments for SetResponse(). To simulate a dead instrument on loop 4, call
    // SetResponse(4, c_anyCommand, c_silence).
    static constexpr std::nullopt_t c_anyCommand = std::nullopt;
    static constexpr std::nullopt_t c_silence = std::nullopt;
    static constexpr int c_always = std::numeric_limits<int>::max();

    // Makes `target` return `response` instead of executing `command`. `times` limits how often this happens. If
    // several SetResponse() calls match a command, the earliest call applies.
    void SetResponse(int target, std::optional<std::uint8_t> command, std::optional<Response> response,
                     int times = c_always);
    void ClearResponses(); // Undoes all calls to SetResponse().

    void AddInstrument(HartInstrument instrument); // A loop can have several instruments.
    void RemoveInstrument(std::uint8_t loop);
    void SetMeasurement(std::uint8_t loop, const HartMeasurement& measurement);

    enum class Model
    {
        KX20,
        KX10,
        RV90,
        KX21_22,
        KX24
    };
    void SetModel(Model model); // Replaces the identity.
    void SetIdentity(const HartIdentity& identity);
    void SetPollingAddress(std::uint8_t address);

    // Sets which modules a KX21/22 contains. Bit 0 is the first module.
    void SetInstalledModules(std::uint16_t moduleBits);

    // Sets how long a task runs, counted in status polls (command 48). `startCommand` is 42 (reset), 41 (self-test) or
    // 154 (loop rebuild).
    void SetTaskDuration(std::uint8_t startCommand, int durationInPolls);
    void SetSelfTestResult(std::uint8_t bits);

    struct Event
    {
        std::uint8_t number; // Must not be 0, which means "no event".
        std::uint32_t time;  // In units of 1/32 ms.
        std::uint16_t loop;
        std::string text;
    };
    void AddEvent(Event event); // Discards the oldest event if the log is full.
    void SetLoopAlarm(std::uint8_t loop, bool isOn);

private:
    using ByteSpan = std::span<const std::uint8_t>;

    struct PresetResponse
    {
        int target;
        std::optional<std::uint8_t> command;
        std::optional<Response> response;
        int remainingUses;
    };
    struct Setting // A value that one command reads and another command writes.
    {
        std::uint8_t readCommand;
        std::uint8_t writeCommand;
        Bytes value;
    };
    struct LongRunningTask // A command that keeps the multiplexer busy for a while, such as a self-test.
    {
        std::uint8_t command;
        std::uint8_t statusBit; // Set in the response to command 48 while the task is running.
        int durationInPolls = 0;
        int remainingPolls = 0;
    };
    struct FrameCounts
    {
        std::uint32_t requests = 0;
        std::uint32_t responses = 0;
    };

    bool IsOwnAddress(const Address& address) const;
    const HartInstrument* FindInstrument(ByteSpan longAddress) const;
    const Bytes& GetSetting(std::uint8_t readCommand) const;

    bool TryUsePresetResponse(ExchangeRecord& record);
    std::optional<Response> ExecuteOwnCommand(std::uint8_t command, ByteSpan data);
    Bytes ReadStatus();
    Bytes ReadConfiguration() const;
    Bytes ReadFrameCounts() const;
    Bytes ListInstrumentAddresses(ByteSpan data) const;
    Response ReadStaticData(ByteSpan data) const;
    Bytes AcknowledgeAndReadEvent(std::uint8_t acknowledgedNumber);

    std::mutex m_mutex; // Guards the members below.
    std::vector<ExchangeRecord> m_exchanges;
    std::function<void(const ExchangeRecord&)> m_exchangeListener;
    std::list<PresetResponse> m_presetResponses;

    Model m_model = Model::KX20;
    HartIdentity m_identity;
    std::uint8_t m_pollingAddress = 0;
    std::uint16_t m_installedModules = 0xFFFF;
    std::uint8_t m_selfTestResult = 0;
    std::vector<Setting> m_settings;
    std::array<LongRunningTask, 3> m_longRunningTasks = {{{42, 0x80}, {41, 0x08}, {154, 0x40}}};
    std::uint32_t m_loopAlarms = 0; // One bit per loop, with loop 0 in the highest bit.
    std::list<Event> m_events;
    FrameCounts m_ownFrameCounts;
    FrameCounts m_otherFrameCounts; // Frames for instruments and for unknown addresses.
    std::vector<HartInstrument> m_instruments;
};
