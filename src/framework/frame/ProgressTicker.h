// Reports progress to the frame at regular intervals during a long operation of the DTM.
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
        NotInitialized,
        Idle
    };

    virtual ~CProgressTicker() = default;

    // Must be called before a run is started. `completed` is called when a timed run reaches the end of its time, and
    // may be empty. `show` is passed to the frame with each report, except for the last report of a run, which always
    // passes false. Returns false if no thread can be created.
    virtual bool Initialize(IDTMNotification& notification, std::function<void()> completed, bool show) = 0;

    // Stops the current run and ends the ticker's thread. Serves calls and messages while it waits.
    virtual void Terminate() = 0;

    // Starts a run that adds `percentStep` to the progress at each interval. After 100 %, the progress starts again
    // from 0. The run continues until Stop is called. Returns false if another run is in progress. Throws
    // CBaseException (NotInitialized, or InvalidArgument if `percentStep` is above 100).
    virtual bool RunProgress(std::chrono::milliseconds interval, std::int16_t percentStep,
                             std::u16string_view title) = 0;

    // Starts a run that ends after `total`. The progress is the elapsed percentage of that time.
    virtual bool RunProgress(std::chrono::milliseconds interval, std::chrono::milliseconds total,
                             std::u16string_view title) = 0;

    // Stops the current run. Waits until the run has ended, or until the timeout, and returns the state. If
    // `pumpMessages` is true, the calling thread serves calls and messages while it waits. This is necessary if a
    // progress report calls an object of the calling thread.
    virtual State Stop(bool pumpMessages, std::optional<std::chrono::milliseconds> timeout = std::nullopt) = 0;
    virtual State GetState() const = 0;
};

std::unique_ptr<CProgressTicker> CreateProgressTicker();
