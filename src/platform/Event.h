// A signal that threads can wait for. Events use no file descriptors, so their number is not limited.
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

    // Returns false after a timeout. Does not handle calls or messages while waiting.
    bool Wait(std::optional<std::chrono::milliseconds> timeout = std::nullopt);

private:
    friend class EventWait;
    class State;
    // Set() copies this pointer, because a thread that waits for the event may destroy the event before Set() returns.
    const std::shared_ptr<State> m_state;
};

// Returns the lowest index of a signalled event, or nullopt after a timeout. Leaves other events signalled, and does
// not handle calls or messages.
std::optional<std::size_t> WaitForAny(std::span<Event* const> events,
                                      std::optional<std::chrono::milliseconds> timeout = std::nullopt);

// Like WaitForAny, but if the thread has an apartment, keeps handling its calls and messages, and discards keyboard and
// mouse input.
std::optional<std::size_t>
WaitForObjectsPumpingMessages(std::span<Event* const> events,
                              std::optional<std::chrono::milliseconds> timeout = std::nullopt);
bool WaitForObjectPumpingMessages(Event& event, std::optional<std::chrono::milliseconds> timeout = std::nullopt);

// Handles queued calls and messages without waiting for more. Discards keyboard and mouse input, so that the user
// cannot start anything while the program is busy.
void PumpMessagesExceptInput();
