// Identifies a HART device by its response to command 0.
#pragma once

#include "DeviceModel/commands/IIdentificationService.h"
#include "platform/Text.h"

#include <cstdint>

class CHartAccessSynchron;

class CHARTIdentificationService : public IIdentificationService
{
public:
    struct DeviceKind
    {
        std::uint8_t manufacturer = 0;
        std::uint8_t deviceType = 0;
        std::uint8_t deviceRevision = 0;
        bool operator==(const DeviceKind&) const = default;
    };

    explicit CHARTIdentificationService(CHartAccessSynchron& access) : m_access(access) {}

    bool IsExpectedDeviceTypeConnected() override;

    void SetExpectedDevice(const DeviceKind& expected) { m_expectedDevice = expected; }
    void SetAcceptAnyDevice(bool acceptsAny) { m_acceptsAnyDevice = acceptsAny; }

private:
    Text ReadIdentity();
    bool CompareIdentity(std::u16string_view actualIdentity) const;

    CHartAccessSynchron& m_access;
    DeviceKind m_expectedDevice;
    bool m_acceptsAnyDevice = false;
};
