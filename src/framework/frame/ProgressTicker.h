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

    // Starts the reporting thread, or returns false if that fails. `onTimeElapsed` is optional, and is called on that
    // thread once the expected duration has passed.
    virtual bool Initialize(IDTMNotification& notification, std::function<void()> onTimeElapsed, bool showProgress) = 0;

    // Stops reporting and waits for the reporting thread to end. Keeps handling incoming COM calls in the meantime.
    virtual void Terminate() = 0;

    // Reports progress in steps of `percentStep`, starting over after 100%. Returns false if another operation is
    // running, and throws CBaseException if `percentStep` is above 100.
    virtual bool RunProgress(std::chrono::milliseconds reportInterval, std::int16_t percentStep,
                             std::u16string_view title) = 0;

    // Estimates progress from the elapsed time and `expectedDuration`. If an operation is already running, updates its
    // interval, duration and title and returns false.
    virtual bool RunProgress(std::chrono::milliseconds reportInterval, std::chrono::milliseconds expectedDuration,
                             std::u16string_view title) = 0;

    // Stops reporting and waits until the last report has been sent. Set `pumpMessages` when calling this on the
    // frame's or the DTM's thread, so that the thread keeps handling messages while it waits.
    virtual State Stop(bool pumpMessages, std::optional<std::chrono::milliseconds> timeout = std::nullopt) = 0;
    virtual State GetState() const = 0;
};

std::unique_ptr<CProgressTicker> CreateProgressTicker();
