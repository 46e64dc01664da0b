// An event that threads can wait for. It does not use a file descriptor, so the limit on open files does not apply.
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

    // Blocks the thread, which handles no COM calls or messages in the meantime. Returns false after a timeout.
    bool Wait(std::optional<std::chrono::milliseconds> timeout = std::nullopt);

private:
    friend class EventWait;
    class State;
    // Set() works on its own copy of this pointer, because a thread that stops waiting may destroy the event while
    // Set() is still running.
    const std::shared_ptr<State> m_state;
};

// Waits until at least one event is signalled, and returns the lowest index of a signalled event. Returns nullopt after
// a timeout. Automatic events are cleared only if their index is returned.
std::optional<std::size_t> WaitForAny(std::span<Event* const> events,
                                      std::optional<std::chrono::milliseconds> timeout = std::nullopt);

// Like WaitForAny, but keeps handling COM calls and messages for this thread while it waits. Discards keyboard and
// mouse input, so that the user cannot start anything else in the meantime.
std::optional<std::size_t>
WaitForObjectsPumpingMessages(std::span<Event* const> events,
                              std::optional<std::chrono::milliseconds> timeout = std::nullopt);
bool WaitForObjectPumpingMessages(Event& event, std::optional<std::chrono::milliseconds> timeout = std::nullopt);

// Handles the calls and messages that are already queued, but discards keyboard and mouse input, so that the user
// cannot start anything else.
void PumpMessagesExceptInput();
