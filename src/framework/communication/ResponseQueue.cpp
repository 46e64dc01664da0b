#include "framework/communication/ResponseQueue.h"

#include <algorithm>
#include <utility>

void CResponseQueue::Enable(bool isEnabled)
{
    const std::scoped_lock lock(m_mutex);
    m_isEnabled = isEnabled;
    if (!isEnabled) EndWait(Result::Aborted);
}

bool CResponseQueue::PushResponse(CCommunicationRequest response)
{
    const std::scoped_lock lock(m_mutex);
    if (!m_isEnabled) return false;
    if (m_waiter && response.Matches(m_waiter->requestAndResponse)) {
        m_waiter->requestAndResponse = std::move(response);
        EndWait(Result::ResponseReceived);
    } else {
        m_responses.push_back(std::move(response));
    }
    return true;
}

CResponseQueue::Result CResponseQueue::WaitForResponse(CCommunicationRequest& request,
                                                       std::chrono::milliseconds timeout)
{
    std::unique_lock lock(m_mutex);
    if (TakeMatchingResponse(request)) return Result::ResponseReceived;
    if (m_waiter) return Result::AnotherThreadIsWaiting;

    Waiter self{request, std::nullopt};
    m_waiter = &self;
    m_waitEnded.wait_for(lock, timeout, [&] { return self.result || !m_isEnabled; });
    if (m_waiter == &self) m_waiter = nullptr;
    if (!m_isEnabled) return Result::Aborted;
    return self.result.value_or(Result::TimedOut);
}

bool CResponseQueue::TakeMatchingResponse(CCommunicationRequest& request)
{
    const auto found =
        std::ranges::find_if(m_responses, [&](const auto& response) { return response.Matches(request); });
    if (found == m_responses.end()) return false;
    request = std::move(*found);
    m_responses.erase(found);
    return true;
}

void CResponseQueue::DiscardResponses(std::u16string_view invokeId)
{
    CCommunicationRequest unwanted;
    unwanted.SetCommunicationReference(Text(invokeId));
    const std::scoped_lock lock(m_mutex);
    TakeMatchingResponse(unwanted);
}

void CResponseQueue::Clear()
{
    const std::scoped_lock lock(m_mutex);
    m_responses.clear();
}

void CResponseQueue::EndWait(Result result)
{
    if (!m_waiter) return;
    std::exchange(m_waiter, nullptr)->result = result;
    m_waitEnded.notify_all();
}
