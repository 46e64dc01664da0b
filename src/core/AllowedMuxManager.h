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
    MuxModel model; // Only a DTM for this model accepts the device.

    bool operator==(const AllowedDeviceEntry&) const = default;
};

class CAllowedMuxManager
{
public:
    // Replaces the list with the one in `file`, which is scrambled with `key`. The unscrambled file has this format:
    //
    //     <AllowedDevices><Device manufacturerId='64' deviceTypeId='239' deviceType='KX20'/></AllowedDevices>
    //
    // Devices with an unknown deviceType are ignored. On any other error, the list is empty and the error is logged.
    void LoadAllowedDevices(const std::filesystem::path& file, std::span<const std::uint8_t> key) noexcept;

    bool IsAllowed(const AllowedDeviceEntry& device) const;

private:
    std::vector<AllowedDeviceEntry> m_devices;
};
