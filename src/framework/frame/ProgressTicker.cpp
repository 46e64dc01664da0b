#include "framework/frame/ProgressTicker.h"

#include "framework/base/BaseException.h"
#include "platform/Apartment.h"
#include "platform/Clock.h"
#include "platform/Numbers.h"
#include "platform/Thread.h"

#include <algorithm>
#include <atomic>
#include <mutex>
#include <system_error>

using std::chrono::milliseconds;

namespace {

constexpr milliseconds c_endless{0xFFFFFFFF};

class CProgressTickerImpl final : public CProgressTicker
{
public:
    CProgressTickerImpl() { m_idle.Set(); }
    ~CProgressTickerImpl() override { Terminate(); }

    bool Initialize(IDTMNotification& notification, std::function<void()> onTimeElapsed, bool showProgress) override
    {
        const std::scoped_lock lock(m_mutex);
        m_frameNotifier = &notification;
        m_onTimeElapsed = std::move(onTimeElapsed);
        m_showProgress = showProgress;
        if (m_state != State::NotInitialized) return true;
        m_terminate.Clear();
        try {
            m_thread = Thread([this] { RunTickerThread(); });
        } catch (const std::system_error&) {
            return false;
        }
        m_state = State::Idle;
        return true;
    }

    void Terminate() override
    {
        if (GetState() == State::NotInitialized) return;
        m_terminate.Set();
        m_stop.Set();
        WaitForObjectPumpingMessages(m_thread.GetEndedEvent());
        m_thread.Join();
        const std::scoped_lock lock(m_mutex);
        // Clear m_start, or the next thread might report progress for an old operation.
        m_start.Clear();
        m_idle.Set();
        m_state = State::NotInitialized;
    }

    bool RunProgress(milliseconds reportInterval, std::int16_t percentStep, std::u16string_view title) override
    {
        const std::scoped_lock lock(m_mutex);
        CheckInitialized();
        if (percentStep > 100) {
            throw CBaseException(u"CProgressTickerImpl::RunProgress", BaseErrorCode::InvalidArgument,
                                 u"dwPercentStep=" + NumberToText(percentStep));
        }
        if (m_state != State::Idle) return false;
        m_currentRun = {.title = Text(title), .reportInterval = reportInterval, .percentStep = percentStep};
        StartRun(State::SteppedRun);
        return true;
    }

    bool RunProgress(milliseconds reportInterval, milliseconds expectedDuration, std::u16string_view title) override
    {
        const std::scoped_lock lock(m_mutex);
        // Callers can change the title and timing of a running operation, so always store these values.
        m_currentRun.title = title;
        m_currentRun.reportInterval = reportInterval;
        m_currentRun.expectedDuration = expectedDuration;
        CheckInitialized();
        if (m_state != State::Idle || expectedDuration == c_endless) return false;
        StartRun(State::TimedRun);
        return true;
    }

    State Stop(bool pumpMessages, std::optional<milliseconds> timeout) override
    {
        m_stop.Set();
        if (pumpMessages)
            WaitForObjectPumpingMessages(m_idle, timeout);
        else
            m_idle.Wait(timeout);
        return GetState();
    }

    State GetState() const override
    {
        const std::scoped_lock lock(m_mutex);
        return m_state;
    }

private:
    // Describes the operation whose progress is being reported, and how often to report it.
    struct Run
    {
        Text title;
        milliseconds reportInterval{};
        milliseconds expectedDuration{};
        int percentStep = 0;
    };

    void CheckInitialized() const
    {
        if (m_state == State::NotInitialized)
            throw CBaseException(u"CProgressTickerImpl::RunProgress", BaseErrorCode::NotInitialized);
    }

    void StartRun(State run)
    {
        // Clear m_stop before setting m_start, or we could lose a Stop() call for the new operation.
        m_stop.Clear();
        m_idle.Clear();
        m_state = run;
        m_start.Set();
    }

    Run GetRun() const
    {
        const std::scoped_lock lock(m_mutex);
        return m_currentRun;
    }

    void ReportProgress(int percent, bool showProgress)
    {
        m_frameNotifier->SignalProgress(GetRun().title, static_cast<std::int16_t>(percent), showProgress);
    }

    void RunTickerThread()
    {
        ApartmentScope apartment;
        Event* const events[] = {&m_terminate, &m_start};
        while (WaitForAny(events) == 1) {
            try {
                ReportProgress(0, m_showProgress);
                if (GetState() == State::SteppedRun)
                    PerformSteppedRun();
                else
                    PerformTimedRun();
                ReportProgress(100, false);
            } catch (...) {
                LogException({});
            }
            const std::scoped_lock lock(m_mutex);
            m_state = State::Idle;
            m_idle.Set();
        }
    }

    void PerformSteppedRun()
    {
        for (;;) {
            for (int percent = 0; percent < 100;) {
                const Run run = GetRun();
                if (Clock::WaitForStop(run.reportInterval, m_stop)) return;
                percent = std::min(percent + run.percentStep, 100);
                ReportProgress(percent, m_showProgress);
            }
        }
    }

    void PerformTimedRun()
    {
        const milliseconds start = Clock::GetMonotonicTime();
        milliseconds elapsed{};
        for (;;) {
            const Run run = GetRun();
            if (Clock::WaitForStop(std::min(run.reportInterval, run.expectedDuration - elapsed), m_stop)) return;
            elapsed = Clock::GetMonotonicTime() - start;
            if (elapsed >= run.expectedDuration) break;
            ReportProgress(static_cast<int>((100 * elapsed + run.expectedDuration / 2) / run.expectedDuration),
                           m_showProgress);
        }
        if (m_onTimeElapsed) m_onTimeElapsed();
    }

    // Guards m_state and m_currentRun. Release the mutex before reporting progress, because the frame application may
    // be slow.
    mutable std::mutex m_mutex;
    State m_state = State::NotInitialized;
    Run m_currentRun;

    IDTMNotification* m_frameNotifier = nullptr;
    std::function<void()> m_onTimeElapsed;
    std::atomic<bool> m_showProgress = true;

    Event m_start{Event::Reset::Automatic};
    Event m_stop{Event::Reset::Manual}; // Tells m_thread to stop reporting progress and wait for the next operation.
    Event m_terminate{Event::Reset::Manual};
    Event m_idle{Event::Reset::Manual}; // Signalled while m_thread is not reporting progress.
    Thread m_thread;
};

} // namespace

std::unique_ptr<CProgressTicker> CreateProgressTicker() { return std::make_unique<CProgressTickerImpl>(); }
