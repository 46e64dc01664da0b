// Hands answers from the thread that receives them to the one that waits for them.
#pragma once

#include "framework/communication/CommunicationRequest.h"

#include <chrono>
#include <condition_variable>
#include <list>
#include <mutex>
#include <optional>

class CResponseQueue
{
public:
    enum class Result : std::int32_t
    {
        TimedOut,
        Aborted, // The queue was disabled; wins over an answer.
        Busy,    // Another thread is waiting already.
        Answered // The answer is in the request.
    };

    void Enable(bool accepting); // Disabling ends a wait at once.

    // False if the queue accepts none. An answer that nobody waits for is kept.
    bool PushResponse(CCommunicationRequest answer);

    // Serves neither calls nor messages meanwhile.
    Result WaitForResponse(CCommunicationRequest& request, std::chrono::milliseconds longest);

    // Drops the oldest kept answer with this reference; of any if that is empty.
    void DiscardResponses(std::u16string_view reference);
    void Clear();

private:
    struct Waiter
    {
        CCommunicationRequest& request;
        std::optional<Result> result;
    };

    // Under the lock.
    bool TakeMatchingResponse(CCommunicationRequest& request);
    void End(Result result); // The wait, if there is one.

    std::mutex m_mutex; // Guards all below.
    std::condition_variable m_ended;
    std::list<CCommunicationRequest> m_answers; // The oldest first.
    bool m_accepting = true;
    Waiter* m_waiter = nullptr;
};
