// Sends a HART command to an instrument through a KX24 multiplexer. While this job waits for a busy instrument, jobs
// for other instruments can run.
#pragma once

#include "DtmJobs/HARTTransactionJob.h"

class CJobHandlerKX24;

class CHARTTransactionJobKX24 final : public CHARTTransactionJob
{
public:
    CHARTTransactionJobKX24(CJobHandlerKX24& handler, CMuxKX20Communication& communication, std::uint32_t jobNumber);
    ~CHARTTransactionJobKX24() override;

    // Tries to send the command now, without waiting for the job's turn in the queue. If this fails, returns false and
    // leaves the job in the queue, so that DoExecute() sends the command later.
    bool LuckyExecuteTransactionJob();
    bool IsAnswered() const { return m_isAnswered; }
    std::uint32_t GetJobNumber() const { return m_jobNumber; }

private:
    void DoExecute(IConnection& connection) override;
    void WaitBeforeRetry() override;

    CJobHandlerKX24& m_handler;
    const std::uint32_t m_jobNumber;
    bool m_isAnswered = false; // Used only on the command worker's thread, so it needs no lock.
};
