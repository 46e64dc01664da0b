// A HART multiplexer with instruments on its loops. It works on commands and answers; lines, frames and time are its
// caller's business. Any thread may call any function at any time, the callback included.
//
//     Multiplexer multiplexer;
//     multiplexer.Plug({.loop = 4, .identity = {.maker = 0xDE, .type = 0x11, .id = {1, 2, 3}}, .tag = "TEST1234"});
//     multiplexer.AnswerWith(Multiplexer::c_self, 128, Multiplexer::Reply{33}, 2);  // Twice "delayed".
//     multiplexer.AnswerWith(4, Multiplexer::c_anyCommand, Multiplexer::c_silence); // The line of loop 4 is cut.
#pragma once

#include "peers/multiplexer/HartInstrument.h"

#include <functional>
#include <limits>
#include <list>
#include <mutex>

class Multiplexer
{
public:
    Multiplexer(); // A KX20 at the polling address 0 with empty loops.

    struct Address // As in a frame, without the bits for master and burst mode.
    {
        bool isLong;
        std::array<std::uint8_t, 5> bytes; // A short address has one.
        bool operator==(const Address&) const = default;
    };
    struct Reply
    {
        std::uint8_t status; // The response code or, with bit 7 set, what went wrong on the line.
        std::uint8_t deviceStatus;
        Bytes data;
    };
    std::optional<Reply> Exchange(const Address& address, std::uint8_t command, std::span<const std::uint8_t> data);

    // Whom a command reaches: the instruments of a loop, or one of these.
    static constexpr int c_self = -1;
    static constexpr int c_nobody = -2;

    struct Exchanged
    {
        int target;
        std::uint8_t command;
        Bytes request;
        std::optional<Reply> reply; // Nothing: silence.
    };
    std::vector<Exchanged> TakeExchanges();                          // All since the last call.
    void OnExchange(std::function<void(const Exchanged&)> callback); // Comes before the answer leaves.

    // The target gives this answer instead of doing what it is told, so many times. Several of them for one command
    // take turns in their order.
    static constexpr std::nullopt_t c_anyCommand = std::nullopt;
    static constexpr std::nullopt_t c_silence = std::nullopt;
    static constexpr int c_always = std::numeric_limits<int>::max();
    void AnswerWith(int target, std::optional<std::uint8_t> command, std::optional<Reply> reply, int times = c_always);
    void AnswerAsUsual(); // Takes all of them back.

    void Plug(HartInstrument instrument); // Several may share a loop.
    void Unplug(std::uint8_t loop);
    void Measure(std::uint8_t loop, const HartMeasurement& measurement);

    enum class Model
    {
        KX20,
        KX10,
        RV90,
        KX21_22,
        KX24
    };
    void SetModel(Model model); // Changes the identity, too.
    void SetIdentity(const HartIdentity& identity);
    void SetPollingAddress(std::uint8_t address);
    void SetModules(std::uint16_t fitted); // Of a KX21/22; a bit for each, the first one lowest.

    // How many answers to command 48 it takes until a reset (command 42), a self test (41) or a rebuild (154) is over.
    void SetDuration(std::uint8_t command, int answers);
    void SetSelfTestResult(std::uint8_t bits);

    struct Event
    {
        std::uint8_t number; // Not 0.
        std::uint32_t time;  // In 1/32 ms.
        std::uint16_t loop;
        std::string text;
    };
    void AddEvent(Event event); // The oldest one goes if there are too many.
    void SetLoopAlarm(std::uint8_t loop, bool isOn);

private:
    using Data = std::span<const std::uint8_t>;

    struct Rule
    {
        int target;
        std::optional<std::uint8_t> command;
        std::optional<Reply> reply;
        int times;
    };
    struct Setting // What one command reads and another one writes.
    {
        std::uint8_t readCommand;
        std::uint8_t writeCommand;
        Bytes value;
    };
    struct Task
    {
        std::uint8_t command;
        std::uint8_t status; // Its bit in the answer to command 48.
        int duration = 0;
        int left = 0;
    };
    struct FrameCounts
    {
        std::uint32_t requests = 0;
        std::uint32_t answers = 0;
    };

    bool IsMine(const Address& address) const;
    const HartInstrument* FindInstrument(Data longAddress) const;
    const Bytes& ValueOf(std::uint8_t readCommand) const;

    bool AnswerByRule(Exchanged& exchanged);
    std::optional<Reply> AnswerMyself(std::uint8_t command, Data data);
    Bytes ReadStatus();
    Bytes ReadOverview() const;
    Bytes ReadFrameCounts() const;
    Bytes ListInstruments(Data data) const;
    Reply DescribeInstruments(Data data) const;
    Bytes ReadEvent(std::uint8_t acknowledged);

    std::mutex m_mutex; // Guards all below.
    std::vector<Exchanged> m_exchanges;
    std::function<void(const Exchanged&)> m_callback;
    std::list<Rule> m_rules;

    Model m_model = Model::KX20;
    HartIdentity m_identity;
    std::uint8_t m_pollingAddress = 0;
    std::uint16_t m_modules = 0xFFFF;
    std::uint8_t m_selfTestResult = 0;
    std::vector<Setting> m_settings;
    std::array<Task, 3> m_tasks = {{{42, 0x80}, {41, 0x08}, {154, 0x40}}};
    std::uint32_t m_loopAlarms = 0; // A bit for each loop, the first one highest.
    std::list<Event> m_events;
    FrameCounts m_ownFrames;
    FrameCounts m_otherFrames; // To and from the instruments, and to whoever is not here.
    std::vector<HartInstrument> m_instruments;
};
