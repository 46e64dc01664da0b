// Reports progress to the frame at regular intervals while the DTM performs a long operation. The reports for one
// operation are called a run. A separate thread sends the reports.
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

    // Must be called before the first run. Returns false if the thread cannot be created.
    //
    // `completed` is called when a run with a total time reaches the end of that time. It may be empty. `show` is
    // passed to the frame with each report, and determines whether the frame shows the progress. The last report of a
    // run always passes false, so that the frame closes its progress display.
    virtual bool Initialize(IDTMNotification& notification, std::function<void()> completed, bool show) = 0;

    // Stops the current run and ends the thread. The calling thread serves calls and messages while it waits.
    virtual void Terminate() = 0;

    // Starts a run for an operation of unknown length. The progress increases by `percentStep` at each interval, and
    // starts again from 0 after it has reached 100%. The run continues until Stop is called.
    //
    // Returns false if another run is in progress. Throws CBaseException if Initialize has not been called
    // (NotInitialized) or if `percentStep` is above 100 (InvalidArgument).
    virtual bool RunProgress(std::chrono::milliseconds interval, std::int16_t percentStep,
                             std::u16string_view title) = 0;

    // Starts a run for an operation that takes about as long as `total`. The progress is the elapsed percentage of this
    // time. The run ends when the time is over or Stop is called.
    virtual bool RunProgress(std::chrono::milliseconds interval, std::chrono::milliseconds total,
                             std::u16string_view title) = 0;

    // Stops the current run, waits until it has ended or the timeout expires, and returns the state. If `pumpMessages`
    // is true, the calling thread serves calls and messages while it waits. This is necessary if the progress reports
    // are delivered on the calling thread, otherwise there would be a deadlock.
    virtual State Stop(bool pumpMessages, std::optional<std::chrono::milliseconds> timeout = std::nullopt) = 0;
    virtual State GetState() const = 0;
};

std::unique_ptr<CProgressTicker> CreateProgressTicker();
