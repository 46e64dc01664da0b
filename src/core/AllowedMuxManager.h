// The list of multiplexers that the DTM accepts.
#pragma once

#include "core/MuxModel.h"

#include <cstdint>
#include <filesystem>
#include <span>
#include <vector>

struct AllowedDeviceEntry
{
    std::uint8_t manufacturerId;
    std::uint8_t deviceTypeId;
    MuxModel model; // Only the DTM for this multiplexer model accepts the device.

    bool operator==(const AllowedDeviceEntry&) const = default;
};

class CAllowedMuxManager
{
public:
    // Clears the list if `file` cannot be read. `file` is scrambled with `key` and contains:
    //
    //     <AllowedDevices><Device manufacturerId='64' deviceTypeId='239' deviceType='KX20'/></AllowedDevices>
    void LoadAllowedDevices(const std::filesystem::path& file, std::span<const std::uint8_t> key) noexcept;

    bool IsAllowed(const AllowedDeviceEntry& device) const;

private:
    std::vector<AllowedDeviceEntry> m_devices;
};
