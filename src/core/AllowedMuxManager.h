// The list of multiplexers that the DTM may serve.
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
    MuxModel model; // The device is allowed only for DTMs of this model.

    bool operator==(const AllowedDeviceEntry&) const = default;
};

class CAllowedMuxManager
{
public:
    // Loads the list from a file that is scrambled with `key`, and replaces the previous list. The file has this
    // format:
    //
    //     <AllowedDevices><Device manufacturerId='64' deviceTypeId='239' deviceType='KX20'/></AllowedDevices>
    //
    // Devices with an unknown type are ignored. On any other error, the list is empty and the error is logged.
    void LoadAllowedDevices(const std::filesystem::path& file, std::span<const std::uint8_t> key) noexcept;

    bool IsAllowed(const AllowedDeviceEntry& device) const;

private:
    std::vector<AllowedDeviceEntry> m_devices;
};
