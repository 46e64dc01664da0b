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

// The functions in this file put requests into the command worker's queue, and execute them.

bool CDTMCoreImpl::EnsureCommandWorkerFor(const CommandRequest& request)
{
    if (m_isReleasing) return false;
    if (!request.worksOffline && (m_isShuttingDown || !m_muxConnection.IsActive())) return false;
    m_commands.Start([this](const std::unique_ptr<CommandRequest>& next) { HandleCommand(*next); });
    return true;
}

bool CDTMCoreImpl::QueueCommandFront(CommandRequest request)
{
    return EnsureCommandWorkerFor(request) &&
           m_commands.PushFront(std::make_unique<CommandRequest>(std::move(request)));
}

bool CDTMCoreImpl::QueueCommandBack(CommandRequest request)
{
    return EnsureCommandWorkerFor(request) && m_commands.PushBack(std::make_unique<CommandRequest>(std::move(request)));
}

bool CDTMCoreImpl::UploadParameters(const Text& invokeId)
{
    return QueueCommandBack({.code = CommandRequestCode::UploadParameters, .text = invokeId});
}

bool CDTMCoreImpl::DownloadParameters(const Text& invokeId)
{
    return QueueCommandBack({.code = CommandRequestCode::DownloadParameters, .text = invokeId});
}

bool CDTMCoreImpl::CheckDeviceIdentity(const Text& invokeId)
{
    return QueueCommandBack({.code = CommandRequestCode::CheckDeviceIdentity, .text = invokeId});
}

void CDTMCoreImpl::CancelUpDownload(const Text& invokeId)
{
    if (m_parameterTransfer) m_parameterTransfer->Cancel(invokeId);
}

void CDTMCoreImpl::DropCommands()
{
    m_communication.End();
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
        return GetNotification().SignalFunctionFinished(request.text, false);
    case CommandRequestCode::InvokeFunction:
        // DropRequestAndReportLoss() may show an error message. Run it later on the DTM's thread, because the shutdown
        // must not wait until the user has closed the message.
        m_dtmThreadQueue->Post([this, edit = *request.edit] {
            const ComPtr<IUnknown> self = GetComObject();
            TryRun(c_anyState, [&] { m_editSession->DropRequestAndReportLoss(edit); });
        });
        return;
    case CommandRequestCode::Print:
        return request.documentation->isFinished.Set();
    case CommandRequestCode::ReadEventLog:
    case CommandRequestCode::ResetMuxDevice:
        return NotifyOnlineControlOfRejection();
    case CommandRequestCode::RefreshInstrumentList:
        --m_unfinishedRefreshCount;
        return ReportCancelled({});
    case CommandRequestCode::RunCallable:
        return request.job->Drop();
    case CommandRequestCode::MethodInteraction:
        m_deviceModel->GetOperations().ReleaseMethod();
        return GetUIManager().NotifyControl(request.progId, DtmNotification::MethodHasEnded, {});
    case CommandRequestCode::ConnectMux:
    case CommandRequestCode::StopMux:
    case CommandRequestCode::CloseConnection:
    case CommandRequestCode::ReportUnavailableChannels:
        return; // No caller waits for these commands.
    }
} catch (...) {
    LogException(Callback_GetTag());
}

void CDTMCoreImpl::HandleCommand(const CommandRequest& request)
try {
    // If the multiplexer is restarting, the command must not start before the restart is complete.
    // RefreshInstrumentList and ConnectMux wait for the restart themselves: the user can cancel a refresh during the
    // wait, and ConnectMux must count the instruments before it.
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
        return GetNotification().SignalFunctionFinished(request.text, true);
    case CommandRequestCode::InvokeFunction:
        return m_editSession->HandleRequest(*request.edit);
    case CommandRequestCode::Print:
        return HandlePrint(*request.documentation);
    case CommandRequestCode::ReadEventLog:
        return HandleReadEventLog(static_cast<std::uint8_t>(request.number));
    case CommandRequestCode::ResetMuxDevice:
        return HandleResetMuxDevice();
    case CommandRequestCode::ConnectMux:
        return HandleConnectMux();
    case CommandRequestCode::StopMux:
        return m_muxConnection.EndOptimization();
    case CommandRequestCode::CloseConnection:
        return HandleCloseConnection();
    case CommandRequestCode::RefreshInstrumentList:
        return HandleRefreshInstrumentList(request.number);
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
    // The multiplexer may still be restarting if the communication was shut down during the restart.
    if (m_communication.IsRestarting()) m_communication.WaitForRestart();
    EnableInstrumentAccess();
    // If a different multiplexer has responded, the instruments of the old multiplexer are no longer in the list. Send
    // the shorter list to the user interface, unless a refresh will do so anyway.
    const bool isOtherMultiplexer = m_communication.GetInstrumentIdentities().size() < oldInstrumentCount;
    if (isOtherMultiplexer && m_unfinishedRefreshCount == 0) ReportFinished({}, true);
}

void CDTMCoreImpl::EnableInstrumentAccess()
{
    if (m_communication.EnsureAMSMode()) return;
    ShowMessage(FdtMessageType::Exclamation, u"error_title_set_ams_mode", u"error_description_set_ams_mode");
    m_communication.SignalError(u"error_description_set_ams_mode");
}

// Shows the message on the DTM's thread. The command worker must not wait until the user has closed it.
void CDTMCoreImpl::ShowMessage(FdtMessageType type, std::u16string_view titleKey, std::u16string_view textKey)
{
    m_dtmThreadQueue->Post([=, this, title = GetLanguageText(titleKey), text = GetLanguageText(textKey)] {
        const ComPtr<IUnknown> self = GetComObject();
        if (m_communication.HasEnded()) return;
        try {
            CUserDialog(GetContainerServices()).ShowDialog(type, title, text);
        } catch (...) { // Some frames do not support dialogs.
            LogException(Callback_GetTag());
        }
    });
}

void CDTMCoreImpl::HandleCloseConnection()
{
    if (!m_multiplexer.IsConnected()) return;
    try {
        m_multiplexer.Disconnect();
    } catch (...) {
        LogException(Callback_GetTag());
        m_multiplexer.Abort();
    }
}

void CDTMCoreImpl::HandleRefreshInstrumentList(std::uint32_t refresh)
{
    const auto isCancelled = [=, this] { return refresh <= m_lastCancelledRefresh || m_communication.HasEnded(); };
    // A multiplexer cannot be identified while it is restarting. In this case, UpdateInstrumentList() waits until the
    // restart is complete, and then identifies the multiplexer.
    const bool isRestarting = m_communication.IsRestarting();
    const bool isAllowed = !isCancelled() && (isRestarting || m_communication.IsAllowedMuxConnectedCached());
    if (isCancelled()) { // No scan has started, so there is no new list.
        ReportCancelled({});
    } else if (isAllowed) {
        m_communication.UpdateInstrumentList(isCancelled, -1, this, true);
    } else {
        ReportFinished({}, false);
        m_communication.SignalError(u"mux_not_supported");
    }
    --m_unfinishedRefreshCount;
}

// Shows an error message for each child DTM whose channel does not exist, because the multiplexer has no module for it.
void CDTMCoreImpl::HandleReportUnavailableChannels()
{
    m_communication.ReadModuleConfiguration();
    for (const std::uint16_t loop : m_children.GetOccupiedChannels()) {
        if (m_muxType->IsChannelAvailable(static_cast<std::uint8_t>(loop))) continue;
        ReportMissingChannel(u"CDTMCoreImpl::HandleCommand", GetChannelName(loop + 1u), GetNotification(),
                             Callback_GetTag());
    }
}

// Runs a method of the device. The method notifies its window when it ends. If the method cannot start, DropCommand()
// notifies the window.
void CDTMCoreImpl::HandleMethodInteraction(const CommandRequest& request)
try {
    if (m_communication.HasEnded()) return DropCommand(request);
    IOperations& methods = m_deviceModel->GetOperations();
    methods.ExecuteMethodByName(request.text, request.progId);
    auto* const reset = dynamic_cast<CMethod_reset_method*>(methods.GetMethodByName(request.text));
    if (reset && reset->TakeUnfinishedRestart()) m_communication.MarkAsRestarting();
} catch (...) {
    LogException(Callback_GetTag());
    DropCommand(request);
}

// If the user cancels a scan or a method after it has restarted the multiplexer, the restart continues. The next
// command must wait until the restart is complete, because the multiplexer does not respond until then.
void CDTMCoreImpl::WaitForUnfinishedRestart()
{
    if (m_communication.IsRestarting() && m_communication.WaitForRestart()) EnableInstrumentAccess();
}

void CDTMCoreImpl::CancelMethod()
{
    if (m_deviceModel && m_deviceModel->GetOperations().IsMethodRunning())
        m_deviceModel->GetOperations().CancelMethod();
}
