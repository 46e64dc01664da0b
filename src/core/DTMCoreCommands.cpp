#include "core/DTMCoreImpl.h"

#include "core/ChannelNames.h"
#include "framework/base/LanguageSupport.h"
#include "framework/base/Logger.h"
#include "framework/frame/IDTMNotification.h"
#include "framework/frame/UserDialog.h"

// What runs on the command worker.

std::unique_ptr<CommandRequest> CDTMCoreImpl::Request(CommandRequestCode code)
{
    return std::make_unique<CommandRequest>(CommandRequest{code});
}

bool CDTMCoreImpl::StartWorker()
{
    if (m_isReleasing || m_isShuttingDown || !m_provider.IsActive()) return false;
    m_commands.Start([this](const std::unique_ptr<CommandRequest>& request) { HandleCommand(*request); });
    return true;
}

void CDTMCoreImpl::FlushCommands()
{
    if (m_deviceModel) m_deviceModel->GetCommunicationService().SetIsEnding(true);
    m_commands.RemoveIf([](const auto&) { return true; });
}

void CDTMCoreImpl::HandleCommand(const CommandRequest& request)
try {
    switch (request.code) {
    case CommandRequestCode::ConnectMux:
        return ConnectMux();
    case CommandRequestCode::StopMux:
        return m_provider.EndOptimization();
    case CommandRequestCode::CloseConnection:
        return CloseConnection();
    case CommandRequestCode::RefreshInstrumentList:
        return RebuildInstrumentList(request.refresh);
    case CommandRequestCode::RunCallable:
        return request.job->Execute();
    case CommandRequestCode::ReportUnavailableChannels:
        return ReportUnavailableChannels();
    }
} catch (...) {
    ReportException(Callback_GetTag());
}

void CDTMCoreImpl::ConnectMux()
{
    m_provider.BeginOptimization();
    if (m_communication.EnsureAMSMode()) return;
    if (m_isShuttingDown || !m_provider.IsActive()) return; // Nobody needs to know any more.
    const Text message = GetLanguageText(u"error_description_set_ams_mode");
    try {
        CUserDialog(GetContainerServices())
            .ShowDialog(FdtMessageType::Exclamation, GetLanguageText(u"error_title_set_ams_mode"), message);
    } catch (...) { // A frame without dialogs.
        ReportException(Callback_GetTag());
    }
    GetNotification().SignalError(message);
}

void CDTMCoreImpl::CloseConnection()
{
    if (!m_multiplexer.IsConnected()) return;
    try {
        m_multiplexer.Disconnect();
    } catch (...) {
        ReportException(Callback_GetTag());
        m_multiplexer.Abort();
    }
}

void CDTMCoreImpl::RebuildInstrumentList(std::uint32_t refresh)
{
    const auto isCancelled = [=, this] { return refresh <= m_cancelledRefresh; };
    if (isCancelled()) return ReportCancelled({}); // A newer one may have run before it.
    if (m_communication.IsAllowedMuxConnectedCached())
        return m_communication.UpdateInstrumentList(isCancelled, -1, this, true);
    const Text message = GetLanguageText(u"mux_not_supported");
    ReportFinished(message, false);
    GetNotification().SignalError(message);
}

// A child may sit where the multiplexer has no module.
void CDTMCoreImpl::ReportUnavailableChannels()
{
    m_communication.ReadModuleConfiguration();
    for (const std::uint16_t loop : m_children.GetOccupiedChannels()) {
        if (m_model->IsChannelAvailable(static_cast<std::uint8_t>(loop))) continue;
        ReportMissingChannel(u"CDTMCoreImpl::HandleCommand", GetChannelName(loop + 1u), GetNotification(),
                             Callback_GetTag());
    }
}
