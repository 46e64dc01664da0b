#include "DeviceModel/commands/HARTIdentificationService.h"

#include "DeviceModel/commands/AutoHARTAccessRelease.h"
#include "common/BinaryData.h"
#include "framework/base/BaseException.h"
#include "framework/communication/HARTStatus.h"
#include "framework/communication/HartAccessSynchron.h"

using namespace std::chrono_literals;

bool CHARTIdentificationService::IsExpectedDeviceTypeConnected()
try {
    const CAutoHARTAccessRelease access(m_access, 10s);
    if (!m_access.IsConnected()) m_access.ConnectWithStoredData();
    const Text identity = ReadIdentity();
    return m_acceptsAnyDevice ? !identity.empty() : CompareIdentity(identity);
} catch (...) {
    LogException({});
    return false;
}

Text CHARTIdentificationService::ReadIdentity()
{
    HARTStatus status;
    return m_access.DataExchange(0, status, {});
}

bool CHARTIdentificationService::CompareIdentity(std::u16string_view actualIdentity) const
{
    if (actualIdentity.empty()) return false;
    CBinaryData data;
    data.FromHexString(actualIdentity, false);
    return m_expectedDevice == DeviceKind{.manufacturer = data[1], .deviceType = data[2], .deviceRevision = data[5]};
}
