// An event that threads can wait for. It needs no file descriptor, so a program can create any number of them.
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

    // Returns false after a timeout. Does not handle COM calls or messages during the wait.
    bool Wait(std::optional<std::chrono::milliseconds> timeout = std::nullopt);

private:
    friend class EventWait;
    class State;
    // Set() copies this pointer first, because a waiting thread may destroy the event while Set() is still running.
    const std::shared_ptr<State> m_state;
};

// Waits until at least one event is signalled, and returns the index of the first one in the list. The other events
// stay signalled. Returns nullopt after a timeout.
std::optional<std::size_t> WaitForAny(std::span<Event* const> events,
                                      std::optional<std::chrono::milliseconds> timeout = std::nullopt);

// Like WaitForAny, but keeps handling the COM calls and messages of the thread's apartment, if it has one. Keyboard and
// mouse input is dropped, so that the user cannot start anything else during the wait.
std::optional<std::size_t>
WaitForObjectsPumpingMessages(std::span<Event* const> events,
                              std::optional<std::chrono::milliseconds> timeout = std::nullopt);
bool WaitForObjectPumpingMessages(Event& event, std::optional<std::chrono::milliseconds> timeout = std::nullopt);

// Handles queued calls and messages without waiting for more. Discards keyboard and mouse input, so that the user
// cannot start anything while the program is busy.
void PumpMessagesExceptInput();
