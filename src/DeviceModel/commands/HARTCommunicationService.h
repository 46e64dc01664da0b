// Exchanges HART commands with the device. A busy device is asked again, the parameters get what it answers, and the
// user hears what a response code means, in messages that nobody waits for. They come on the thread that has made this
// object.
#pragma once

#include "DeviceModel/commands/CommunicationService.h"
#include "DeviceModel/commands/HARTResponseCode.h"
#include "DeviceModel/commands/IHARTCommunication.h"
#include "platform/MessageReceiver.h"

#include <atomic>
#include <chrono>
#include <map>
#include <memory>

class CHartAccessSynchron;

class CHARTCommunicationService final : public CCommunicationService, public IHARTCommunication
{
public:
    CHARTCommunicationService(IParameters& parameters, CDTMBase& dtm, ICommonServices& services);

    void HandleCommunicationRequest(const ParameterRequest& request) override;
    void BeginTransfer(IVirtualMemory& onlineStore) override;
    bool EndTransfer() override;
    void SetBaseLibraryInterfaces(CBaseLibraryInterfaces& interfaces) override;
    void SetIsEnding(bool isEnding) override;

    void ExecuteReadCommand(const CCommandIdentifier& identifier) override;
    void ExecuteWriteCommand(const CCommandIdentifier& identifier) override;
    CCommandIdentifier GetCommandIdentifierForParameterRead(std::uint32_t parameter) override;
    CCommandIdentifier GetCommandIdentifierForParameterWrite(std::uint32_t parameter) override;

    HARTStatus ExecuteCommand(const CCommandIdentifier& identifier) override;
    void SuppressResponseCodeAnalysis(bool isSuppressed) override { m_isAnalysisSuppressed = isSuppressed; }
    Text ExecuteCommandData(const CCommandIdentifier& identifier, HARTStatus& status) override;

private:
    struct Refusal // What the user has heard of it.
    {
        std::atomic<bool> isTold = false;  // And no good answer has come since.
        std::weak_ptr<const Text> message; // Lives until the user has closed it.
    };

    Text Exchange(const CCommandIdentifier& identifier, HARTStatus& status, std::chrono::milliseconds longestWait);
    HARTStatus ExchangeUntilReady(const CCommandIdentifier& identifier);

    void AnalyseDataExchangeStatus(const HARTStatus& status, const CCommandIdentifier& identifier) noexcept;
    void AnalyseResponseCode(const HARTStatus& status, const CCommandIdentifier& identifier);
    void TellRefusal(Refusal& refusal, const std::shared_ptr<const Text>& message);
    void ShowRefusal(Refusal& refusal, const Text& message); // On the DTM's thread.

    CCommandIdentifier PrepareCommand(std::uint32_t parameter, CommandPurpose purpose, const SourceLocation& here);
    void SetIndexValues(const CCommandIdentifier& identifier);

    CHartAccessSynchron* m_access = nullptr; // Null without a device: then nothing is sent.
    bool m_isAnalysisSuppressed = false;
    IVirtualMemory* m_onlineStore = nullptr; // During a transfer.
    bool m_isRefused = false;                // A command of the transfer.
    std::atomic<bool> m_isEnding = false;
    std::map<std::pair<std::uint32_t, std::uint8_t>, Refusal> m_refusals; // By command and response code.
    MessageReceiver m_messages;                                           // Of the worker, for the DTM's thread.
};
