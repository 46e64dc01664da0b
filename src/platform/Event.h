// A signal that threads can wait for. An event uses no file descriptor, so there can be any number of events.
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
        Automatic // Reset as soon as one wait has seen the signal.
    };

    explicit Event(Reset reset);
    Event(const Event&) = delete;
    Event& operator=(const Event&) = delete;
    ~Event();

    void Set();
    void Clear();

    // Waits until the event is signalled. Returns false after a timeout. A timeout of 0 only checks the event. The
    // thread serves no calls or messages while it waits.
    bool Wait(std::optional<std::chrono::milliseconds> timeout = std::nullopt);

private:
    friend class EventWait;
    class State;
    // Shared with Set(), because a waiting thread may destroy the event while Set() is still running.
    const std::shared_ptr<State> m_state;
};

// Waits until one of the events is signalled, and returns its index. If several events are signalled, returns the
// lowest index and leaves the others signalled. Returns nullopt after a timeout. The thread serves no calls or messages
// while it waits.
std::optional<std::size_t> WaitForAny(std::span<Event* const> events,
                                      std::optional<std::chrono::milliseconds> timeout = std::nullopt);

// Like WaitForAny, but the thread serves calls and messages while it waits, and discards keyboard and mouse input.
// `timeout` limits the total time, no matter how many messages arrive. On a thread without an apartment, this function
// is the same as WaitForAny.
std::optional<std::size_t>
WaitForObjectsPumpingMessages(std::span<Event* const> events,
                              std::optional<std::chrono::milliseconds> timeout = std::nullopt);
bool WaitForObjectPumpingMessages(Event& event, std::optional<std::chrono::milliseconds> timeout = std::nullopt);

// Serves all calls and messages that are queued for the current thread, without waiting for more. Discards queued
// keyboard and mouse input.
void PumpMessagesExceptInput();
