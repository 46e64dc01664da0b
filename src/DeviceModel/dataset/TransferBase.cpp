/*
 * Runs an upload or download in three nested layers. TransferWithAudit writes the audit events,
 * TransferAndSave checks the connected device and requests the save, and TransferDataSet calls the
 * hooks of the derived service between opening and closing the communication. Cancel only sets
 * `m_isCancelled`; RunSteps tests it before each step, and TransferWithAudit clears it when it
 * ends. Exceptions from the transfer steps become the result false.
 */
#include "DeviceModel/dataset/TransferBase.h"

#include "DeviceModel/ICommonServices.h"
#include "DeviceModel/IDeviceModel.h"
#include "DeviceModel/IDeviceModelLogger.h"
#include "DeviceModel/commands/ICommunication.h"
#include "DeviceModel/commands/IIdentificationService.h"
#include "DeviceModel/dataset/AuditTrailEvent.h"
#include "DeviceModel/dataset/AuditTransaction.h"
#include "DeviceModel/parameters/ScopedStoreSelection.h"
#include "framework/IDTMStatus.h"
#include "framework/base/LanguageSupport.h"
#include "framework/frame/IDTMNotification.h"
#include "platform/Clock.h"

using namespace std::chrono_literals;

template <typename Service>
void CTransferBase<Service>::Cancel(const Text& invokeId)
{
    // Store the id before the flag, so that a thread that sees the cancellation can already read
    // the id that came with it.
    SetInvokeId(invokeId);
    m_isCancelled = true;
}

template <typename Service>
void CTransferBase<Service>::SetInvokeId(const Text& invokeId)
{
    const std::scoped_lock lock(m_invokeIdMutex);
    m_invokeId = invokeId;
}

template <typename Service>
Text CTransferBase<Service>::GetInvokeId() const
{
    // The copy is made under the lock, so a caller cannot read the text while SetInvokeId is
    // changing it.
    const std::scoped_lock lock(m_invokeIdMutex);
    return m_invokeId;
}

template <typename Service>
void CTransferBase<Service>::ReportProgress(std::int32_t percent) const
{
    m_environment.notification.SignalProgress(GetLanguageText(m_texts.progressTitleKey),
                                              static_cast<std::int16_t>(percent), percent != 100);
}

// Runs the transfer, and records its start and result in the audit trail. Throws CBaseException if an audit trail event
// cannot be created.
template <typename Service>
bool CTransferBase<Service>::TransferWithAudit(bool& aborted)
try {
    aborted = false;
    ReportProgress(0);
    const AuditTransaction transaction(m_environment.audit);
    const auto logAuditEvent = [&](std::u16string_view text) {
        if (!transaction.IsOpen()) return;
        CAuditTrailEvent event;
        event.InitFunctionEvent(text);
        m_environment.audit.LogEvent(event.GetXML());
    };
    logAuditEvent(m_texts.startedEventText);
    const bool hasSucceeded = TransferAndSave(aborted);
    // The cancellation flag must still be set here, because it selects between the aborted and the
    // failed event. It is cleared afterwards, so that the next transfer does not stop before its
    // first step.
    logAuditEvent(hasSucceeded    ? m_texts.finishedEventText
                  : m_isCancelled ? m_texts.abortedEventText
                                  : m_texts.failedEventText);
    m_isCancelled = false;
    return hasSucceeded;
} catch (...) {
    // Closes the progress display, which would otherwise stay open after an exception.
    ReportProgress(100);
    m_isCancelled = false;
    throw;
}

template <typename Service>
bool CTransferBase<Service>::TransferAndSave(bool& aborted)
{
    // With the wrong device, no hook is called and no save is requested, so the data set stays as
    // it is.
    if (!m_environment.identification.IsExpectedDeviceTypeConnected()) {
        ReportProgress(100);
        m_environment.notification.SignalError(GetLanguageText(u"ERROR_CONNECTED_DEVICE"));
        return false;
    }
    const bool hasSucceeded = TransferDataSet(aborted);
    ReportProgress(100);
    if (hasSucceeded) m_environment.dtmStatus.SetDataSetState(FdtDataSetState::AllDataLoaded);
    RequestDataSetSave(aborted);
    return hasSucceeded;
}

template <typename Service>
bool CTransferBase<Service>::TransferDataSet(bool& aborted)
{
    Clock::Sleep(20ms); // Without this pause, the frame application may not show its progress display.
    bool hasFailed = false;
    try {
        IParameters& parameters = m_environment.parameters;
        const ScopedStoreSelection offline(parameters, parameters.GetVirtualMemory(c_offlineStoreId));
        OnBeforeTransfer();
        m_environment.communication.BeginDataSetTransfer(parameters.GetVirtualMemory(c_onlineStoreId));
        TransferParameters();
        // A cancellation during the last step still counts. If a step throws, this line is skipped
        // and `aborted` stays false.
        aborted = m_isCancelled;
    } catch (...) {
        hasFailed = true; // The error was already logged.
    }
    // Also runs after an exception. A false result turns an otherwise complete transfer into a
    // failed one.
    if (!m_environment.communication.EndDataSetTransfer()) hasFailed = true;
    if (aborted || hasFailed) OnTransferAborted();
    return !aborted && !hasFailed;
}

template <typename Service>
void CTransferBase<Service>::RunSteps(std::size_t stepCount, std::size_t totalStepCount, PercentFunction percent,
                                      const std::function<void(std::size_t)>& work)
{
    for (std::size_t i = 0; i < stepCount && !m_isCancelled; ++i) {
        work(i);
        ReportProgress(percent(static_cast<double>(i), static_cast<double>(totalStepCount)));
    }
}

template <typename Service>
void CTransferBase<Service>::CallAndLogError(const std::function<void()>& work,
                                             const std::function<Text()>& describe) const
try {
    work();
} catch (...) {
    m_environment.services.GetDeviceModelLogger().Log(ModelLogLevel::Error, u"Error during upload", describe());
    throw;
}

// The template bodies are in this source file, so both variants must be instantiated here for
// other source files to link.
template class CTransferBase<IUploadService>;
template class CTransferBase<IDownloadService>;
