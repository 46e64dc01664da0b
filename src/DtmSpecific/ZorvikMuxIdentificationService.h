// Tells whether the connected multiplexer is one of those that the DTM may serve.
#pragma once

#include "DeviceModel/commands/IIdentificationService.h"
#include "core/MuxKX20Communication.h"

class CZorvikMuxIdentificationService final : public IIdentificationService
{
public:
    explicit CZorvikMuxIdentificationService(CMuxKX20Communication& multiplexer) : m_multiplexer(multiplexer) {}

    bool IsExpectedDeviceTypeConnected() override { return m_multiplexer.IsAllowedMuxConnected(); }
    bool IsOtherDeviceConnected() const override { return m_multiplexer.HasFoundForbiddenMux(); }

private:
    CMuxKX20Communication& m_multiplexer;
};
