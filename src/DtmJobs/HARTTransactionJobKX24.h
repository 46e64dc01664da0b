// A transaction job for the KX24 multiplexer, which has four HART lines. If one line is busy, jobs for the others can
// run ahead of their turn.
#pragma once

#include "DtmJobs/HARTTransactionJob.h"

class CJobHandlerKX24;

class CHARTTransactionJobKX24 final : public CHARTTransactionJob
{
public:
    CHARTTransactionJobKX24(CJobHandlerKX24& handler, CMuxKX20Communication& communication, std::uint32_t jobNumber);
    ~CHARTTransactionJobKX24() override;

    // Runs the job now, ahead of its turn in the queue. If the command fails, returns false and leaves the job in the
    // queue.
    bool LuckyExecuteTransactionJob();
    bool IsAnswered() const { return m_isAnswered; }
    std::uint32_t GetJobNumber() const { return m_jobNumber; }

private:
    void DoExecute(IConnection& connection) override;
    void WaitBeforeRetry() override;

    CJobHandlerKX24& m_handler;
    const std::uint32_t m_jobNumber;
    bool m_isAnswered = false; // Needs no lock, because only the command worker uses it.
};
