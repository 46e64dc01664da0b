// An event that threads can wait for. Does not need a file descriptor.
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
        Manual,   // Stays signalled until Clear is called.
        Automatic // Cleared by the first wait that succeeds.
    };

    explicit Event(Reset reset);
    Event(const Event&) = delete;
    Event& operator=(const Event&) = delete;
    ~Event();

    void Set();
    void Clear();

    // Blocks the thread without handling COM calls or messages. Returns false after a timeout.
    bool Wait(std::optional<std::chrono::milliseconds> timeout = std::nullopt);

private:
    friend class EventWait;
    class State;

    const std::shared_ptr<State> m_state;
};

// Waits until one of the events is signalled, and returns its index, or nullopt after a timeout. If several events are
// signalled, returns the lowest index.
std::optional<std::size_t> WaitForAny(std::span<Event* const> events,
                                      std::optional<std::chrono::milliseconds> timeout = std::nullopt);

// While these functions run, the thread handles COM calls and messages. It discards keyboard and mouse input, so that
// the user cannot start another action.
std::optional<std::size_t>
WaitForObjectsPumpingMessages(std::span<Event* const> events,
                              std::optional<std::chrono::milliseconds> timeout = std::nullopt);
bool WaitForObjectPumpingMessages(Event& event, std::optional<std::chrono::milliseconds> timeout = std::nullopt);
void PumpMessagesExceptInput();
