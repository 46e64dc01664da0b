// Lets a thread wait for the response to its request. Only one thread can wait at a time.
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
        Aborted, // The queue was disabled before or during the wait.
        AnotherThreadIsWaiting,
        ResponseReceived
    };

    void Enable(bool isEnabled); // Disabling the queue wakes the waiting thread.

    // Stores the response until a thread waits for it. Returns false if the queue is disabled.
    bool PushResponse(CCommunicationRequest response);

    // Waits for the response and stores it in `request`. Does not handle incoming COM calls while waiting.
    Result WaitForResponse(CCommunicationRequest& request, std::chrono::milliseconds timeout);

    // Despite its name, this function removes only the oldest response with this invoke id.
    void DiscardResponses(std::u16string_view invokeId);
    void Clear();

private:
    struct Waiter
    {
        CCommunicationRequest& requestAndResponse;
        std::optional<Result> result;
    };

    // The caller must hold m_mutex for these two functions.
    bool TakeMatchingResponse(CCommunicationRequest& request);
    void EndWait(Result result);

    std::mutex m_mutex; // Guards the members below.
    std::condition_variable m_waitEnded;
    std::list<CCommunicationRequest> m_responses; // Oldest first.
    bool m_isEnabled = true;
    Waiter* m_waiter = nullptr;
};
