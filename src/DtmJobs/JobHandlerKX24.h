// Runs the jobs of a KX24 multiplexer. While one HART line is busy, jobs for the other lines can run.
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

    // Call this while the instrument on `busyLoop` is busy. Runs waiting jobs for loops on other HART lines (several
    // loops share one line). If no job succeeds, waits one second.
    void WaitForTurn(std::int32_t busyLoop);

    void RemoveFromSendList(std::int32_t loop, std::uint32_t jobNumber);

private:
    std::shared_ptr<IJob> CreateTransactionJob(std::u16string_view invokeId, std::u16string_view request,
                                               std::int32_t loop) override;
    bool RunPendingJobOfGroup(std::size_t group);

    struct PendingJob
    {
        std::uint32_t jobNumber;
        std::weak_ptr<CHARTTransactionJobKX24> job;
    };
    using PendingJobList = std::deque<PendingJob>;

    // The multiplexer has four HART lines. The loops that share a line form a group.
    static constexpr std::size_t c_loopGroupCount = 4;
    static std::size_t GetGroupOfLoop(std::int32_t loop) { return static_cast<std::size_t>(loop) % c_loopGroupCount; }

    std::uint32_t m_nextJobNumber = 0; // Used only on the frame application's thread.

    // Guards m_pendingJobs. Never run or destroy a job while holding this mutex, because the job locks it too.
    std::mutex m_mutex;
    std::array<PendingJobList, c_loopGroupCount> m_pendingJobs;
};
