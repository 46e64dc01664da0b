#include "core/DTMCoreImpl.h"

#include "DeviceModel/methods/IOperations.h"
#include "DeviceModel/methods/MethodEnvironment.h"
#include "DtmSpecific/MuxMethods.h"
#include "core/ChannelNames.h"
#include "fdt/DtmNotification.h"
#include "framework/base/LanguageSupport.h"
#include "framework/base/Logger.h"
#include "framework/frame/IDTMNotification.h"
#include "framework/frame/UIManager.h"
#include "framework/frame/UserDialog.h"

bool CDTMCoreImpl::TryStartCommandWorkerFor(const CommandRequest& request)
{
    if (m_isReleasing) return false;
    if (!request.worksOffline && (m_isShuttingDown || !m_muxConnection.IsActive())) return false;
    m_commands.Start([this](const std::unique_ptr<CommandRequest>& next) { HandleCommand(*next); });
    return true;
}

bool CDTMCoreImpl::QueueCommandFront(CommandRequest request)
{
    return TryStartCommandWorkerFor(request) &&
           m_commands.PushFront(std::make_unique<CommandRequest>(std::move(request)));
}

bool CDTMCoreImpl::QueueCommandBack(CommandRequest request)
{
    return TryStartCommandWorkerFor(request) &&
           m_commands.PushBack(std::make_unique<CommandRequest>(std::move(request)));
}

bool CDTMCoreImpl::UploadParameters(const Text& invokeId)
{
    return QueueCommandBack({.code = CommandRequestCode::UploadParameters, .methodNameOrInvokeId = invokeId});
}

bool CDTMCoreImpl::DownloadParameters(const Text& invokeId)
{
    return QueueCommandBack({.code = CommandRequestCode::DownloadParameters, .methodNameOrInvokeId = invokeId});
}

bool CDTMCoreImpl::CheckDeviceIdentity(const Text& invokeId)
{
    return QueueCommandBack({.code = CommandRequestCode::CheckDeviceIdentity, .methodNameOrInvokeId = invokeId});
}

void CDTMCoreImpl::CancelUpDownload(const Text& invokeId)
{
    if (m_parameterTransfer) m_parameterTransfer->Cancel(invokeId);
}

void CDTMCoreImpl::CancelOnlineCommands()
{
    m_communication.BeginShutdown();
    if (m_deviceModel) m_deviceModel->GetCommunicationService().SetIsShuttingDown(true);
    for (const auto& request : m_commands.TakeIf([](const auto& each) { return !each->worksOffline; }))
        DropCommand(*request);
}

void CDTMCoreImpl::DropCommand(const CommandRequest& request)
try {
    switch (request.code) {
    case CommandRequestCode::UploadParameters:
    case CommandRequestCode::DownloadParameters:
        return m_parameterTransfer->DropTransferRequest(request);
    case CommandRequestCode::CheckDeviceIdentity:
        return GetNotification().SignalFunctionFinished(request.methodNameOrInvokeId, false);
    case CommandRequestCode::InvokeFunction:
        // DropRequestAndReportLoss() may show an error message. Post the call, so that the shutdown does not have to
        // wait for the user to close the message.
        m_dtmThreadQueue->Post([this, edit = *request.editRequest] {
            const ComPtr<IUnknown> self = GetComObject();
            TryRun(c_anyState, [&] { m_editSession->DropRequestAndReportLoss(edit); });
        });
        return;
    case CommandRequestCode::Print:
        return request.documentation->isFinished.Set();
    case CommandRequestCode::ReadEventLog:
    case CommandRequestCode::ResetMuxDevice:
        return NotifyEventLogViewOfRejection();
    case CommandRequestCode::RefreshInstrumentList:
        --m_unfinishedRefreshCount;
        return ReportCancelled({});
    case CommandRequestCode::RunCallable:
        return request.job->Drop();
    case CommandRequestCode::MethodInteraction:
        m_deviceModel->GetOperations().ReleaseReservation();
        return GetUIManager().NotifyControl(request.methodControlProgId, DtmNotification::MethodHasEnded, {});
    case CommandRequestCode::ConnectMux:
    case CommandRequestCode::StopMux:
    case CommandRequestCode::CloseConnection:
    case CommandRequestCode::ReportUnavailableChannels:
        return; // Nobody waits for these commands, so there is nobody to notify.
    }
} catch (...) {
    LogException(Callback_GetTag());
}

void CDTMCoreImpl::HandleCommand(const CommandRequest& request)
try {
    // The multiplexer does not respond during a restart, so most requests wait here. Two requests do their own waiting:
    // RefreshInstrumentList lets the user cancel the wait, and ConnectMux must count the instruments first.
    const bool waitsByItself =
        request.code == CommandRequestCode::RefreshInstrumentList || request.code == CommandRequestCode::ConnectMux;
    if (!waitsByItself && !request.worksOffline) WaitForUnfinishedRestart();
    switch (request.code) {
    case CommandRequestCode::UploadParameters:
        return m_parameterTransfer->Upload(request);
    case CommandRequestCode::DownloadParameters:
        return m_parameterTransfer->Download(request);
    case CommandRequestCode::CheckDeviceIdentity:
        m_identityCheck->CheckIdentity(true);
        return GetNotification().SignalFunctionFinished(request.methodNameOrInvokeId, true);
    case CommandRequestCode::InvokeFunction:
        return m_editSession->HandleRequest(*request.editRequest);
    case CommandRequestCode::Print:
        return HandlePrint(*request.documentation);
    case CommandRequestCode::ReadEventLog:
        return HandleReadEventLog(static_cast<std::uint8_t>(request.refreshOrEventNumber));
    case CommandRequestCode::ResetMuxDevice:
        return HandleResetMuxDevice();
    case CommandRequestCode::ConnectMux:
        return HandleConnectMux();
    case CommandRequestCode::StopMux:
        return m_muxConnection.EndOptimization();
    case CommandRequestCode::CloseConnection:
        return HandleCloseConnection();
    case CommandRequestCode::RefreshInstrumentList:
        return HandleRefreshInstrumentList(request.refreshOrEventNumber);
    case CommandRequestCode::RunCallable:
        return request.job->Execute();
    case CommandRequestCode::ReportUnavailableChannels:
        return HandleReportUnavailableChannels();
    case CommandRequestCode::MethodInteraction:
        return HandleMethodInteraction(request);
    }
} catch (...) {
    LogException(Callback_GetTag());
}

void CDTMCoreImpl::HandleConnectMux()
{
    m_muxConnection.BeginOptimization();
    const std::size_t oldInstrumentCount = m_communication.GetInstrumentIdentities().size();
    if (m_communication.IsRestarting()) m_communication.WaitForRestart();
    SwitchToAMSMode();
    // The calls above clear the instrument list if they find a different multiplexer.
    const bool isOtherMultiplexer = m_communication.GetInstrumentIdentities().size() < oldInstrumentCount;
    // Show the cleared list to the user, unless a queued refresh will send a new list anyway.
    if (isOtherMultiplexer && m_unfinishedRefreshCount == 0) ReportFinished({}, true);
}

void CDTMCoreImpl::SwitchToAMSMode()
{
    if (m_communication.EnsureAMSMode()) return;
    ShowMessage(FdtMessageType::Exclamation, u"error_title_set_ams_mode", u"error_description_set_ams_mode");
    m_communication.SignalError(u"error_description_set_ams_mode");
}

// Shows a message on the DTM's thread, without blocking the caller.
void CDTMCoreImpl::ShowMessage(FdtMessageType type, std::u16string_view titleKey, std::u16string_view textKey)
{
    m_dtmThreadQueue->Post([=, this, title = GetLanguageText(titleKey), text = GetLanguageText(textKey)] {
        const ComPtr<IUnknown> self = GetComObject();
        if (m_communication.IsShuttingDown()) return;
        try {
            CUserDialog(GetContainerServices()).ShowDialog(type, title, text);
        } catch (...) { // Some frame applications do not support dialogs.
            LogException(Callback_GetTag());
        }
    });
}

void CDTMCoreImpl::HandleCloseConnection()
{
    if (!m_muxHartAccess.IsConnected()) return;
    try {
        m_muxHartAccess.Disconnect();
    } catch (...) {
        LogException(Callback_GetTag());
        m_muxHartAccess.Abort();
    }
}

void CDTMCoreImpl::HandleRefreshInstrumentList(std::uint32_t refreshNumber)
{
    const auto isCancelled = [=, this] {
        return refreshNumber <= m_latestCancelledRefreshNumber || m_communication.IsShuttingDown();
    };
    // During a restart, skip the identity check. UpdateInstrumentList() checks the identity after the restart.
    const bool isRestarting = m_communication.IsRestarting();
    const bool isAllowed = !isCancelled() && (isRestarting || m_communication.IsAllowedMuxConnectedCached());
    if (isCancelled()) { // There was no scan, so there is no new instrument list to send.
        ReportCancelled({});
    } else if (isAllowed) {
        m_communication.UpdateInstrumentList(isCancelled, -1, this, true);
    } else {
        ReportFinished({}, false);
        m_communication.SignalError(u"mux_not_supported");
    }
    --m_unfinishedRefreshCount;
}

// Shows an error for each child DTM whose channel belongs to a module that is not installed.
void CDTMCoreImpl::HandleReportUnavailableChannels()
{
    m_communication.ReadModuleConfiguration();
    for (const std::uint16_t loop : m_children.GetOccupiedChannels()) {
        if (m_muxType->IsChannelAvailable(static_cast<std::uint8_t>(loop))) continue;
        ReportMissingChannel(u"CDTMCoreImpl::HandleCommand", GetChannelName(loop + 1u), GetNotification(),
                             Callback_GetTag());
    }
}

void CDTMCoreImpl::HandleMethodInteraction(const CommandRequest& request)
try {
    if (m_communication.IsShuttingDown()) return DropCommand(request);
    IOperations& methods = m_deviceModel->GetOperations();
    methods.ExecuteMethodByName(request.methodNameOrInvokeId, request.methodControlProgId);
    auto* const reset = dynamic_cast<CMethod_reset_method*>(methods.GetMethodByName(request.methodNameOrInvokeId));
    if (reset && reset->TestAndClearUnfinishedRestart()) m_communication.MarkAsRestarting();
} catch (...) {
    LogException(Callback_GetTag());
    DropCommand(request); // Notifies the user interface, which is waiting for the device method to end.
}

// If the multiplexer is still restarting after a cancelled scan or device method, waits for the restart to finish.
void CDTMCoreImpl::WaitForUnfinishedRestart()
{
    if (m_communication.IsRestarting() && m_communication.WaitForRestart()) SwitchToAMSMode();
}

void CDTMCoreImpl::CancelMethod()
{
    if (m_deviceModel && m_deviceModel->GetOperations().IsMethodRunning())
        m_deviceModel->GetOperations().CancelMethod();
}
