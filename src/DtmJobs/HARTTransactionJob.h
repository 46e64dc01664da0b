// Sends a child DTM's HART command to an instrument, and returns the response to the child DTM.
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

    // Throws CBaseException if the request is invalid or the connection is not open.
    void Initialize(std::u16string_view invokeId, std::u16string_view request, std::int32_t loop);

protected:
    void DoExecute(IConnection& connection) override;

    std::int32_t GetLoop() const { return m_loop; }

    // Returns null if the instrument is no longer on the loop.
    std::shared_ptr<DeviceInfo> FindInstrument(const IConnection& connection) const;

    bool IsResponseExpected() const;

    // Throws CBaseException if the instrument does not respond.
    Text SendCommand(DeviceInfo& instrument, HARTStatus& status) const;
    void FinishWithResponse(const HARTStatus& status, std::u16string_view data);
    void LogCommand(LogLevel level, std::u16string_view textBeforeNumber, std::u16string_view textAfterNumber,
                    std::u16string_view data = {}, std::source_location place = std::source_location::current()) const;

private:
    virtual void WaitBeforeRetry();
    enum class CommandOutcome
    {
        FinalResponse,
        Failed,
        ConnectionClosed // Nobody needs the response any more. See IsResponseExpected().
    };
    CommandOutcome SendCommandUntilReady(DeviceInfo& instrument, HARTStatus& status, Text& data);
    void FinishWithErrorResponse();

    CMuxKX20Communication& m_communication;
    std::uint8_t m_commandNumber = 0;
    Text m_commandDataHex; // The data bytes of the command, in hexadecimal.
    std::int32_t m_loop = 0;
};
