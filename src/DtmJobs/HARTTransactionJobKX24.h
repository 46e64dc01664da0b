// Sends a HART command through the KX24 multiplexer, which has four HART lines. While one line is busy, jobs for the
// other lines can run first.
#pragma once

#include "DtmJobs/HARTTransactionJob.h"

class CJobHandlerKX24;

class CHARTTransactionJobKX24 final : public CHARTTransactionJob
{
public:
    CHARTTransactionJobKX24(CJobHandlerKX24& handler, CMuxKX20Communication& communication, std::uint32_t jobNumber);
    ~CHARTTransactionJobKX24() override;

    // Sends the command now instead of waiting for the job's turn. If this fails, returns false, and the job stays in
    // the queue.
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
