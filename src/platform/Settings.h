// The settings of the installation: texts and 32-bit numbers by key and name, in a file that people may edit, too:
//
//     [Folders]
//     System = /usr/lib/dtm
//     ApplicationData = /var/lib/dtm
//
//     [Serial ports]
//     COM3 = /dev/ttyUSB0
//
// Keys and names are found ignoring case. Several processes may read and change the settings at the same time.
#pragma once

#include "platform/Text.h"

#include <cstdint>
#include <filesystem>
#include <optional>

namespace Settings {

// Where the settings ("settings") and the registered classes ("classes") are kept: the folder that DTM_HOME names, else
// ~/.config/dtm.
std::filesystem::path Home();

// Nothing if it is missing. A text of more than 255 units and a number that is none count as missing.
std::optional<Text> GetText(std::u16string_view key, std::u16string_view name);
std::optional<std::uint32_t> GetNumber(std::u16string_view key, std::u16string_view name);

// Throw std::system_error if the file cannot be written, std::invalid_argument for a text that does not fit into a
// line.
void Set(std::u16string_view key, std::u16string_view name, std::u16string_view value);
void Set(std::u16string_view key, std::u16string_view name, std::uint32_t value);

// Where satellite libraries are looked for first; empty if it is not set.
std::filesystem::path SystemFolder();

// Where the program keeps its users' data, without a separator at its end; by default the folder "data" in Home. It is
// made if it is missing; empty if that fails.
std::filesystem::path ApplicationDataFolder();

// The device of serial port COM<number>, by default /dev/ttyS<number - 1>.
std::filesystem::path SerialDevice(unsigned number);

} // namespace Settings
