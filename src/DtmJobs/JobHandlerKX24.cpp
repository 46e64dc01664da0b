#include "DtmJobs/JobHandlerKX24.h"

#include "DtmJobs/HARTTransactionJobKX24.h"
#include "core/MuxKX20Communication.h"

#include <vector>

std::shared_ptr<IJob> CJobHandlerKX24::CreateTransactionJob(std::u16string_view invokeId, std::u16string_view request,
                                                            std::int32_t loop)
{
    const auto job = std::make_shared<CHARTTransactionJobKX24>(*this, GetCommunication(), m_nextJobNumber++);
    job->Initialize(invokeId, request, loop);
    const std::scoped_lock lock(m_mutex);
    m_pendingJobs[GetGroupOfLoop(loop)].push_back({job->GetJobNumber(), job});
    return job;
}

void CJobHandlerKX24::RemoveFromSendList(std::int32_t loop, std::uint32_t jobNumber)
{
    const std::scoped_lock lock(m_mutex);
    std::erase_if(m_pendingJobs[GetGroupOfLoop(loop)],
                  [jobNumber](const PendingJob& pending) { return pending.jobNumber == jobNumber; });
}

void CJobHandlerKX24::WaitForTurn(std::int32_t busyLoop)
{
    bool hasWorked = false;
    for (std::int32_t next = busyLoop + 1; next < busyLoop + static_cast<std::int32_t>(c_loopGroupCount); ++next)
        hasWorked |= RunPendingJobOfGroup(GetGroupOfLoop(next));
    if (!hasWorked) GetCommunication().Pause(std::chrono::seconds(1));
}

bool CJobHandlerKX24::RunPendingJobOfGroup(std::size_t group)
{
    std::vector<std::shared_ptr<CHARTTransactionJobKX24>> pending;
    {
        const std::scoped_lock lock(m_mutex);
        // Reserve memory now, so that push_back() cannot throw an exception. An exception could destroy `job` while
        // m_mutex is locked. The job's destructor also locks m_mutex, which would cause a deadlock.
        pending.reserve(m_pendingJobs[group].size());
        for (const PendingJob& each : m_pendingJobs[group])
            if (auto job = each.job.lock()) pending.push_back(std::move(job));
    }
    for (const auto& job : pending)
        if (!job->IsAnswered() && job->LuckyExecuteTransactionJob()) return true;
    return false;
}
