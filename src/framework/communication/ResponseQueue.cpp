#include "framework/communication/ResponseQueue.h"

#include <algorithm>
#include <utility>

void CResponseQueue::Enable(bool isEnabled)
{
    const std::scoped_lock lock(m_mutex);
    m_accepting = isEnabled;
    if (!isEnabled) EndWait(Result::Aborted);
}

bool CResponseQueue::PushResponse(CCommunicationRequest response)
{
    const std::scoped_lock lock(m_mutex);
    if (!m_accepting) return false;
    if (m_waiter && response.Matches(m_waiter->request)) {
        m_waiter->request = std::move(response);
        EndWait(Result::Answered);
    } else {
        m_answers.push_back(std::move(response));
    }
    return true;
}

CResponseQueue::Result CResponseQueue::WaitForResponse(CCommunicationRequest& request,
                                                       std::chrono::milliseconds timeout)
{
    std::unique_lock lock(m_mutex);
    if (TakeMatchingResponse(request)) return Result::Answered;
    if (m_waiter) return Result::Busy;

    Waiter self{request, std::nullopt};
    m_waiter = &self;
    m_waitEnded.wait_for(lock, timeout, [&] { return self.result || !m_accepting; });
    if (m_waiter == &self) m_waiter = nullptr;
    if (!m_accepting) return Result::Aborted;
    return self.result.value_or(Result::TimedOut);
}

bool CResponseQueue::TakeMatchingResponse(CCommunicationRequest& request)
{
    const auto found = std::ranges::find_if(m_answers, [&](const auto& response) { return response.Matches(request); });
    if (found == m_answers.end()) return false;
    request = std::move(*found);
    m_answers.erase(found);
    return true;
}

void CResponseQueue::DiscardResponses(std::u16string_view reference)
{
    CCommunicationRequest unwanted;
    unwanted.SetCommunicationReference(Text(reference));
    const std::scoped_lock lock(m_mutex);
    TakeMatchingResponse(unwanted);
}

void CResponseQueue::Clear()
{
    const std::scoped_lock lock(m_mutex);
    m_answers.clear();
}

void CResponseQueue::EndWait(Result result)
{
    if (!m_waiter) return;
    std::exchange(m_waiter, nullptr)->result = result;
    m_waitEnded.notify_all();
}
