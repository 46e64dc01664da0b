// Reads and writes the settings of this installation. They are stored in a text file that users may edit:
//
//     [Serial ports]
//     COM3 = /dev/ttyUSB0
#pragma once

#include "platform/Text.h"

#include <cstdint>
#include <filesystem>
#include <optional>

// Keys, such as "Serial ports", and names, such as "COM3", are case-insensitive. Several processes may access the
// settings at the same time.
namespace Settings {

// Returns the folder with the settings: $DTM_HOME, or ~/.config/dtm by default.
std::filesystem::path HomeFolder();

// Also returns nullopt if the value is longer than 255 UTF-16 code units.
std::optional<Text> GetText(std::u16string_view key, std::u16string_view name);

std::optional<std::uint32_t> GetNumber(std::u16string_view key, std::u16string_view name);

// Throws std::system_error if writing fails, and std::invalid_argument if the file cannot store a name or value, for
// example a value with a line break.
void Set(std::u16string_view key, std::u16string_view name, std::u16string_view value);
void Set(std::u16string_view key, std::u16string_view name, std::uint32_t value);

// Returns the folder with the installed libraries and icons, or an empty path if the setting is missing.
std::filesystem::path SystemFolder();

// Creates the folder if necessary. Returns an empty path on failure.
std::filesystem::path ApplicationDataFolder();

// Returns the device file of COM<number>. The default is /dev/ttyS<number - 1>.
std::filesystem::path SerialDevice(unsigned number);

} // namespace Settings
