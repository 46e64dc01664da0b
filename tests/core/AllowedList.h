#pragma once

#include "common/Encryptography.h"
#include "platform/Settings.h"

#include <fstream>
#include <string>

// Writes a list of allowed multiplexers that contains only the KX20, scrambled with the default key. Returns its path.
inline std::filesystem::path WriteAllowedMultiplexers()
{
    std::string list =
        "<AllowedDevices><Device manufacturerId='64' deviceTypeId='239' deviceType='KX20'/></AllowedDevices>";
    Encryptography scrambler;
    scrambler.SetKey(c_defaultScrambleKey);
    scrambler.Crypt({reinterpret_cast<std::uint8_t*>(list.data()), list.size()});
    const std::filesystem::path file = Settings::HomeFolder() / "allowed";
    std::ofstream(file) << list;
    return file;
}
