// The KX21/22 multiplexer, which has up to 16 modules with 16 channels each.
#pragma once

#include "core/DeviceTypeInterface.h"

#include <atomic>

class CTypeKX21_22 final : public CDeviceTypeInterface
{
public:
    using CDeviceTypeInterface::CDeviceTypeInterface;

    bool IsChannelAvailable(std::uint8_t loop) const override;

    // On failure, logs the error and keeps the previous list of modules.
    void ReadConfiguration(IHartAccess& multiplexer) override;
    void ResetConfiguration() override { m_installedModuleMask = c_allModules; }

private:
    static constexpr std::uint16_t c_allModules = 0xFFFF;

    // Bit 0 is set if the first module is installed, bit 1 is set if the second module is installed, and so on.
    std::atomic<std::uint16_t> m_installedModuleMask = c_allModules;
};
