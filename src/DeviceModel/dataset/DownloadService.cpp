/*
 * Writes parameter values from the offline data set to the device, as the download variant of
 * CTransferBase. The constructor gives the base class the texts for progress and audit events.
 * CheckUnappliedData() settles pending edits with the user, and TransferParameters() then walks
 * through m_parameterIds and writes those that have a value in the data set.
 */
#include "DeviceModel/dataset/DownloadService.h"

#include "DeviceModel/ICommonServices.h"
#include "DeviceModel/IDeviceModel.h"
#include "DeviceModel/INameLookup.h"
#include "DeviceModel/commands/CommunicationOptimizer.h"
#include "DeviceModel/commands/ICommunication.h"
#include "DeviceModel/parameters/IParameterBufferAdministration.h"
#include "DeviceModel/parameters/IParameters.h"
#include "DeviceModel/parameters/IVirtualMemory.h"
#include "DeviceModel/parameters/PrimitiveParameter.h"
#include "framework/base/LanguageSupport.h"
#include "framework/data/PersistenceManager.h"
#include "framework/frame/UserDialog.h"
#include "platform/Format.h"

#include <algorithm>

static constexpr std::u16string_view c_titleKey = u"DOWNLOAD_SERVICE_PROGRESS";

CDownloadService::CDownloadService(const CUpDownLoadEnvironment& environment)
    : CTransferBase(environment, {.progressTitleKey = c_titleKey,
                                  .startedEventText = u"Download started.",
                                  .finishedEventText = u"Download finished.",
                                  .abortedEventText = u"Download aborted.",
                                  .failedEventText = u"Download finished with error."})
{
}

// Returns true if the download may go on: either there are no pending differences, or the user has
// confirmed with OK. Any other answer leaves the buffers untouched.
bool CDownloadService::CheckUnappliedData()
{
    IVirtualMemory& store = m_environment.parameters.GetVirtualMemory(c_offlineStoreId);
    IParameterBufferAdministration& buffers = store.GetBufferAdministration();
    if (!buffers.DiffersFromBeforeImage()) return true;
    const FdtPressedButton answer = CUserDialog(m_environment.container)
                                        .ShowDialog(FdtMessageType::Question, GetLanguageText(c_titleKey),
                                                    GetLanguageText(u"DOWNLOAD_SERVICE_UNAPPLIED_DATA"),
                                                    FdtMessageButtons::OkCancel, FdtMessageButton::Cancel);
    if (answer != FdtPressedButton::Ok) return false;
    // Refresh before notifying, so that the observers see the buffers in their new state.
    buffers.RefreshBeforeImage();
    store.NotifyAllObservers();
    return true;
}

void CDownloadService::TransferParameters()
{
    // Without parameters there are no steps to report progress, so it is set directly.
    if (m_parameterIds.empty()) return ReportProgress(50);
    RunSteps(m_parameterIds.size(), m_parameterIds.size(), CalculateTruncatedPercent,
             [this](std::size_t i) { WriteParameter(m_parameterIds[i]); });
}

static bool HasOnlyZeroBytes(const CPrimitiveParameter& parameter)
{
    // A parameter with no data bytes also counts as empty, because all_of is true for an empty
    // range.
    return std::ranges::all_of(parameter.GetData(), [](std::uint8_t byte) { return byte == 0; });
}

// Returns true for parameters without a value. Downloading them would overwrite the device's values with zeros.
bool CDownloadService::IsMissingInDataSet(std::uint32_t id) const
{
    const IVirtualMemory& store = m_environment.parameters.GetVirtualMemory(c_offlineStoreId);
    const CPrimitiveParameter& parameter = store.GetPrimitiveParameter(id);
    if (parameter.GetHandling() == ParameterAccess::Write) return HasOnlyZeroBytes(parameter);
    // For types other than packed ASCII, zero is a real value: a number 0 is written, whereas a
    // string of zero bytes may be skipped.
    if (parameter.GetDataType() != ValueType::EPackedAscii || !HasOnlyZeroBytes(parameter)) return false;
    // One command may write several strings, so skip this string only if all strings in that command are empty. The
    // read command is assumed to contain the same parameters, so use it to find the strings.
    const std::set<std::uint32_t> together =
        m_environment.communication.GetCommunicationOptimizer().GetParametersOfReadCommand(id);
    // If strings 10 and 11 share a command and only 10 is empty, 10 is not skipped. Companions of
    // other types have no say, and an empty set lets the string be skipped.
    return std::ranges::all_of(together, [&](std::uint32_t other) {
        const CPrimitiveParameter& companion = store.GetPrimitiveParameter(other);
        return companion.GetDataType() != ValueType::EPackedAscii || HasOnlyZeroBytes(companion);
    });
}

void CDownloadService::WriteParameter(std::uint32_t parameter) const
{
    // Skipped parameters leave no log entry.
    if (IsMissingInDataSet(parameter)) return;
    // The message comes from a second function, so the name lookup and formatting need not happen
    // before the write.
    CallAndLogError([&] { m_environment.communication.WriteParameter(parameter, true); },
                    [&] {
                        return Format(GetLanguageText(u"DOWNLOAD_SERVICE_ERROR_WRITING_PARAM"),
                                      m_environment.services.GetNameLookup().GetNameForID(parameter));
                    });
}

// The argument is ignored, so a save is requested whatever its value.
void CDownloadService::RequestDataSetSave(bool) { m_environment.persistence.SaveRequest(); }
