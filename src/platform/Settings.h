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

// Returns nullopt if the value is missing or longer than 255 UTF-16 code units.
std::optional<Text> GetText(std::u16string_view key, std::u16string_view name);

std::optional<std::uint32_t> GetNumber(std::u16string_view key, std::u16string_view name);

// Throws std::system_error if writing fails, and std::invalid_argument if the file cannot store a string, for example
// because the string contains a line break or ends with a space.
void Set(std::u16string_view key, std::u16string_view name, std::u16string_view value);
void Set(std::u16string_view key, std::u16string_view name, std::uint32_t value);

// Returns the folder with the installed libraries and icons, or an empty path if the setting is missing.
std::filesystem::path SystemFolder();

// Returns an empty path if the folder does not exist and cannot be created.
std::filesystem::path ApplicationDataFolder();

// Returns the device file of a COM port. By default, COM1 is /dev/ttyS0.
std::filesystem::path SerialDevice(unsigned number);

} // namespace Settings
