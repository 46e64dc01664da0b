// Reports progress to the frame at regular intervals while the DTM performs a long operation. A separate thread sends
// the reports.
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

    // Starts the thread that reports progress, or returns false if that fails. That thread calls `onTimeElapsed`, if
    // set, when the operation has taken as long as expected.
    virtual bool Initialize(IDTMNotification& notification, std::function<void()> onTimeElapsed, bool showProgress) = 0;

    // Stops reporting and waits for the reporting thread to end. Handles incoming COM calls while it waits.
    virtual void Terminate() = 0;

    // For operations of unknown length: progress grows by `percentStep` and starts again after 100%. Returns false if
    // another operation is running, and throws CBaseException if `percentStep` is above 100.
    virtual bool RunProgress(std::chrono::milliseconds reportInterval, std::int16_t percentStep,
                             std::u16string_view title) = 0;

    // Starts reporting progress to the frame, estimated from the elapsed time. If an operation is already running, only
    // changes its title and timing and returns false.
    virtual bool RunProgress(std::chrono::milliseconds reportInterval, std::chrono::milliseconds expectedDuration,
                             std::u16string_view title) = 0;

    // Stops reporting and waits until the last report has been sent. On the frame's or the DTM's thread, set
    // `pumpMessages` to keep handling messages while waiting.
    virtual State Stop(bool pumpMessages, std::optional<std::chrono::milliseconds> timeout = std::nullopt) = 0;
    virtual State GetState() const = 0;
};

std::unique_ptr<CProgressTicker> CreateProgressTicker();
