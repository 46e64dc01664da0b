// Checks whether the connected multiplexer is a model that this DTM may serve.
#pragma once

#include "DeviceModel/commands/IIdentificationService.h"
#include "core/MuxKX20Communication.h"

class CZorvikMuxIdentificationService final : public IIdentificationService
{
public:
    explicit CZorvikMuxIdentificationService(CMuxKX20Communication& multiplexer) : m_multiplexer(multiplexer) {}

    bool IsExpectedDeviceTypeConnected() override { return m_multiplexer.IsAllowedMuxConnected(); }
    bool IsWrongDeviceTypeConnected() const override { return m_multiplexer.HasFoundForbiddenMux(); }

private:
    CMuxKX20Communication& m_multiplexer;
};
