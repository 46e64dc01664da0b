#include "core/DeviceInfo.h"

#include "framework/IDTMStatus.h"
#include "framework/base/BaseException.h"

void DeviceInfo::EnsureConnected(IDTMStatus& status, const IFdtInterfaceAccess& interfaceAccess)
{
    if (IsConnected()) return;
    m_provider.Initialize(status, interfaceAccess);
    m_access.SetCommProvider(m_provider);
    m_access.Connect(status.GetTag(), address, u"");
}

bool DeviceInfo::CloseConnection(std::chrono::milliseconds timeout) noexcept
{
    bool hasResponded = true;
    try {
        if (timeout > timeout.zero() && IsConnected()) m_access.Disconnect(timeout);
    } catch (...) {
        hasResponded = false;
    }
    m_provider.Shutdown();
    return hasResponded;
}
