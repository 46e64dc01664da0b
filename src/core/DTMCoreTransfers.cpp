#include "core/DTMCoreImpl.h"

#include "DeviceModel/parameters/IParameterBufferAdministration.h"
#include "fdt/DtmNotification.h"
#include "framework/base/LanguageSupport.h"
#include "framework/data/PersistenceManager.h"
#include "framework/frame/IDTMNotification.h"
#include "framework/frame/UIManager.h"

// The parameters as a whole, between the multiplexer and the data set. The frame hears of the end by the invoke id.

static std::int32_t NotificationFor(CommandRequestCode code)
{
    return code == CommandRequestCode::UploadParameters ? DtmNotification::UploadHasEnded
                                                        : DtmNotification::DownloadHasEnded;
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

static bool IsTransfer(const CommandRequest& request)
{
    return request.code == CommandRequestCode::UploadParameters ||
           request.code == CommandRequestCode::DownloadParameters;
}

// One that is still queued never begins, and the one that runs ends at its next parameter.
void CDTMCoreImpl::CancelUpDownload(const Text& invokeId)
{
    for (const auto& request :
         m_commands.TakeIf([&](const auto& each) { return IsTransfer(*each) && each->text == invokeId; }))
        DropCommand(*request);

    const std::scoped_lock lock(m_transferMutex);
    if (m_runningTransfer && m_runningTransfer->GetInvokeId() == invokeId) m_runningTransfer->Cancel(invokeId);
}

void CDTMCoreImpl::DropTransfer(const CommandRequest& request)
{
    GetUIManager().NotifyAllControls(NotificationFor(request.code), u"Canceled");
    if (request.code == CommandRequestCode::UploadParameters)
        GetNotification().SignalUploadFinished(request.text, false);
    else
        GetNotification().SignalDownloadFinished(request.text, false);
}

// Runs a transfer so that it can be cancelled meanwhile. An exception counts as a failure.
CDTMCoreImpl::TransferResult CDTMCoreImpl::RunTransfer(const CommandRequest& request, ITransferService& service,
                                                       const std::function<bool(bool& isCancelled)>& perform)
{
    const auto setRunning = [&](ITransferService* running) {
        const std::scoped_lock lock(m_transferMutex);
        m_runningTransfer = running;
        service.ForgetCancel();
    };
    service.SetInvokeId(request.text);
    setRunning(&service);
    TransferResult result;
    try {
        result.hasSucceeded = perform(result.isCancelled);
    } catch (...) {
        ReportException(Callback_GetTag());
        GetUIManager().NotifyAllControls(NotificationFor(request.code), u"Error");
    }
    setRunning(nullptr);
    return result;
}

void CDTMCoreImpl::Upload(const CommandRequest& request)
{
    IUploadService& upload = m_deviceModel->GetUploadService();
    CPersistenceManager& dataSet = GetPersistenceManager();
    const bool isLocked = dataSet.LockDataSet();
    TransferResult result;
    if (isLocked)
        result = RunTransfer(request, upload,
                             [&](bool& isCancelled) { return upload.PerformUploadFromDevice(isCancelled); });

    if (!isLocked)
        GetNotification().SignalError(GetLanguageText(u"LOCKING_DATASET_FAILED_UPLOAD_PARAMETERS_NOT_PERFORMED"));
    else if (result.hasSucceeded)
        CopyDataSetToOnlineStore();
    else if (!result.isCancelled)
        GetNotification().SignalError(u"Upload parameters failed.");
    if (!result.isCancelled) GetNotification().SignalUploadFinished(request.text, result.hasSucceeded);

    if (isLocked) dataSet.UnlockDataSet();
    if (result.isCancelled) GetUIManager().NotifyAllControls(DtmNotification::UploadHasEnded, u"Canceled");
    GetUIManager().NotifyAllControls(DtmNotification::UploadHasEnded, u"Success");
}

// What was just read is what the device has.
void CDTMCoreImpl::CopyDataSetToOnlineStore()
{
    IParameters& parameters = m_deviceModel->GetParameters();
    CBinaryBuffer values;
    parameters.GetVirtualMemory(c_offlineStore).GetBufferAdministration().CopyBufferTo(values);
    IParameterBufferAdministration& online = parameters.GetVirtualMemory(c_onlineStore).GetBufferAdministration();
    online.CopyBufferFrom(values);
    online.ApplyBeforeImage();
    m_deviceModel->GetOnlineConsistencyService().SetOnlineDataSetConsistent();
}

void CDTMCoreImpl::Download(const CommandRequest& request)
{
    IDownloadService& download = m_deviceModel->GetDownloadService();
    CPersistenceManager& dataSet = GetPersistenceManager();
    const bool isLocked = dataSet.LockDataSet();
    TransferResult result;
    if (isLocked) {
        result = RunTransfer(request, download,
                             [&](bool& isCancelled) { return download.PerformDownloadToDevice(isCancelled); });
        m_communication.EnsureAMSMode(); // The data set may have another one, in which no instrument is reached.
    } else {
        GetNotification().SignalError(GetLanguageText(u"LOCKING_DATASET_FAILED_DOWNLOAD_PARAMETERS_NOT_PERFORMED"));
    }

    if (result.isCancelled) {
        GetNotification().SignalProgress(u"", 100, false);
        GetUIManager().NotifyAllControls(DtmNotification::DownloadHasEnded, u"Canceled");
    } else {
        GetNotification().SignalDownloadFinished(request.text, result.hasSucceeded);
    }
    if (!isLocked) return;
    dataSet.UnlockDataSet();
    GetUIManager().NotifyAllControls(DtmNotification::DownloadHasEnded, u"Success");
}
