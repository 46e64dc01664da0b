// The settings of the installation: strings and 32-bit numbers, identified by a key and a name. They are stored in a
// file that users may edit:
//
//     [Folders]
//     System = /usr/lib/dtm
//     ApplicationData = /var/lib/dtm
//
//     [Serial ports]
//     COM3 = /dev/ttyUSB0
//
// Keys and names are case-insensitive. Several processes may read and change the settings at the same time.
#pragma once

#include "platform/Text.h"

#include <cstdint>
#include <filesystem>
#include <optional>

namespace Settings {

// Returns the folder that contains the settings (in the file "settings") and the registered classes (in the file
// "classes"). The environment variable DTM_HOME selects the folder. The default is ~/.config/dtm.
std::filesystem::path HomeFolder();

// Both functions return nullopt if the value does not exist. GetText also returns nullopt if the string has more than
// 255 code units, and GetNumber if the string is not a valid number.
std::optional<Text> GetText(std::u16string_view key, std::u16string_view name);
std::optional<std::uint32_t> GetNumber(std::u16string_view key, std::u16string_view name);

// Both functions throw std::system_error if the file cannot be written, and std::invalid_argument if the value does not
// fit into one line.
void Set(std::u16string_view key, std::u16string_view name, std::u16string_view value);
void Set(std::u16string_view key, std::u16string_view name, std::uint32_t value);

// Returns the folder in which RegisterLibrary looks first, or an empty path if the user has not set one.
std::filesystem::path SystemFolder();

// Returns the program's data folder, without a trailing separator. The default is the folder "data" in HomeFolder().
// Creates the folder if it does not exist. Returns an empty path if the folder cannot be created.
std::filesystem::path ApplicationDataFolder();

// Returns the device of the serial port COM<number>. The default is /dev/ttyS<number - 1>.
std::filesystem::path SerialDevice(unsigned number);

} // namespace Settings
