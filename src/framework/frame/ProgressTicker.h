// Reports the progress of a long operation to the frame application at regular intervals, on a separate thread.
#pragma once

#include "framework/frame/IDTMNotification.h"
#include "platform/Text.h"

#include <chrono>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>

class CProgressTicker
{
public:
    enum class State : std::int32_t
    {
        TimedRun,
        SteppedRun,
        NotInitialized, // RunProgress() throws CBaseException in this state.
        Idle
    };

    virtual ~CProgressTicker() = default;

    // Starts the thread that reports progress. When the expected duration of an operation has elapsed, this thread
    // calls `onTimeElapsed`. Returns false if the thread cannot be started.
    virtual bool Initialize(IDTMNotification& notification, std::function<void()> onTimeElapsed, bool showProgress) = 0;

    // Stops reporting and waits for the reporting thread to end. Handles incoming COM calls while it waits.
    virtual void Terminate() = 0;

    // For operations of unknown length: progress restarts after 100%. Returns false if another operation is running.
    // Throws CBaseException if `percentStep` is above 100.
    virtual bool RunProgress(std::chrono::milliseconds reportInterval, std::int16_t percentStep,
                             std::u16string_view title) = 0;

    // For operations of known length. If an operation is already running, only updates its title and timing, and
    // returns false.
    virtual bool RunProgress(std::chrono::milliseconds reportInterval, std::chrono::milliseconds expectedDuration,
                             std::u16string_view title) = 0;

    // Stops reporting and waits until the reporting thread is idle. If you call this function on the frame
    // application's or the DTM's thread, set `pumpMessages` to true, so that COM calls and messages are still handled
    // during the wait.
    virtual State Stop(bool pumpMessages, std::optional<std::chrono::milliseconds> timeout = std::nullopt) = 0;
    virtual State GetState() const = 0;
};

std::unique_ptr<CProgressTicker> CreateProgressTicker();
