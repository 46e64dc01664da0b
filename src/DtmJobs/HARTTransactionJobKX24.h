// May be answered before its turn, while a job of another group waits for its instrument.
#pragma once

#include "DtmJobs/HARTTransactionJob.h"

class CJobHandlerKX24;

class CHARTTransactionJobKX24 final : public CHARTTransactionJob
{
public:
    CHARTTransactionJobKX24(CJobHandlerKX24& handler, CMuxKX20Communication& communication, std::uint32_t number);
    ~CHARTTransactionJobKX24() override;

    // One try. True if the job is answered now; otherwise its turn comes as if nothing had happened.
    bool LuckyExecuteTransactionJob();
    bool IsAnswered() const { return m_isAnswered; }
    std::uint32_t GetJobNumber() const { return m_number; }

private:
    void DoExecute(IConnection& connection) override;
    void WaitBeforeRetry() override;

    CJobHandlerKX24& m_handler;
    const std::uint32_t m_number;
    bool m_isAnswered = false; // For the command worker alone.
};
