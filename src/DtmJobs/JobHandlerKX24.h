// The job handler for the KX24 multiplexer. While an instrument is busy, executes jobs for the other HART lines.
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

    // Uses the time while the instrument on `busyLoop` is busy: runs one job on each other HART line, or waits one
    // second if none succeeds.
    void WaitForTurn(std::int32_t busyLoop);

    // Each job removes itself when it is executed or destroyed.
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

    // The multiplexer has 4 HART lines, each shared by a group of loops. While one is busy, the others can be used.
    static constexpr std::size_t c_loopGroupCount = 4;
    static std::size_t GetGroupOfLoop(std::int32_t loop) { return static_cast<std::size_t>(loop) % c_loopGroupCount; }

    std::uint32_t m_nextJobNumber = 0; // Only used on the frame's thread, so it needs no lock.

    // Guards m_pendingJobs. Do not hold this mutex while executing or destroying a job, because the job locks it in
    // RemoveFromSendList().
    std::mutex m_mutex;
    std::array<PendingJobList, c_loopGroupCount> m_pendingJobs; // The queued jobs of each group, oldest first.
};
