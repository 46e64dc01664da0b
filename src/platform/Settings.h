// The settings of the installation: strings and 32-bit numbers, each with a key and a name. They are stored in a text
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

// Returns the folder with the files "settings" and "classes" (the registered COM classes). The default is
// ~/.config/dtm. The environment variable DTM_HOME overrides it.
std::filesystem::path HomeFolder();

// Both functions return nullopt if the value does not exist or has more than 255 code units. GetNumber also returns
// nullopt if the value is not a number.
std::optional<Text> GetText(std::u16string_view key, std::u16string_view name);
std::optional<std::uint32_t> GetNumber(std::u16string_view key, std::u16string_view name);

// Both functions throw std::system_error if the file cannot be written, and std::invalid_argument if the file format
// cannot hold the value, for example because of a line break.
void Set(std::u16string_view key, std::u16string_view name, std::u16string_view value);
void Set(std::u16string_view key, std::u16string_view name, std::uint32_t value);

// Returns the folder with the installed libraries and icons, or an empty path if the setting is missing.
std::filesystem::path SystemFolder();

// Returns the program's data folder, without a trailing separator. The default is the folder "data" in HomeFolder().
// Creates the folder if it does not exist. Returns an empty path if the folder cannot be created.
std::filesystem::path ApplicationDataFolder();

// Returns the device of the serial port COM<number>. The default is /dev/ttyS<number - 1>.
std::filesystem::path SerialDevice(unsigned number);

} // namespace Settings
