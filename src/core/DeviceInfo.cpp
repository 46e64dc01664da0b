#include "core/DeviceInfo.h"

#include "framework/IDTMStatus.h"
#include "framework/base/BaseException.h"

void DeviceInfo::EnsureConnected(IDTMStatus& status, const IFdtInterfaceAccess& interfaceAccess)
{
    if (IsConnected()) return;
    m_connection.Initialize(status, interfaceAccess);
    m_hartAccess.SetCommProvider(m_connection);
    m_hartAccess.Connect(status.GetTag(), address, u"");
}

bool DeviceInfo::CloseConnection(std::chrono::milliseconds timeout) noexcept
{
    bool hasResponded = true;
    try {
        if (timeout > timeout.zero() && IsConnected()) m_hartAccess.Disconnect(timeout);
    } catch (...) {
        hasResponded = false;
    }
    m_connection.Shutdown();
    return hasResponded;
}
