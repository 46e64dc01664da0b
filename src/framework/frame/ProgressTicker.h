// Reports progress to the frame at a fixed interval while the DTM does something that takes long.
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

    // `completed` runs when a timed run has used up its time; it may be empty. `show` is passed on with every report
    // but the last of a run. False if no thread can be had.
    virtual bool Initialize(IDTMNotification& notification, std::function<void()> completed, bool show) = 0;

    // Ends a run and the ticker's thread. This thread serves calls and messages meanwhile.
    virtual void Terminate() = 0;

    // Grows by `percentStep` at each interval and starts again after 100, until Stop. False while a run is in progress.
    // Throws CBaseException 528 without Initialize, and 551 for a step above 100.
    virtual bool RunProgress(std::chrono::milliseconds interval, std::int16_t percentStep,
                             std::u16string_view title) = 0;

    // Grows with the time until `total` is over.
    virtual bool RunProgress(std::chrono::milliseconds interval, std::chrono::milliseconds total,
                             std::u16string_view title) = 0;

    // Waits until no run is in progress, or for the time given, and answers the state. With `pumpMessages` this thread
    // serves calls and messages meanwhile: the reports may need it.
    virtual State Stop(bool pumpMessages, std::optional<std::chrono::milliseconds> longest = std::nullopt) = 0;
    virtual State GetState() const = 0;
};

std::unique_ptr<CProgressTicker> CreateProgressTicker();
