// The KX24 has four groups of loops, each with a line of its own. While an instrument of one group keeps a job waiting,
// the jobs for the other groups need not wait, too.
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

    // The pause of a job on this loop: a job of another group is done meanwhile, if there is one, else it is a second.
    void WaitForTurn(std::int32_t loop);

    void RemoveFromSendList(std::int32_t loop, std::uint32_t number); // By each job, when its turn or its end has come.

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

    static constexpr std::size_t c_groups = 4;
    static std::size_t GroupOf(std::int32_t loop) { return static_cast<std::size_t>(loop) % c_groups; }

    std::uint32_t m_nextNumber = 0; // For the children's thread alone.

    std::mutex m_mutex;                         // Guards the lists. Not held while a job runs or ends.
    std::array<SendList, c_groups> m_sendLists; // The jobs whose turn has not come, in the order of their creation.
};
