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
        NotInitialized,
        Idle
    };

    virtual ~CProgressTicker() = default;

    // Starts the thread that sends the reports. Returns false if the thread cannot be created.
    //
    // `onTimeElapsed` is called when the expected duration of an operation is over. It may be empty. If `showProgress`
    // is false, the frame receives the reports but does not show them.
    virtual bool Initialize(IDTMNotification& notification, std::function<void()> onTimeElapsed, bool showProgress) = 0;

    // Stops reporting and ends the thread that sends the reports. The calling thread keeps handling calls and messages
    // while it waits.
    virtual void Terminate() = 0;

    // Starts reporting progress for an operation of unknown length. The progress increases by `percentStep` at each
    // interval and starts over after 100%, until Stop() is called.
    //
    // Returns false if the ticker is still reporting progress for another operation. Throws CBaseException if
    // Initialize() has not been called (NotInitialized) or if `percentStep` is above 100 (InvalidArgument).
    virtual bool RunProgress(std::chrono::milliseconds reportInterval, std::int16_t percentStep,
                             std::u16string_view title) = 0;

    // Starts reporting progress for an operation that takes about `expectedDuration`. The progress is the percentage of
    // this time that has elapsed. Reporting ends when the time is over or Stop() is called.
    //
    // If the ticker is still reporting progress for another operation, returns false, but uses the new arguments for
    // that operation.
    virtual bool RunProgress(std::chrono::milliseconds reportInterval, std::chrono::milliseconds expectedDuration,
                             std::u16string_view title) = 0;

    // Stops reporting, and waits until the last report has been sent or the timeout expires. Returns the new state.
    //
    // If `pumpMessages` is true, the thread keeps handling calls and messages while it waits. This prevents a deadlock
    // if the frame receives the reports on the same thread.
    virtual State Stop(bool pumpMessages, std::optional<std::chrono::milliseconds> timeout = std::nullopt) = 0;
    virtual State GetState() const = 0;
};

std::unique_ptr<CProgressTicker> CreateProgressTicker();
