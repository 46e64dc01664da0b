/*
 * Exchanges HART commands with the device and evaluates the answers. For a parameter, the command
 * is looked up and its array indexes are stored before the request is built. ExecuteCommand then
 * repeats the exchange while the device is busy and analyses the final status, which can send one
 * more command and post a message to the user. ExecuteCommandData makes a single attempt and
 * leaves the status to its caller. Between BeginDataSetTransfer and EndDataSetTransfer, the device
 * status is also written to the online store, and rejected commands are remembered for the result.
 */
#include "DeviceModel/commands/HARTCommunicationService.h"

#include "DeviceModel/BaseLibraryInterfaces.h"
#include "DeviceModel/ICommonServices.h"
#include "DeviceModel/IDeviceModelLogger.h"
#include "DeviceModel/INameLookup.h"
#include "DeviceModel/commands/AutoHARTAccessRelease.h"
#include "DeviceModel/commands/CommandIdentifierHelper.h"
#include "DeviceModel/commands/HARTCommand.h"
#include "DeviceModel/commands/HARTTransaction.h"
#include "DeviceModel/commands/ParameterRequest.h"
#include "DeviceModel/parameters/IParameterBufferAdministration.h"
#include "DeviceModel/parameters/PrimitiveParameter.h"
#include "common/HartProtocol.h"
#include "fdt/DtmNotification.h"
#include "framework/DTMBase.h"
#include "framework/IDTMStatus.h"
#include "framework/base/LanguageSupport.h"
#include "framework/base/Logger.h"
#include "framework/communication/HartAccessSynchron.h"
#include "framework/frame/IDTMNotification.h"
#include "framework/frame/UIManager.h"
#include "framework/frame/UserDialog.h"
#include "platform/Clock.h"
#include "platform/Format.h"
#include "platform/Numbers.h"
#include "platform/Xml.h"

using namespace std::chrono_literals;

namespace {
constexpr std::uint32_t c_deviceStatusParameterId = 0; // CStandardHartParameterInitializer creates this parameter.
} // namespace

CHARTCommunicationService::CHARTCommunicationService(IParameters& parameters, CDTMBase& dtm, ICommonServices& services)
    : CCommunicationService(parameters, dtm, services, true)
{
}

void CHARTCommunicationService::SetBaseLibraryInterfaces(CBaseLibraryInterfaces& deviceAccess)
{
    // Interfaces of another type leave the current access object unchanged. While it is null,
    // ExchangeCommand returns an empty response and does not touch the status.
    if (const auto* const hart = dynamic_cast<CHartBaseLibraryInterfaces*>(&deviceAccess))
        m_deviceAccess = hart->GetHartAccessSynchron();
}

void CHARTCommunicationService::HandleCommunicationRequest(const ParameterRequest& request)
{
    if (request.kind != ParameterRequest::Kind::ExecuteCommand)
        return CCommunicationService::HandleCommunicationRequest(request);
    CCommandIdentifierHelper wanted;
    wanted.ParseCommandIdentifier(request.commandXml);
    // Runs the bare command: no actions are executed before or after it, and there are no index
    // values to store.
    ExecuteCommand({.command = wanted.GetCommandNumber(), .transaction = wanted.GetCommandTransaction()});
}

void CHARTCommunicationService::SetIsShuttingDown(bool isShuttingDown)
{
    // ShowErrorMessage tests this flag when its turn comes, so messages that are still queued at
    // shutdown are not opened.
    m_isShuttingDown = isShuttingDown;
    if (isShuttingDown) return;

    // Show every message again when communication restarts, because a different user may be logged in by then.
    for (auto& [key, messageState] : m_errorMessageStates)
        messageState.isReported = false;
}

void CHARTCommunicationService::BeginDataSetTransfer(IVirtualMemory& onlineStore)
{
    // Just the address is kept, so the store must exist until EndDataSetTransfer is called.
    m_onlineStoreDuringTransfer = &onlineStore;
    m_hasDeviceRejectedCommand = false;
}

bool CHARTCommunicationService::EndDataSetTransfer()
{
    m_onlineStoreDuringTransfer = nullptr;
    return !m_hasDeviceRejectedCommand;
}

// A command that the device does not know is not a rejection, so it does not make a transfer fail.
// This exception applies to command responses; without isCommandResponse, the same code counts as
// rejected. Busy also counts if it is still the result after the last retry.
static bool IsRejected(const HARTStatus& status)
{
    const bool isUnknown = status.isCommandResponse && status.responseCode == HartResponse::UnknownCommand;
    return status.responseCode != HartResponse::Success && !isUnknown;
}

void CHARTCommunicationService::ExecuteReadCommand(const CCommandIdentifier& identifier)
{
    ExecutePossiblePreReadActions(identifier);
    ExecuteCommand(identifier);
    // The returned status is not evaluated, so these actions also run after a rejected read. An
    // exception skips them.
    ExecutePostReadActions(identifier);
}

void CHARTCommunicationService::ExecuteWriteCommand(const CCommandIdentifier& identifier)
{
    ExecutePreWriteActions(identifier);
    const HARTStatus status = ExecuteCommand(identifier);
    // Without a confirmed success from the device itself, the data is not marked as modified and
    // the post-write actions do not run.
    if (!status.isCommandResponse || status.responseCode != HartResponse::Success) return;
    m_dtm.GetStatus().SetIsModifiedInDevice(true);
    ExecutePostWriteActions(identifier);
}

CCommandIdentifier CHARTCommunicationService::GetCommandIdentifierForParameterRead(std::uint32_t parameter)
{
    return PrepareCommandForParameter(parameter, CommandPurpose::Read,
                                      u"CHARTCommunicationService::GetCommandIdentifierForParameterRead");
}

CCommandIdentifier CHARTCommunicationService::GetCommandIdentifierForParameterWrite(std::uint32_t parameter)
{
    // If no write command is found, this throws before the user's changes are applied.
    CCommandIdentifier identifier = PrepareCommandForParameter(
        parameter, CommandPurpose::Write, u"CHARTCommunicationService::GetCommandIdentifierForParameterWrite");
    // Apply the user's changes now, because requests contain only applied values.
    GetActiveStore().GetBufferAdministration().ApplyBeforeImage();
    return identifier;
}

CCommandIdentifier CHARTCommunicationService::PrepareCommandForParameter(std::uint32_t parameter,
                                                                         CommandPurpose purpose,
                                                                         const SourceLocation& here)
try {
    CCommandIdentifier identifier = GetCommandSelector().GetCommandIdentifierForParameter(parameter, purpose);
    StoreIndexValues(identifier);
    return identifier;
} catch (...) {
    const CBaseException error = GetCaughtException(here);
    const auto* const pattern = purpose == CommandPurpose::Read ? u"\nCan't find an identifier to read parameter: %s"
                                                                : u"\nCan't find an identifier to write parameter: %s.";
    GetLogger().Log(LogLevel::Error, {}, error.GetLocation(), error.GetErrorText(),
                    error.GetDetailText() + Format(pattern, m_services.GetNameLookup().GetNameForID(parameter)));
    // Throw the converted exception instead of using a plain rethrow, so that callers get a
    // CBaseException whatever was caught.
    throw error;
}

void CHARTCommunicationService::StoreIndexValues(const CCommandIdentifier& identifier)
{
    for (const auto& [parameter, index] : identifier.indexParameterValues) {
        CValueWrapper& value = GetActiveStore().GetPrimitiveParameter(parameter).GetValueWrapper();
        switch (value.GetSize()) {
        case 1:
            value.SetUInt8(static_cast<std::uint8_t>(index));
            break;
        case 2:
            value.SetUInt16(static_cast<std::uint16_t>(index));
            break;
        case 3:
        case 4:
            value.SetUInt32(index);
            break;
        default:
            // This continues the loop and does not just leave the switch, so SetData is skipped
            // for sizes other than 1 to 4. The span below relies on that, because it has four
            // bytes.
            continue;
        }
        // The setters above sometimes change only the working copy, but requests contain the applied value. SetData()
        // changes both.
        const std::uint8_t bytes[] = {static_cast<std::uint8_t>(index), static_cast<std::uint8_t>(index >> 8),
                                      static_cast<std::uint8_t>(index >> 16), static_cast<std::uint8_t>(index >> 24)};
        // The bytes start with the least significant one and are cut to the value's size: index
        // 258 in a 2-byte value is stored as 2, 1.
        value.SetData(std::span(bytes).first(value.GetSize()));
    }
}

// Makes one attempt, and leaves retries and the evaluation of the response code to the callers.
// The response is returned as text in addition to being stored in the parameters.
Text CHARTCommunicationService::ExchangeCommand(const CCommandIdentifier& identifier, HARTStatus& status,
                                                std::chrono::milliseconds timeout)
{
    if (!m_deviceAccess) return {};
    const auto log = [this](std::u16string_view message) {
        m_services.GetDeviceModelLogger().Log(ModelLogLevel::Trace, message, {});
    };
    const Text request = GetCommandAssembler().GetRequestData(identifier.command, identifier.transaction);
    CAutoHARTAccessRelease access(*m_deviceAccess, timeout);
    if (!m_deviceAccess->IsConnected()) m_deviceAccess->ConnectWithStoredData();
    log(Format(u"Sending cmd %u, request: %s", identifier.command, request));
    // The command number is passed as one byte, so it must not exceed 255.
    Text response = m_deviceAccess->DataExchange(static_cast<std::uint8_t>(identifier.command), status, request);
    // Release the access before the response is logged and stored, because these steps do not need
    // the device.
    access.Release();
    log(status.responseCode == HartResponse::Success
            ? Format(u"Cmd %u ok. response: %s", identifier.command, response)
            : Format(u"Cmd %u error. response code: %u", identifier.command, status.responseCode));

    // The device status is stored even if the command was rejected, so it does not depend on the
    // response code below.
    GetActiveStore().WriteParameterData(c_deviceStatusParameterId, {&status.deviceStatus, 1});
    if (m_onlineStoreDuringTransfer)
        m_onlineStoreDuringTransfer->WriteParameterData(c_deviceStatusParameterId, {&status.deviceStatus, 1});
    // A rejected or empty response leaves the stored values alone here. If a response is too short
    // during a transfer, the old values of the data set are kept, because zeros would look like
    // real values from the device. Outside a transfer, the missing bytes are filled with zeros.
    if (status.responseCode == HartResponse::Success && !response.empty())
        GetCommandAssembler().AnalyseHexStringByteArray(
            response, identifier, m_onlineStoreDuringTransfer,
            m_onlineStoreDuringTransfer ? ShortResponsePolicy::KeepOldValue : ShortResponsePolicy::FillWithZeros);
    return response;
}

HARTStatus CHARTCommunicationService::ExchangeCommandWithRetries(const CCommandIdentifier& identifier)
{
    constexpr int c_retries = 11;
    const auto log = [&](ModelLogLevel level, std::u16string_view pattern) {
        m_services.GetDeviceModelLogger().Log(level, Format(pattern, identifier.command, identifier.transaction), {});
    };
    // The counter starts at 0 for the first attempt, so with 11 retries the command is sent up to
    // 12 times, with 11 pauses of 200 ms (2.2 seconds) in between.
    for (int retry = 0;; ++retry) {
        HARTStatus status;
        ExchangeCommand(identifier, status, 10s);
        const bool isBusy = status.isCommandResponse && status.responseCode == HartResponse::Busy;
        // Busy counts as a rejection at the last attempt. Before that, the next attempt may still
        // deliver the values, so they are not invalidated yet.
        const bool isRejected = status.responseCode != HartResponse::Success && (!isBusy || retry == c_retries);
        // If the device rejects the command, mark the response parameters as unavailable. Do not do this during an
        // upload or download, because it would mark values of the data set as unavailable.
        if (isRejected && !m_onlineStoreDuringTransfer) GetCommandAssembler().InvalidateResponseParameters(identifier);
        if (!isBusy) {
            if (retry > 0 && status.responseCode == HartResponse::Success)
                log(ModelLogLevel::Warning, u"HART Command %d, Transaction %d: Retry of communication successful.");
            return status;
        }
        if (retry == c_retries) {
            const Text pattern = GetLanguageText(u"COMMUNICATION_HART_RETRIES_EXCEEDED");
            m_dtm.GetNotification().SignalError(Format(pattern, identifier.command, identifier.transaction));
            log(ModelLogLevel::Error, pattern);
            return status;
        }
        log(ModelLogLevel::Warning,
            u"HART Command %d, Transaction %d failed because the device is busy. Retry to communicate.");
        Clock::Sleep(200ms);
    }
}

HARTStatus CHARTCommunicationService::ExecuteCommand(const CCommandIdentifier& identifier)
{
    HARTStatus status;
    try {
        m_dtm.GetStatus().SetIsCommunicating(true);
        status = ExchangeCommandWithRetries(identifier);
    } catch (...) {
        const CBaseException error = GetCaughtException(u"CHARTCommunicationService::ExecuteCommand");
        GetLogger().Log(LogLevel::Error, {}, error.GetLocation(), error.GetErrorText(), error.GetDetailText());
        // The requested values will not arrive after this error, so allow them to be requested
        // again.
        GetCommunicationOptimizer().Clear();
        m_dtm.GetStatus().SetIsCommunicating(false);
        m_dtm.GetNotification().SignalError(GetLanguageText(u"COMMUNICATION_SERVICE_ERROR_COMM_SYNC"));
        throw error;
    }
    // Reset the status before the analysis, because the analysis can call ExecuteCommand again,
    // which sets and resets it for its own exchange.
    m_dtm.GetStatus().SetIsCommunicating(false);
    // Includes the old flag, so that one rejection is remembered until the next transfer begins: a
    // rejected command followed by a successful one still makes EndDataSetTransfer return false.
    const bool isRejected = m_hasDeviceRejectedCommand || IsRejected(status);
    AnalyseDataExchangeStatus(status, identifier);

    // AnalyseDataExchangeStatus may have sent another command and changed the flag. That command must not decide
    // whether the upload or download fails, so restore the flag.
    m_hasDeviceRejectedCommand = isRejected;
    return status;
}

// Sends the command once and waits for a shorter time than ExecuteCommand. A busy device is not
// asked again, and the caller sees this in `status`.
Text CHARTCommunicationService::ExecuteCommandData(const CCommandIdentifier& identifier, HARTStatus& status)
{
    Text response;
    try {
        m_dtm.GetStatus().SetIsCommunicating(true);
        response = ExchangeCommand(identifier, status, 5s);
    } catch (...) {
        const CBaseException error = GetCaughtException(u"CHARTCommunicationService::ExecuteCommandData");
        m_services.GetDeviceModelLogger().Log(ModelLogLevel::Error, u"Error reading from device.",
                                              Format(u"Error during execution of command %u; transaction %u",
                                                     identifier.command, identifier.transaction));
        // This call does not return, so the code after the try block runs only if the exchange did
        // not throw.
        SignalSyncronizerCommunicationError(error);
    }
    m_dtm.GetStatus().SetIsCommunicating(false);
    return response;
}

// The function try block logs errors of the analysis and ends them here, so ExecuteCommand can
// still return the status of an exchange that has already taken place.
void CHARTCommunicationService::AnalyseDataExchangeStatus(const HARTStatus& status,
                                                          const CCommandIdentifier& identifier) noexcept
try {
    // Some devices always set MoreStatusAvailable. Ignore the flag after ReadAdditionalStatus to avoid an endless loop.
    const bool hasMoreStatus = status.deviceStatus & HartDeviceStatus::MoreStatusAvailable;
    // The additional command is sent only if the assembler knows it. It passes through this
    // function as well, so its response code is analysed before the one of `identifier`.
    if (hasMoreStatus && identifier.command != HartCommand::ReadAdditionalStatus &&
        GetCommandAssembler().GetCommand(HartCommand::ReadAdditionalStatus))
        ExecuteCommand({.command = HartCommand::ReadAdditionalStatus});

    // Such codes do not come from the command's response. They are reported to the user interfaces
    // here, and AnalyseResponseCode ignores them.
    if (!status.isCommandResponse && status.responseCode != 0)
        m_dtm.GetUIManager().NotifyAllControls(DtmNotification::CommunicationError, NumberToText(status.responseCode));
    if (!m_isResponseCodeAnalysisSuppressed) AnalyseResponseCode(status, identifier);
} catch (...) {
    LogException({});
}

// Describes a response code as an XML document for the user interfaces.
static Text BuildResponseCodeInfo(const CCommandIdentifier& identifier, const CHARTResponseCode& code,
                                  std::u16string_view description)
{
    const XmlNode information = XmlNode::CreateElement(u"ResponseCodeInfo");
    information.SetAttribute(u"commandNumber", NumberToText(identifier.command));
    information.SetAttribute(u"commandTransaction", NumberToText(identifier.transaction));
    information.SetAttribute(u"responseCode", NumberToText(code.GetCode()));
    information.SetAttribute(u"responseCodeType", NumberToText(static_cast<std::int32_t>(code.GetResponseCodeType())));
    information.SetAttribute(u"responseCodeDescription", description);
    information.SetAttribute(u"responseCodeHelp", {});
    return information.ToXml();
}

void CHARTCommunicationService::AnalyseResponseCode(const HARTStatus& status, const CCommandIdentifier& identifier)
{
    if (!status.isCommandResponse) return;
    // After a success, the next failure of this command is news again, so its messages may be
    // shown once more, whatever their response code. This comes before the lookups below, so it
    // also works for commands without a definition.
    if (status.responseCode == HartResponse::Success)
        for (auto& [key, messageState] : m_errorMessageStates)
            if (key.first == identifier.command) messageState.isReported = false;
    const auto* const command = dynamic_cast<const CHARTCommand*>(GetCommandAssembler().GetCommand(identifier.command));
    if (!command) return;
    const auto* const transaction =
        dynamic_cast<const CHARTTransaction*>(command->GetTransaction(identifier.transaction));
    if (!transaction) return;

    IDeviceModelLogger& log = m_services.GetDeviceModelLogger();
    const CHARTResponseCode* code = transaction->GetResponseCode(status.responseCode);
    if (!code) code = command->FindResponseCode(status.responseCode);
    // A code without a definition has no text to show, so it is logged and the user interfaces are
    // not notified.
    if (!code)
        return log.Log(ModelLogLevel::Warning, u"Unknown response code received",
                       Format(u"No response code defined for Command %d Transaction %d. Command response was: %d",
                              identifier.command, identifier.transaction, status.responseCode));

    const Text description = GetLanguageText(code->GetTextKey());
    m_dtm.GetUIManager().NotifyAllControls(DtmNotification::ResponseCodeReceived,
                                           BuildResponseCodeInfo(identifier, *code, description));
    // The user interfaces are notified of a success too, but the message and the log entry below
    // are for failures.
    if (status.responseCode == HartResponse::Success) return;

    // Shared, because the posted handler uses the text after this function has returned.
    const auto message = std::make_shared<const Text>(
        Format(GetLanguageText(u"HART_COMMUNICATION_SERVICE_RESPONSE_CODE_MESSAGE"), identifier.command,
               identifier.transaction, status.responseCode, description));
    const ResponseCodeType type = code->GetResponseCodeType();
    const bool isShown = type >= ResponseCodeType::FirstShownToUser && type <= ResponseCodeType::LastShownToUser;
    // ExchangeCommandWithRetries has already signalled Busy to the user after the last retry. The
    // handler that PostErrorMessage posts refers to the map entry, so the entry must not be
    // removed while a message is pending.
    if (isShown && status.responseCode != HartResponse::Busy)
        PostErrorMessage(m_errorMessageStates[{identifier.command, status.responseCode}], message);
    log.Log(ModelLogLevel::Trace, *message, {});
}

// Does not wait for the user to close the message, so that communication can continue.
void CHARTCommunicationService::PostErrorMessage(ErrorMessageState& messageState,
                                                 const std::shared_ptr<const Text>& message)
{
    const bool isOpen = !messageState.message.expired();
    // exchange() sets the flag even if the message is still open. Two failures in a row therefore
    // post one message. If a success comes between them, the second failure posts a new message,
    // unless the first one is still open.
    if (messageState.isReported.exchange(true) || isOpen) return;
    messageState.message = message;
    // The handler's copy of `message` keeps the text alive until the handler is destroyed. The
    // state does not own the text, so `expired()` tells whether the message is still queued or
    // open.
    m_messageReceiver.Post([this, &messageState, message] { ShowErrorMessage(messageState, *message); });
}

void CHARTCommunicationService::ShowErrorMessage(ErrorMessageState& messageState, const Text& message)
try {
    if (m_isShuttingDown) {
        // The user has not seen this message, so it must not count as reported.
        messageState.isReported = false;
        return;
    }
    // The user may close the DTM while the message is open, so keep the DTM alive.
    const ComPtr<IUnknown> dtm = m_dtm.GetComObject();
    CUserDialog(m_dtm.GetContainerServices())
        .ShowDialog(FdtMessageType::Stop, GetLanguageText(u"RESPONSE_CODE"), message);
} catch (...) { // The frame application may not support dialogs.
    LogException({});
}
