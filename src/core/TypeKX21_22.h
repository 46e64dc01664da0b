// The model that is built of up to 16 modules with 16 channels each.
#pragma once

#include "core/DeviceTypeInterface.h"

#include <atomic>

class CTypeKX21_22 final : public CDeviceTypeInterface
{
public:
    using CDeviceTypeInterface::CDeviceTypeInterface;

    bool IsChannelAvailable(std::uint8_t loop) const override;
    void ReadConfiguration(IHartAccess& multiplexer) override; // If it fails, all stays as it was; the log says why.
    void ResetConfiguration() override { m_modules = c_allModules; }

private:
    static constexpr std::uint16_t c_allModules = 0xFFFF;
    std::atomic<std::uint16_t> m_modules = c_allModules; // A bit for each, the first one lowest.
};
