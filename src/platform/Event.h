// A signal that threads can wait for. It does not use a file descriptor.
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
        Automatic // The first wait that sees the signal resets the event.
    };

    explicit Event(Reset reset);
    Event(const Event&) = delete;
    Event& operator=(const Event&) = delete;
    ~Event();

    void Set();
    void Clear();

    // Blocks the thread without serving calls or messages. Returns false after a timeout. A timeout of 0 only checks
    // whether the event is signalled.
    bool Wait(std::optional<std::chrono::milliseconds> timeout = std::nullopt);

private:
    friend class EventWait;
    class State;
    // Shared with Set, because a waiting thread may destroy the event while Set is still running.
    const std::shared_ptr<State> m_state;
};

// Waits until one of the events is signalled, and returns its index. If several events are signalled, returns the
// lowest index and leaves the others signalled. Returns nullopt after a timeout. The thread serves no calls or messages
// while it waits.
std::optional<std::size_t> WaitForAny(std::span<Event* const> events,
                                      std::optional<std::chrono::milliseconds> timeout = std::nullopt);

// Like WaitForAny, but the thread serves calls and messages while it waits. Keyboard and mouse input that arrives
// during the wait is discarded. `timeout` limits the total time, no matter how many messages arrive. On a thread
// without an apartment, this function is the same as WaitForAny.
std::optional<std::size_t>
WaitForObjectsPumpingMessages(std::span<Event* const> events,
                              std::optional<std::chrono::milliseconds> timeout = std::nullopt);
bool WaitForObjectPumpingMessages(Event& event, std::optional<std::chrono::milliseconds> timeout = std::nullopt);

// Serves all calls and messages that are queued for the calling thread, without waiting for more. Keyboard and mouse
// input that is queued is discarded.
void PumpMessagesExceptInput();
