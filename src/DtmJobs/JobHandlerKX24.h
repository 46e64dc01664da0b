// The job handler for the KX24 multiplexer. It does not wait for a busy instrument, but goes on with the jobs for other
// HART lines.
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

    // Call this while the instrument on `busyLoop` is busy. Runs one job on each of the other HART lines; if none
    // succeeds, waits one second.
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

    // Guards m_pendingJobs. Unlock it before you execute or destroy a job, because the job calls RemoveFromSendList(),
    // which locks it again.
    std::mutex m_mutex;
    std::array<PendingJobList, c_loopGroupCount> m_pendingJobs; // The queued jobs of each group, oldest first.
};
