// The multiplexers that the DTM may serve.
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
    MuxModel model; // For which the DTM was made.

    bool operator==(const AllowedDeviceEntry&) const = default;
};

class CAllowedMuxManager
{
public:
    // Replaces the list by that of a file, which is scrambled with the key:
    //
    //     <AllowedDevices><Device manufacturerId='64' deviceTypeId='239' deviceType='KX20'/></AllowedDevices>
    //
    // A device of an unknown type is left out. If anything else is wrong, no multiplexer is allowed; the log says why.
    void LoadAllowedDevices(const std::filesystem::path& file, std::span<const std::uint8_t> key) noexcept;

    bool IsAllowed(const AllowedDeviceEntry& device) const;

private:
    std::vector<AllowedDeviceEntry> m_devices;
};
