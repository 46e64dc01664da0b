// A transaction job for the KX24. It may be executed before its turn, while a job of another loop group waits for its
// instrument.
#pragma once

#include "DtmJobs/HARTTransactionJob.h"

class CJobHandlerKX24;

class CHARTTransactionJobKX24 final : public CHARTTransactionJob
{
public:
    CHARTTransactionJobKX24(CJobHandlerKX24& handler, CMuxKX20Communication& communication, std::uint32_t number);
    ~CHARTTransactionJobKX24() override;

    // Sends the command once, before the job's turn. If the instrument has executed the command, queues the response
    // and returns true. Otherwise, returns false, and the job is still executed when its turn comes.
    bool LuckyExecuteTransactionJob();
    bool IsAnswered() const { return m_isAnswered; }
    std::uint32_t GetJobNumber() const { return m_number; }

private:
    void DoExecute(IConnection& connection) override;
    void WaitBeforeRetry() override;

    CJobHandlerKX24& m_handler;
    const std::uint32_t m_number;
    bool m_isAnswered = false; // Used only by the command worker.
};
