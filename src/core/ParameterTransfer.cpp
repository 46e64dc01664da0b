/*
 * Runs uploads and downloads for the command worker and lets other threads cancel them. Upload and
 * Download both go through RunTransfer, which registers the service as running, locks the data set
 * and does the transfer. They then report the result and release the lock. Cancel looks in the
 * queue first and then at the registered service, with m_mutex guarding the state that it shares
 * with RunTransfer.
 */
#include "core/ParameterTransfer.h"

#include "DeviceModel/IDeviceModel.h"
#include "DeviceModel/dataset/IDownloadService.h"
#include "DeviceModel/dataset/IOnlineConsistencyService.h"
#include "DeviceModel/dataset/IUploadService.h"
#include "core/MuxKX20Communication.h"
#include "fdt/DtmNotification.h"
#include "framework/DTMBase.h"
#include "framework/IDTMStatus.h"
#include "framework/base/LanguageSupport.h"
#include "framework/data/PersistenceManager.h"
#include "framework/frame/IDTMNotification.h"
#include "framework/frame/UIManager.h"

#include <utility>

static std::int32_t GetEndNotification(CommandRequestCode code)
{
    return code == CommandRequestCode::UploadParameters ? DtmNotification::UploadHasEnded
                                                        : DtmNotification::DownloadHasEnded;
}

static bool IsTransfer(const CommandRequest& request)
{
    return request.code == CommandRequestCode::UploadParameters ||
           request.code == CommandRequestCode::DownloadParameters;
}

void CParameterTransfer::Cancel(const Text& invokeId)
{
    // The queue also holds other commands, whose text may be a method name, so the request code is
    // checked before the text is compared with the invoke id.
    const auto queued = m_commands.TakeIf(
        [&](const auto& each) { return IsTransfer(*each) && each->methodNameOrInvokeId == invokeId; });
    for (const auto& request : queued)
        DropTransferRequest(*request);
    if (!queued.empty()) return;

    const std::scoped_lock lock(m_mutex);
    // The worker may have taken the request from the queue without registering it yet. Remember
    // the id, so that RunTransfer can cancel the transfer as soon as it registers.
    if (!m_runningTransfer)
        m_invokeIdCancelledBeforeStart = invokeId;
    else if (m_runningTransfer->GetInvokeId() == invokeId)
        m_runningTransfer->Cancel(invokeId);
}

void CParameterTransfer::DropTransferRequest(const CommandRequest& request)
{
    m_dtm.GetUIManager().NotifyAllControls(GetEndNotification(request.code), u"Canceled");
    if (request.code == CommandRequestCode::UploadParameters)
        m_dtm.GetNotification().SignalUploadFinished(request.methodNameOrInvokeId, false);
    else
        m_dtm.GetNotification().SignalDownloadFinished(request.methodNameOrInvokeId, false);
}

// Locks the data set and calls `perform`. An exception counts as a failed transfer.
CParameterTransfer::Result CParameterTransfer::RunTransfer(const CommandRequest& request, ITransferService& service,
                                                           const std::function<bool(bool& isCancelled)>& perform)
{
    const auto setRunning = [&](ITransferService* running) {
        const std::scoped_lock lock(m_mutex);
        m_runningTransfer = running;
        // Clear the old cancellation before applying a remembered one, or the new one would be
        // lost. Both happen under the lock, so Cancel() cannot come in between.
        service.ClearCancellation();
        // The exchange forgets the remembered id even if it belongs to another transfer, so it
        // cannot affect a later one.
        if (running && std::exchange(m_invokeIdCancelledBeforeStart, std::nullopt) == request.methodNameOrInvokeId)
            service.Cancel(request.methodNameOrInvokeId);
    };
    service.SetInvokeId(request.methodNameOrInvokeId);
    // Register the transfer before locking the data set, so that the user can cancel while waiting.
    setRunning(&service);
    // All flags start as false. If locking throws, the caller has nothing to unlock, but if
    // `perform` throws, isDataSetLocked stays true and the caller still unlocks.
    Result result;
    try {
        result.isDataSetLocked = m_dtm.GetPersistenceManager().LockDataSet();
        if (result.isDataSetLocked) result.hasSucceeded = perform(result.isCancelled);
    } catch (...) {
        LogException(m_dtm.GetStatus().GetTag());
        m_dtm.GetUIManager().NotifyAllControls(GetEndNotification(request.code), u"Error");
    }
    // Also reached after an exception. From here on, Cancel() no longer touches this service.
    setRunning(nullptr);
    return result;
}

void CParameterTransfer::Upload(const CommandRequest& request)
{
    IUploadService& upload = m_deviceModel.GetUploadService();
    const Result result =
        RunTransfer(request, upload, [&](bool& isCancelled) { return upload.PerformUploadFromDevice(isCancelled); });

    // The order of the cases matters: a failed lock also leaves hasSucceeded and isCancelled
    // false, and would otherwise be reported as a failed upload. A cancelled upload is not an
    // error.
    if (!result.isDataSetLocked)
        m_dtm.GetNotification().SignalError(GetLanguageText(u"LOCKING_DATASET_FAILED_UPLOAD_PARAMETERS_NOT_PERFORMED"));
    else if (result.hasSucceeded)
        m_deviceModel.GetOnlineConsistencyService().SetOnlineDataSetConsistent();
    else if (!result.isCancelled)
        m_dtm.GetNotification().SignalError(u"Upload parameters failed.");
    if (!result.isCancelled)
        m_dtm.GetNotification().SignalUploadFinished(request.methodNameOrInvokeId, result.hasSucceeded);

    if (result.isDataSetLocked) m_dtm.GetPersistenceManager().UnlockDataSet();
    if (result.isCancelled) m_dtm.GetUIManager().NotifyAllControls(DtmNotification::UploadHasEnded, u"Canceled");
    m_dtm.GetUIManager().NotifyAllControls(DtmNotification::UploadHasEnded, u"Success");
}

void CParameterTransfer::Download(const CommandRequest& request)
{
    IDownloadService& download = m_deviceModel.GetDownloadService();
    const Result result = RunTransfer(request, download,
                                      [&](bool& isCancelled) { return download.PerformDownloadToDevice(isCancelled); });
    if (result.isDataSetLocked)
        // The download may have turned off AMS mode, which the instruments need to receive commands.
        m_communication.EnsureAMSMode();
    else
        m_dtm.GetNotification().SignalError(
            GetLanguageText(u"LOCKING_DATASET_FAILED_DOWNLOAD_PARAMETERS_NOT_PERFORMED"));

    if (result.isCancelled) {
        m_dtm.GetNotification().SignalProgress(u"", 100, false);
        m_dtm.GetUIManager().NotifyAllControls(DtmNotification::DownloadHasEnded, u"Canceled");
    } else {
        // A failed lock also ends up here with hasSucceeded still false, so the frame application
        // learns that the download is over.
        m_dtm.GetNotification().SignalDownloadFinished(request.methodNameOrInvokeId, result.hasSucceeded);
    }
    // Without the lock there is nothing to release, and the user interfaces must not be told of a
    // success.
    if (!result.isDataSetLocked) return;
    m_dtm.GetPersistenceManager().UnlockDataSet();
    m_dtm.GetUIManager().NotifyAllControls(DtmNotification::DownloadHasEnded, u"Success");
}
