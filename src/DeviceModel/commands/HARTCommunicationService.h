// Sends HART commands and stores the response values in the parameters. Retries while the device is busy.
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
    // Create this object on the DTM's thread, so that it can show error messages there.
    CHARTCommunicationService(IParameters& parameters, CDTMBase& dtm, ICommonServices& services);

    void HandleCommunicationRequest(const ParameterRequest& request) override;
    void BeginDataSetTransfer(IVirtualMemory& onlineStore) override;
    bool EndDataSetTransfer() override;
    void SetBaseLibraryInterfaces(CBaseLibraryInterfaces& deviceAccess) override;
    void SetIsShuttingDown(bool isShuttingDown) override;

    void ExecuteReadCommand(const CCommandIdentifier& identifier) override;
    void ExecuteWriteCommand(const CCommandIdentifier& identifier) override;
    CCommandIdentifier GetCommandIdentifierForParameterRead(std::uint32_t parameter) override;
    CCommandIdentifier GetCommandIdentifierForParameterWrite(std::uint32_t parameter) override;

    HARTStatus ExecuteCommand(const CCommandIdentifier& identifier) override;
    void SuppressResponseCodeAnalysis(bool isSuppressed) override { m_isResponseCodeAnalysisSuppressed = isSuppressed; }
    Text ExecuteCommandData(const CCommandIdentifier& identifier, HARTStatus& status) override;

private:
    // Prevents an error message from appearing again each time the same command fails.
    struct ErrorMessageState
    {
        std::atomic<bool> isReported = false;
        std::weak_ptr<const Text> message; // Expires when the user closes the message box.
    };

    Text ExchangeCommand(const CCommandIdentifier& identifier, HARTStatus& status, std::chrono::milliseconds timeout);
    HARTStatus ExchangeCommandWithRetries(const CCommandIdentifier& identifier);

    void AnalyseDataExchangeStatus(const HARTStatus& status, const CCommandIdentifier& identifier) noexcept;
    void AnalyseResponseCode(const HARTStatus& status, const CCommandIdentifier& identifier);
    void PostErrorMessage(ErrorMessageState& messageState, const std::shared_ptr<const Text>& message);
    void ShowErrorMessage(ErrorMessageState& messageState, const Text& message); // Call only on the DTM's thread.

    CCommandIdentifier PrepareCommandForParameter(std::uint32_t parameter, CommandPurpose purpose,
                                                  const SourceLocation& here);
    void StoreIndexValues(const CCommandIdentifier& identifier);

    CHartAccessSynchron* m_deviceAccess = nullptr; // If null, no commands are sent.
    bool m_isResponseCodeAnalysisSuppressed = false;
    IVirtualMemory* m_onlineStoreDuringTransfer = nullptr; // Null if no upload or download is running.
    bool m_hasDeviceRejectedCommand = false;               // Reset when an upload or download starts.
    std::atomic<bool> m_isShuttingDown = false;

    // Keyed by command number and response code.
    std::map<std::pair<std::uint32_t, std::uint8_t>, ErrorMessageState> m_errorMessageStates;

    MessageReceiver m_messageReceiver; // Calls ShowErrorMessage() on the DTM's thread.
};
