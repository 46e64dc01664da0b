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

    // Set() copies this pointer, because another thread may destroy the event while Set() is running.
    const std::shared_ptr<State> m_state;
};

// Waits until an event is signalled and returns its index, or nullopt after a timeout. If several events are signalled,
// returns the lowest index and leaves the other events signalled.
std::optional<std::size_t> WaitForAny(std::span<Event* const> events,
                                      std::optional<std::chrono::milliseconds> timeout = std::nullopt);

// Like WaitForAny(), but handles COM calls and messages while waiting. Discards keyboard and mouse input.
std::optional<std::size_t>
WaitForObjectsPumpingMessages(std::span<Event* const> events,
                              std::optional<std::chrono::milliseconds> timeout = std::nullopt);
bool WaitForObjectPumpingMessages(Event& event, std::optional<std::chrono::milliseconds> timeout = std::nullopt);

// Handles the queued COM calls and messages. Discards user input, so that the user cannot start another action.
void PumpMessagesExceptInput();
