// A transaction job for the KX24, whose loops form four independent groups. While another job waits for an instrument
// in a different group, this job can be executed ahead of its turn.
#pragma once

#include "DtmJobs/HARTTransactionJob.h"

class CJobHandlerKX24;

class CHARTTransactionJobKX24 final : public CHARTTransactionJob
{
public:
    CHARTTransactionJobKX24(CJobHandlerKX24& handler, CMuxKX20Communication& communication, std::uint32_t jobNumber);
    ~CHARTTransactionJobKX24() override;

    // Tries to complete the job ahead of its turn. Sends the command only once. If the instrument executes the command,
    // queues the response and returns true. Otherwise returns false, and the job keeps its place in the queue.
    bool LuckyExecuteTransactionJob();
    bool IsAnswered() const { return m_isAnswered; }
    std::uint32_t GetJobNumber() const { return m_jobNumber; }

private:
    void DoExecute(IConnection& connection) override;
    void WaitBeforeRetry() override;

    CJobHandlerKX24& m_handler;
    const std::uint32_t m_jobNumber;
    bool m_isAnswered = false; // Accessed only on the command worker's thread.
};
