// A signal from one thread to others. It costs no descriptor.
#pragma once

#include <chrono>
#include <cstddef>
#include <memory>
#include <optional>
#include <span>

class Event
{
public:
    enum class Reset
    {
        Manual,   // Stays signalled until Clear.
        Automatic // The first wait that sees the signal uses it up.
    };

    explicit Event(Reset reset);
    Event(const Event&) = delete;
    Event& operator=(const Event&) = delete;
    ~Event();

    void Set();
    void Clear();

    // Waits without serving calls or messages. False if the time ran out; 0 is a mere look.
    bool Wait(std::optional<std::chrono::milliseconds> longest = std::nullopt);

private:
    friend class EventWait;
    class State;
    const std::shared_ptr<State> m_state; // Shared, so that a waiter may destroy the event while Set is still at work.
};

// The index of the signalled event, the lowest if there are several; only that one is used up. Nothing if the time ran
// out. The waiting thread serves nothing meanwhile.
std::optional<std::size_t> WaitForAny(std::span<Event* const> events,
                                      std::optional<std::chrono::milliseconds> longest = std::nullopt);

// The same, but calls and messages of the thread are served meanwhile; keys and clicks are lost. The time counts in
// total, however many messages come.
std::optional<std::size_t>
WaitForObjectsPumpingMessages(std::span<Event* const> events,
                              std::optional<std::chrono::milliseconds> longest = std::nullopt);
bool WaitForObjectPumpingMessages(Event& event, std::optional<std::chrono::milliseconds> longest = std::nullopt);

// Serves the calls and messages that wait for this thread now; keys and clicks are lost.
void PumpMessagesExceptInput();
