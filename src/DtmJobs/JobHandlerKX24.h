// The job handler for the KX24, which has four groups of loops with separate HART lines. While a job waits for an
// instrument of one group, jobs for the other groups can be executed.
#pragma once

#include "DtmJobs/JobHandler.h"

#include <array>
#include <deque>
#include <mutex>

class CHARTTransactionJobKX24;

class CJobHandlerKX24 final : public CJobHandler
{
public:
    using CJobHandler::CJobHandler;

    // Must be called before a job on this loop repeats its command. Tries to complete one waiting job of each other
    // group. If no job succeeds, waits for one second.
    void WaitForTurn(std::int32_t loop);

    // Called by each job when it is executed or destroyed.
    void RemoveFromSendList(std::int32_t loop, std::uint32_t number);

private:
    std::shared_ptr<IJob> CreateTransactionJob(std::u16string_view invokeId, std::u16string_view request,
                                               std::int32_t loop) override;
    bool RunPendingJobOfGroup(std::size_t group);

    struct PendingJob
    {
        std::uint32_t number;
        std::weak_ptr<CHARTTransactionJobKX24> job;
    };
    using SendList = std::deque<PendingJob>;

    static constexpr std::size_t c_groupCount = 4;
    static std::size_t GetGroup(std::int32_t loop) { return static_cast<std::size_t>(loop) % c_groupCount; }

    std::uint32_t m_nextJobNumber = 0; // Used only by the thread on which the requests arrive.

    std::mutex m_mutex; // Guards m_sendLists. Must not be held while a job is executed or destroyed.
    std::array<SendList, c_groupCount> m_sendLists; // The waiting jobs of each group, oldest first.
};
