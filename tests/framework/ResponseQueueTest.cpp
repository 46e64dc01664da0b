/*
 * Exercises CResponseQueue from one thread and from two. MakeResponse() and MakeRequest() build
 * the two sides of a match, and the response text shows which response was taken. Waiter holds a
 * blocking wait open on a second thread while the test thread pushes responses or disables the
 * queue. The last test lets a sender race against waits of 0 ms to check that no response falls
 * between a timeout and the next call.
 */
#include "framework/communication/ResponseQueue.h"

#include <gtest/gtest.h>

#include <atomic>
#include <future>
#include <thread>

using namespace std::chrono_literals;
using Kind = CCommunicationRequest::Kind;
using Result = CResponseQueue::Result;

namespace {

CCommunicationRequest MakeResponse(Kind kind, const char16_t* reference, const char16_t* text)
{
    CCommunicationRequest response(kind, reference, false);
    response.SetResponse(text);
    return response;
}

CCommunicationRequest MakeRequest(Kind kind, const char16_t* reference) { return {kind, reference, false}; }

// Starts a thread that waits for a response. The constructor returns once the thread is waiting.
class Waiter
{
public:
    // The new thread and the probe compete for the one waiting place that the queue offers.
    // `queue` must outlive this object, because the thread keeps using it after the constructor
    // returns.
    Waiter(CResponseQueue& queue, const char16_t* reference) : m_request(MakeRequest(Kind::Any, reference))
    {
        m_result = std::async(std::launch::async, [&] {
            Result result = Result::AnotherThreadIsWaiting;
            // If the probe below is inside the queue at that moment, the thread is turned away and
            // must try again. Without the loop, the test would get AnotherThreadIsWaiting as its
            // final result.
            while (result == Result::AnotherThreadIsWaiting)
                result = queue.WaitForResponse(m_request, 60s);
            return result;
        });
        CCommunicationRequest probe = MakeRequest(Kind::Any, u"nobody");
        // No test pushes a response for "nobody", so the probe takes nothing. It times out at once
        // until the thread is waiting, and is then refused, which ends the loop.
        while (queue.WaitForResponse(probe, 0ms) != Result::AnotherThreadIsWaiting)
            std::this_thread::yield();
    }

    // Call this once, and before Response(): std::future::get() can deliver its result only once,
    // and the thread may write to m_request until then.
    Result WaitForResult() { return m_result.get(); }
    const Text& Response() const { return m_request.GetResponse(); }

private:
    CCommunicationRequest m_request;
    // Declared after m_request, so it is destroyed first. The destructor of a future from
    // std::async waits for the thread, which therefore never uses a destroyed m_request.
    std::future<Result> m_result;
};

} // namespace

TEST(ResponseQueue, KeepsResponsesForLaterCallers)
{
    CResponseQueue queue;
    for (const char16_t* reference : {u"a", u"b", u"c", u"d"})
        EXPECT_TRUE(queue.PushResponse(MakeResponse(Kind::Transaction, reference, reference)));

    // The reference selects the response: "c" is returned although "a" and "b" were pushed
    // earlier.
    CCommunicationRequest request = MakeRequest(Kind::Any, u"c");
    EXPECT_EQ(queue.WaitForResponse(request, 0ms), Result::ResponseReceived);
    EXPECT_EQ(request.GetResponse(), u"c");

    // "b" and "d" are left after this. An empty reference with Kind::Any matches both, and the
    // older one, "b", is delivered.
    queue.DiscardResponses(u"a");
    request = MakeRequest(Kind::Any, u"");
    EXPECT_EQ(queue.WaitForResponse(request, 0ms), Result::ResponseReceived);
    EXPECT_EQ(request.GetResponse(), u"b");

    // Only "d" is left, a Transaction. A Connect request does not match it and times out, but a
    // Transaction request gets it despite the different reference "x".
    request = MakeRequest(Kind::Connect, u"x");
    EXPECT_EQ(queue.WaitForResponse(request, 1ms), Result::TimedOut);
    request = MakeRequest(Kind::Transaction, u"x");
    EXPECT_EQ(queue.WaitForResponse(request, 0ms), Result::ResponseReceived);
    EXPECT_EQ(request.GetResponse(), u"d");
}

TEST(ResponseQueue, DeliversAResponseToTheWaitingThread)
{
    CResponseQueue queue;
    Waiter waiter(queue, u"a");
    // The waiting thread must not be given this response, but the queue still accepts it.
    EXPECT_TRUE(queue.PushResponse(MakeResponse(Kind::Transaction, u"b", u"other")));
    EXPECT_TRUE(queue.PushResponse(MakeResponse(Kind::Transaction, u"a", u"mine")));
    EXPECT_EQ(waiter.WaitForResult(), Result::ResponseReceived);
    EXPECT_EQ(waiter.Response(), u"mine");
}

TEST(ResponseQueue, EndsAWaitWhenItIsDisabled)
{
    CResponseQueue queue;
    Waiter waiter(queue, u"a");
    queue.Enable(false);
    queue.Enable(true); // The wait must end, even if the queue is enabled again at once.
    EXPECT_EQ(waiter.WaitForResult(), Result::Aborted);

    // While the queue is disabled, it refuses new responses, and a wait ends with Aborted instead
    // of using its 60 s.
    queue.Enable(false);
    EXPECT_FALSE(queue.PushResponse(MakeResponse(Kind::Connect, u"a", u"late")));
    CCommunicationRequest request;
    EXPECT_EQ(queue.WaitForResponse(request, 60s), Result::Aborted);
}

// A response that arrives just as the wait times out must be delivered, or kept for the next caller.
TEST(ResponseQueue, LosesNoResponseAtATimeout)
{
    constexpr int c_responseCount = 5000;
    CResponseQueue queue;
    std::atomic<int> pushed = 0, received = 0;
    // Declared after the queue and the counters, so it is destroyed first. Its destructor requests
    // a stop and joins, which also ends the sender when ASSERT_FALSE leaves the test early.
    const std::jthread sender([&](const std::stop_token& stop) {
        while (pushed < c_responseCount && !stop.stop_requested()) {
            // Keeps at most one response outstanding, so each one meets a fresh series of short
            // waits.
            if (pushed > received) continue;
            for (int pause = pushed % 32; pause > 0; --pause) // Varies the timing between the two threads.
                std::this_thread::yield();
            queue.PushResponse(MakeResponse(Kind::Transaction, u"a", u"answer"));
            // Counted only after the push, so `pushed > received` proves that the response is
            // already in the queue.
            ++pushed;
        }
    });

    const auto end = std::chrono::steady_clock::now() + 30s; // Limits the test's run time on a slow machine.
    while (received < c_responseCount && std::chrono::steady_clock::now() < end) {
        // Must be read before the wait. If it were read afterwards, a response pushed just after a
        // timeout would be mistaken for a lost one.
        const bool isResponseQueued = pushed > received;
        CCommunicationRequest request = MakeRequest(Kind::Any, u"a");
        const Result result = queue.WaitForResponse(request, 0ms);
        if (result == Result::ResponseReceived)
            ++received;
        else
            ASSERT_FALSE(isResponseQueued) << "lost after " << received;
    }
}
