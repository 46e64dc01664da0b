#include "framework/communication/ResponseQueue.h"

#include <gtest/gtest.h>

#include <atomic>
#include <future>
#include <thread>

using namespace std::chrono_literals;
using Kind = CCommunicationRequest::Kind;
using Result = CResponseQueue::Result;

namespace {

CCommunicationRequest Answer(Kind kind, const char16_t* reference, const char16_t* text)
{
    CCommunicationRequest answer(kind, reference, false);
    answer.SetResponse(text);
    return answer;
}

CCommunicationRequest Waiting(Kind kind, const char16_t* reference) { return {kind, reference, false}; }

// Waits for a response on a thread of its own. The wait has started when the constructor returns.
class Waiter
{
public:
    Waiter(CResponseQueue& queue, const char16_t* reference) : m_request(Waiting(Kind::Unspecified, reference))
    {
        m_result = std::async(std::launch::async, [&] {
            Result result = Result::Busy;
            while (result == Result::Busy)
                result = queue.WaitForResponse(m_request, 60s);
            return result;
        });
        CCommunicationRequest probe = Waiting(Kind::Unspecified, u"nobody");
        while (queue.WaitForResponse(probe, 0ms) != Result::Busy)
            std::this_thread::yield();
    }

    Result End() { return m_result.get(); }
    const Text& Response() const { return m_request.GetResponse(); }

private:
    CCommunicationRequest m_request;
    std::future<Result> m_result;
};

} // namespace

TEST(ResponseQueue, KeepsResponsesForLaterCallers)
{
    CResponseQueue queue;
    for (const char16_t* reference : {u"a", u"b", u"c", u"d"})
        EXPECT_TRUE(queue.PushResponse(Answer(Kind::Transaction, reference, reference)));

    CCommunicationRequest request = Waiting(Kind::Unspecified, u"c");
    EXPECT_EQ(queue.WaitForResponse(request, 0ms), Result::ResponseReceived);
    EXPECT_EQ(request.GetResponse(), u"c");

    queue.DiscardResponses(u"a");
    request = Waiting(Kind::Unspecified, u"");
    EXPECT_EQ(queue.WaitForResponse(request, 0ms), Result::ResponseReceived);
    EXPECT_EQ(request.GetResponse(), u"b");

    request = Waiting(Kind::Connect, u"x");
    EXPECT_EQ(queue.WaitForResponse(request, 1ms), Result::TimedOut);
    request = Waiting(Kind::Transaction, u"x");
    EXPECT_EQ(queue.WaitForResponse(request, 0ms), Result::ResponseReceived);
    EXPECT_EQ(request.GetResponse(), u"d");
}

TEST(ResponseQueue, DeliversAResponseToTheWaitingThread)
{
    CResponseQueue queue;
    Waiter waiter(queue, u"a");
    EXPECT_TRUE(queue.PushResponse(Answer(Kind::Transaction, u"b", u"other")));
    EXPECT_TRUE(queue.PushResponse(Answer(Kind::Transaction, u"a", u"mine")));
    EXPECT_EQ(waiter.End(), Result::ResponseReceived);
    EXPECT_EQ(waiter.Response(), u"mine");
}

TEST(ResponseQueue, EndsAWaitWhenItIsDisabled)
{
    CResponseQueue queue;
    Waiter waiter(queue, u"a");
    queue.Enable(false);
    queue.Enable(true); // Too quick for the waiter to notice, but the wait is aborted.
    EXPECT_EQ(waiter.End(), Result::Aborted);

    queue.Enable(false);
    EXPECT_FALSE(queue.PushResponse(Answer(Kind::Connect, u"a", u"late")));
    CCommunicationRequest request;
    EXPECT_EQ(queue.WaitForResponse(request, 60s), Result::Aborted);
}

// A response that arrives at the moment of the timeout is either delivered or kept.
TEST(ResponseQueue, LosesNoResponseAtATimeout)
{
    constexpr int c_answers = 5000;
    CResponseQueue queue;
    std::atomic<int> pushed = 0, received = 0;
    const std::jthread partner([&](const std::stop_token& stop) {
        while (pushed < c_answers && !stop.stop_requested()) {
            if (pushed > received) continue;
            for (int pause = pushed % 32; pause > 0; --pause) // Varies the timing between the threads.
                std::this_thread::yield();
            queue.PushResponse(Answer(Kind::Transaction, u"a", u"answer"));
            ++pushed;
        }
    });

    const auto end = std::chrono::steady_clock::now() + 30s; // Enough on a busy machine.
    while (received < c_answers && std::chrono::steady_clock::now() < end) {
        const bool mustBeThere = pushed > received;
        CCommunicationRequest request = Waiting(Kind::Unspecified, u"a");
        const Result result = queue.WaitForResponse(request, 0ms);
        if (result == Result::ResponseReceived)
            ++received;
        else
            ASSERT_FALSE(mustBeThere) << "lost after " << received;
    }
}
