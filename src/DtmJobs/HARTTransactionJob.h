// Takes a HART command of a child to the instrument that its connection was opened to, and asks again while that is
// busy. If another one sits there now, the connection ends.
#pragma once

#include "framework/base/Logger.h"
#include "framework/channels/JobTransactionBase.h"
#include "framework/communication/HARTStatus.h"

class CMuxKX20Communication;
class DeviceInfo;

class CHARTTransactionJob : public CJobTransactionBase
{
public:
    CHARTTransactionJob(IJobEnvironment& environment, CMuxKX20Communication& communication)
        : CJobTransactionBase(environment),
          m_communication(communication)
    {
    }

    // Throws CBaseException for a request that cannot be answered.
    void Initialize(std::u16string_view invokeId, std::u16string_view request, std::int32_t loop);

protected:
    void DoExecute(IConnection& connection) override;

    std::int32_t GetLoop() const { return m_loop; }
    std::shared_ptr<DeviceInfo> FindInstrument(const IConnection& connection) const; // Null if it is gone.
    bool IsWanted() const; // The child's connection is still open, and will be.

    // One exchange. Throws CBaseException without an answer.
    Text Ask(DeviceInfo& instrument, HARTStatus& status) const;
    void FinishWith(const HARTStatus& status, std::u16string_view data);
    void LogCommand(LogLevel level, std::u16string_view before, std::u16string_view after,
                    std::u16string_view data = {}, std::source_location place = std::source_location::current()) const;

private:
    virtual void WaitBeforeRetry();
    enum class Outcome
    {
        Answered,
        Failed,
        Abandoned // Nobody waits, or the child will hear that its connection has ended.
    };
    Outcome AskUntilReady(DeviceInfo& instrument, HARTStatus& status, Text& data);
    void FinishAborted();

    CMuxKX20Communication& m_communication;
    std::uint8_t m_command = 0;
    Text m_data; // As hexadecimal text.
    std::int32_t m_loop = 0;
};
