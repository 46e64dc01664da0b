#include "framework/base/BaseException.h"
#include "framework/base/InvokeDecoupler.h"
#include "framework/base/MessageDecoupler.h"
#include "framework/frame/ProgressTicker.h"
#include "platform/Apartment.h"
#include "platform/Clock.h"
#include "platform/MessageLoop.h"
#include "tests/framework/StandIns.h"

#include <gtest/gtest.h>

#include <mutex>
#include <vector>

using namespace std::chrono_literals;

namespace {

struct Target final : IDecoupledMessages
{
    void OnDecoupledMessage(Text invokeId) override
    {
        calls += u"close " + invokeId + u" ";
        // The next line handles the queued messages. One of them requests the release of the DTM, which must not happen
        // before this function has returned.
        PumpMessagesExceptInput();
        calls += u"closed ";
    }
    void AsynchronousReleaseDTM() override
    {
        calls += u"release ";
        decoupler.reset();
    }

    Text calls;
    std::unique_ptr<CMessageDecoupler> decoupler = std::make_unique<CMessageDecoupler>();
};

struct Notification final : NotificationStandIn
{
    void SignalProgress(std::u16string_view title, std::int16_t percent, bool show) override
    {
        const std::scoped_lock lock(mutex);
        reports.push_back({Text(title), percent, show});
        if (reports.size() == 8) hasEnoughReports.Set();
    }

    struct Report
    {
        Text title;
        int percent;
        bool show;
        friend bool operator==(const Report&, const Report&) = default;
    };
    std::mutex mutex;
    std::vector<Report> reports;
    Event hasEnoughReports{Event::Reset::Manual};
};

} // namespace

TEST(MessageDecoupler, ReleasesTheDtmAfterTheCurrentCallHasReturned)
{
    ApartmentScope apartment;
    Target target;
    target.decoupler->Create(target);
    EXPECT_TRUE(target.decoupler->PostCloseRequest(u"u1"));
    target.decoupler->PostDecoupledCall();
    EXPECT_EQ(target.calls, u"");
    PumpMessagesExceptInput();
    PumpMessagesExceptInput();
    EXPECT_EQ(target.calls, u"close u1 closed release ");

    Target discarded;
    discarded.decoupler->Create(discarded);
    discarded.decoupler->PostDecoupledCall();
    discarded.decoupler.reset();
    PumpMessagesExceptInput();
    EXPECT_EQ(discarded.calls, u"");
}

TEST(InvokeDecoupler, ProcessesMessagesWhileItWaitsForItsThreads)
{
    struct Work final : IDecoupledFunctionObject
    {
        void Execute() override
        {
            Event isMessageProcessed{Event::Reset::Manual};
            callerApartment->Post([&] { isMessageProcessed.Set(); });
            isMessageProcessed.Wait();
            done = true;
            throw std::runtime_error("work");
        }
        Work(std::shared_ptr<Apartment> caller, bool& flag) : callerApartment(std::move(caller)), done(flag) {}
        std::shared_ptr<Apartment> callerApartment;
        bool& done;
    };

    ApartmentScope apartment;
    CInvokeDecoupler decoupler;
    EXPECT_FALSE(decoupler.Invoke(nullptr));
    bool done = false;
    EXPECT_TRUE(decoupler.Invoke(std::make_unique<Work>(Apartment::Current(), done)));
    decoupler.WaitForAll();
    EXPECT_TRUE(done);
}

TEST(ProgressTicker, IncreasesTheProgressUntilItIsStopped)
{
    ApartmentScope apartment;
    Notification frame;
    const std::unique_ptr<CProgressTicker> ticker = CreateProgressTicker();
    EXPECT_THROW(ticker->RunProgress(20ms, 101, u"T"), CBaseException);
    EXPECT_TRUE(ticker->Initialize(frame, {}, true));
    EXPECT_THROW(ticker->RunProgress(20ms, 101, u"T"), CBaseException);
    // Stopping an idle ticker must not affect its next run.
    EXPECT_EQ(ticker->Stop(true), CProgressTicker::State::Idle);

    EXPECT_TRUE(ticker->RunProgress(20ms, 30, u"T"));
    EXPECT_FALSE(ticker->RunProgress(20ms, 30, u"T"));
    ASSERT_TRUE(frame.hasEnoughReports.Wait(10s));
    EXPECT_EQ(ticker->Stop(true), CProgressTicker::State::Idle);

    const std::vector<int> expected{0, 30, 60, 90, 100, 30, 60, 90};
    for (std::size_t i = 0; i < expected.size(); ++i)
        EXPECT_EQ(frame.reports[i], (Notification::Report{u"T", expected[i], true}));
    EXPECT_EQ(frame.reports.back(), (Notification::Report{u"T", 100, false}));
    ticker->Terminate();
    EXPECT_EQ(ticker->GetState(), CProgressTicker::State::NotInitialized);
}

// Terminate() must work even if the ticker's thread has not yet reacted to RunProgress().
TEST(ProgressTicker, CanBeTerminatedRightAfterItsStart)
{
    ApartmentScope apartment;
    Notification frame;
    const std::unique_ptr<CProgressTicker> ticker = CreateProgressTicker();
    for (int i = 0; i < 200; ++i) {
        ticker->Initialize(frame, {}, true);
        EXPECT_TRUE(ticker->RunProgress(1h, 30, u"T"));
        ticker->Terminate();
        EXPECT_EQ(ticker->Stop(false), CProgressTicker::State::NotInitialized);
    }
}

TEST(ProgressTicker, ReportsTheElapsedTimeAsProgress)
{
    TestClock clock;
    Notification frame;
    Event completed{Event::Reset::Manual};
    const std::unique_ptr<CProgressTicker> ticker = CreateProgressTicker();
    ticker->Initialize(
        frame, [&] { completed.Set(); }, false);
    EXPECT_TRUE(ticker->RunProgress(250ms, 1000ms, u"T"));
    ASSERT_TRUE(completed.Wait(10s));
    ticker->Terminate();

    std::vector<int> percents;
    for (const auto& report : frame.reports)
        percents.push_back(report.percent);
    EXPECT_EQ(percents, (std::vector<int>{0, 25, 50, 75, 100}));
}
