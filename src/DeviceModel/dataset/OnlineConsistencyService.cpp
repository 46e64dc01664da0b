/*
 * Reads the device's values into the online store and records whether this succeeded.
 * CreateConsistentOnlineDataSet surrounds the work of ReadParameters with start and end
 * notifications, which go to the frame application and to the user interfaces. A cancellation
 * arrives through an atomic flag that the read loop checks.
 */
#include "DeviceModel/dataset/OnlineConsistencyService.h"

#include "DeviceModel/commands/CommunicationOptimizer.h"
#include "DeviceModel/commands/ICommunication.h"
#include "DeviceModel/parameters/IParameterBufferAdministration.h"
#include "DeviceModel/parameters/IVirtualMemory.h"
#include "fdt/DtmNotification.h"
#include "framework/frame/IDTMNotification.h"
#include "framework/frame/IUIManager.h"
#include "platform/Numbers.h"

void COnlineConsistencyService::CancelConsistencyUpload()
{
    // The read loop sees this only before its next parameter, so a ReadParameter call that is
    // already running is not interrupted.
    m_isCancelled = true;
    SetOnlineDataSetInconsistent();
}

bool COnlineConsistencyService::CreateConsistentOnlineDataSet()
{
    NotifyStart();
    bool hasSucceeded = false;
    try {
        hasSucceeded = ReadParameters();
    } catch (...) {
        // The communication service already logged the error and showed it to the user.
    }
    if (!hasSucceeded) m_communication.GetCommunicationOptimizer().Clear();
    m_isConsistent = hasSucceeded;
    NotifyEnd(hasSucceeded);
    // Must follow NotifyEnd, which uses the flag to tell "canceled" from "error". Clearing it here
    // and not at the start preserves a cancellation that came before the call.
    m_isCancelled = false;
    return hasSucceeded;
}

// Returns false if CancelConsistencyUpload() ended the reading early.
bool COnlineConsistencyService::ReadParameters()
{
    const std::vector<std::uint32_t> wanted = m_readMode == ParametersToRead::WithObservers
                                                  ? m_onlineStore.CollectParametersWithObservers()
                                                  : m_onlineStore.CollectReadableParameters();
    // One command can read several parameters. Skip a parameter if the command for an earlier parameter also reads it.
    std::vector<std::uint32_t> needed;
    for (const std::uint32_t parameter : wanted)
        if (m_communication.GetCommunicationOptimizer().IsReadNeeded(parameter)) needed.push_back(parameter);

    double count = 0;
    for (const std::uint32_t parameter : needed) {
        if (m_isCancelled) return false;
        m_communication.ReadParameter(parameter);
        // Divides by all wanted parameters, not only by those that need a command: with 8 wanted
        // and 2 needed, the progress is 12, then 25, and then NotifyEnd sends 100.
        NotifyProgress(static_cast<std::int16_t>(++count / static_cast<double>(wanted.size()) * 100));
    }
    // A cancellation seen by the loop or an exception leaves the function earlier, so observers
    // are notified and the before image is applied only after a complete pass.
    m_onlineStore.NotifyAllObservers();
    m_onlineStore.GetBufferAdministration().ApplyBeforeImage();
    return true;
}

void COnlineConsistencyService::NotifyStart() const
{
    m_frameNotifier.SignalProgress({}, 0, true);
    m_uiManager.NotifyAllControls(DtmNotification::ConsistencyUploadStarts, {});
    m_uiManager.NotifyAllControls(DtmNotification::ConsistencyUploadProgress, u"0");
}

void COnlineConsistencyService::NotifyProgress(std::int16_t percent) const
{
    m_frameNotifier.SignalProgress({}, percent, true);
    m_uiManager.NotifyAllControls(DtmNotification::ConsistencyUploadProgress, NumberToText(percent));
}

void COnlineConsistencyService::NotifyEnd(bool hasSucceeded) const
{
    NotifyProgress(100);
    const std::u16string_view result = hasSucceeded ? u"success" : m_isCancelled ? u"canceled" : u"error";
    m_uiManager.NotifyAllControls(DtmNotification::ConsistencyUploadHasEnded, result);
    m_frameNotifier.SignalProgress({}, 100, false);
}
