// Checks whether the connected multiplexer is in the list of models that this DTM accepts.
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
