// Exchanges HART commands with the device. A busy device is asked again, the parameters get what it answers, and the
// user hears what a response code means.
#pragma once

#include "DeviceModel/commands/CommunicationService.h"
#include "DeviceModel/commands/HARTResponseCode.h"
#include "DeviceModel/commands/IHARTCommunication.h"

#include <atomic>
#include <chrono>

class CHartAccessSynchron;

class CHARTCommunicationService final : public CCommunicationService, public IHARTCommunication
{
public:
    CHARTCommunicationService(IParameters& parameters, CDTMBase& dtm, ICommonServices& services);

    void HandleCommunicationRequest(const ParameterRequest& request) override;
    void SetBaseLibraryInterfaces(CBaseLibraryInterfaces& interfaces) override;
    void SetIsEnding(bool isEnding) override { m_isEnding = isEnding; }

    void ExecuteReadCommand(const CCommandIdentifier& identifier) override;
    void ExecuteWriteCommand(const CCommandIdentifier& identifier) override;
    CCommandIdentifier GetCommandIdentifierForParameterRead(std::uint32_t parameter) override;
    CCommandIdentifier GetCommandIdentifierForParameterWrite(std::uint32_t parameter) override;

    HARTStatus ExecuteCommand(const CCommandIdentifier& identifier) override;
    void SuppressResponseCodeAnalysis(bool isSuppressed) override { m_isAnalysisSuppressed = isSuppressed; }
    Text ExecuteCommandData(const CCommandIdentifier& identifier, HARTStatus& status) override;

private:
    Text Exchange(const CCommandIdentifier& identifier, HARTStatus& status, std::chrono::milliseconds longestWait);
    HARTStatus ExchangeUntilReady(const CCommandIdentifier& identifier);

    void AnalyseDataExchangeStatus(const HARTStatus& status, const CCommandIdentifier& identifier) noexcept;
    void AnalyseResponseCode(const HARTStatus& status, const CCommandIdentifier& identifier);
    void ShowResponseCodeDialog(std::u16string_view message, ResponseCodeType type);

    CCommandIdentifier PrepareCommand(std::uint32_t parameter, CommandPurpose purpose, const SourceLocation& here);
    void SetIndexValues(const CCommandIdentifier& identifier);

    CHartAccessSynchron* m_access = nullptr; // Null without a device: then nothing is sent.
    bool m_isAnalysisSuppressed = false;
    std::atomic<bool> m_isEnding = false;
};
