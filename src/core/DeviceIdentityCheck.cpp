#include "core/DeviceIdentityCheck.h"

#include "DeviceModel/IDeviceModel.h"
#include "DeviceModel/commands/IIdentificationService.h"
#include "DeviceModel/dataset/IOnlineConsistencyService.h"
#include "fdt/DtmNotification.h"
#include "fdt/UserInterfaces.h"
#include "framework/frame/IUIManager.h"

void CDeviceIdentityCheck::ClearFailedResult()
{
    State wrong = State::NotAllowed;
    m_state.compare_exchange_strong(wrong, State::Unknown);
}

bool CDeviceIdentityCheck::CheckIdentity(bool reportSuccess)
{
    constexpr std::u16string_view title = u"DTMCOREIMPL_DEVICE_IDENTITY_DLG_TITLE";
    m_userInterfaces.NotifyControl(c_onlineControlProgId, DtmNotification::IdentityCheckStarts, u"");
    if (m_deviceModel.GetIdentificationService().IsExpectedDeviceTypeConnected()) {
        if (reportSuccess) m_showMessage(FdtMessageType::Information, title, u"DTMCOREIMPL_DEVICE_IDENTITY_DLG_OK_MSG");
        m_state = State::Confirmed;
        m_userInterfaces.NotifyControl(c_onlineControlProgId, DtmNotification::IdentityCheckHasEnded, u"1");
        return true;
    }
    m_state = State::NotAllowed;
    m_userInterfaces.NotifyControl(c_onlineControlProgId, DtmNotification::IdentityCheckHasEnded, u"2");
    m_showMessage(FdtMessageType::Stop, title, u"DTMCOREIMPL_DEVICE_IDENTITY_DLG_ERROR_MSG");
    m_closeConnection();
    return false;
}

bool CDeviceIdentityCheck::EnsureIdentityConfirmed()
{
    if (IsUnknown()) CheckIdentity(false);
    IOnlineConsistencyService& consistency = m_deviceModel.GetOnlineConsistencyService();
    if (IsConfirmed() && !consistency.IsOnlineDataSetConsistent() && !consistency.CreateConsistentOnlineDataSet())
        ResetResult();
    return IsConfirmed();
}
