// Passes responses from the thread that receives them to the thread that waits for them. Only one thread can wait at a
// time.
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
        Aborted,         // The queue was disabled during the wait. Any response is ignored.
        Busy,            // Another thread is already waiting.
        ResponseReceived // `request` contains the response.
    };

    void Enable(bool isEnabled); // Disabling the queue ends the current wait.

    // Passes the response to the waiting thread. If no thread is waiting for it, stores it for a later
    // WaitForResponse(). Returns false if the queue is disabled.
    bool PushResponse(CCommunicationRequest response);

    // Waits for a response that matches `request`, and stores the response in `request`. The calling thread serves
    // neither calls nor messages while it waits.
    Result WaitForResponse(CCommunicationRequest& request, std::chrono::milliseconds timeout);

    // Despite its name, removes only one stored response: the oldest response with this reference, or the oldest
    // response of all if `reference` is empty.
    void DiscardResponses(std::u16string_view reference);
    void Clear();

private:
    struct Waiter
    {
        CCommunicationRequest& request;
        std::optional<Result> result;
    };

    // The caller must hold m_mutex for the next two functions.
    bool TakeMatchingResponse(CCommunicationRequest& request);
    void EndWait(Result result); // Ends the current wait, if there is one.

    std::mutex m_mutex; // Guards the members below.
    std::condition_variable m_waitEnded;
    std::list<CCommunicationRequest> m_responses; // Responses that no thread has taken yet, oldest first.
    bool m_isEnabled = true;
    Waiter* m_waiter = nullptr;
};
