/*
 * Reads the registered parameters from the device into the data set and can undo this. The base
 * class calls OnBeforeTransfer, which backs up both offline buffers, then TransferParameters, and
 * after a failure or cancellation OnTransferAborted, which writes the backup back.
 */
#include "DeviceModel/dataset/UploadService.h"

#include "DeviceModel/ICommonServices.h"
#include "DeviceModel/IDeviceModel.h"
#include "DeviceModel/INameLookup.h"
#include "DeviceModel/commands/ICommunication.h"
#include "DeviceModel/parameters/IParameterBufferAdministration.h"
#include "DeviceModel/parameters/IParameters.h"
#include "DeviceModel/parameters/IVirtualMemory.h"
#include "framework/base/LanguageSupport.h"
#include "framework/data/PersistenceManager.h"
#include "platform/Format.h"

CUploadService::CUploadService(const CUpDownLoadEnvironment& environment)
    : CTransferBase(environment, {.progressTitleKey = u"UPLOAD_SERVICE_PROGRESS",
                                  .startedEventText = u"Upload started.",
                                  .finishedEventText = u"Upload finished.",
                                  .abortedEventText = u"Upload aborted. Before image was applied.",
                                  .failedEventText = u"Error during Upload. Before image was applied."})
{
}

IVirtualMemory& CUploadService::GetOfflineVirtualMemory() const
{
    return m_environment.parameters.GetVirtualMemory(c_offlineStoreId);
}

bool CUploadService::PerformUploadFromDevice(bool& aborted)
{
    // Drop the backup of an earlier upload. If this upload fails before it has made its own,
    // OnTransferAborted must not restore outdated values.
    m_previousValues = std::nullopt;
    return TransferWithAudit(aborted);
}

bool CUploadService::CheckUnappliedData()
{
    IParameterBufferAdministration& buffers = GetOfflineVirtualMemory().GetBufferAdministration();
    if (buffers.DiffersFromBeforeImage()) buffers.RefreshBeforeImage();
    return true;
}

void CUploadService::TransferParameters()
{
    // Without parameters the upload still succeeds, and TransferAndSave then reports 100 percent.
    if (m_parameterIds.empty()) return ReportProgress(50);
    // Three parameters report 0, 33 and 66 percent; TransferAndSave adds the final 100.
    RunSteps(m_parameterIds.size(), m_parameterIds.size(), CalculateTruncatedPercent,
             [this](std::size_t i) { ReadParameter(m_parameterIds[i]); });
}

void CUploadService::ReadParameter(std::uint32_t parameter) const
{
    // The exception is rethrown and ends RunSteps, so one unreadable parameter fails the whole
    // upload.
    CallAndLogError([&] { m_environment.communication.ReadParameter(parameter); },
                    [&] {
                        return Format(GetLanguageText(u"UPLOAD_SERVICE_ERROR_READING_PARAM"),
                                      m_environment.services.GetNameLookup().GetNameForID(parameter), parameter);
                    });
}

void CUploadService::OnBeforeTransfer()
{
    const std::scoped_lock lock(*m_environment.parameters.GetLock());
    const IVirtualMemory& store = GetOfflineVirtualMemory();
    // The order must match the fields of DataSetValues. Both have the same type, so swapped values
    // would still compile.
    m_previousValues = {store.GetBuffer(false), store.GetBuffer(true)};
}

void CUploadService::OnTransferAborted()
{
    if (!m_previousValues) return;
    const std::scoped_lock lock(*m_environment.parameters.GetLock());
    IVirtualMemory& store = GetOfflineVirtualMemory();
    store.SetBuffer(m_previousValues->appliedValues);
    store.GetBufferAdministration().CopyBufferFrom(m_previousValues->workingCopy);
    // Notify only after both buffers are restored, so that observers do not see a mix of old and
    // uploaded values.
    store.NotifyAllObservers();
}

void CUploadService::RequestDataSetSave(bool aborted)
{
    // Mark the data set as modified even if the upload was cancelled. The old values have been restored, but the frame
    // application may have saved some uploaded values in the meantime, so the data set must be saved again.
    m_environment.persistence.SetModified();
    // `aborted` is true only after a cancellation, so a failed upload requests a save too.
    if (!aborted) m_environment.persistence.SaveRequest();
}
