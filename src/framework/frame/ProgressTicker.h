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

    // The reporting thread calls `onTimeElapsed` when the expected duration of an operation has elapsed.
    virtual bool Initialize(IDTMNotification& notification, std::function<void()> onTimeElapsed, bool showProgress) = 0;

    // Ends the reporting thread. Handles incoming COM calls while waiting for it.
    virtual void Terminate() = 0;

    // Starts reporting progress for an operation of unknown length. After 100%, the percentage restarts from 0. Returns
    // false if another operation is running.
    virtual bool RunProgress(std::chrono::milliseconds reportInterval, std::int16_t percentStep,
                             std::u16string_view title) = 0;

    // Starts reporting progress for an operation of known length. If an operation is already running, only updates its
    // title and timing, and returns false.
    virtual bool RunProgress(std::chrono::milliseconds reportInterval, std::chrono::milliseconds expectedDuration,
                             std::u16string_view title) = 0;

    // Stops reporting, and waits until the reporting thread is idle. If you call Stop() on the thread of the frame
    // application or the DTM, set `pumpMessages` to true, so that COM calls are handled while waiting.
    virtual State Stop(bool pumpMessages, std::optional<std::chrono::milliseconds> timeout = std::nullopt) = 0;
    virtual State GetState() const = 0;
};

std::unique_ptr<CProgressTicker> CreateProgressTicker();
