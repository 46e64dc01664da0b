// Reads and writes the settings of this installation. They are stored in a text file that users may edit:
//
//     [Serial ports]
//     COM3 = /dev/ttyUSB0
#pragma once

#include "platform/Text.h"

#include <cstdint>
#include <filesystem>
#include <optional>

// Settings are grouped under keys, such as "Serial ports". Each setting has a name, such as "COM3", and a value. Keys
// and names are case-insensitive. Several processes may access the settings at the same time.
namespace Settings {

// Returns $DTM_HOME, or ~/.config/dtm by default. The folder contains the settings and the list of registered COM
// classes.
std::filesystem::path HomeFolder();

// Returns nullopt if the value does not exist or is longer than 255 UTF-16 code units.
std::optional<Text> GetText(std::u16string_view key, std::u16string_view name);

// Returns nullopt if the value does not exist or is not a number.
std::optional<std::uint32_t> GetNumber(std::u16string_view key, std::u16string_view name);

// Set() throws std::system_error if writing fails, and std::invalid_argument if the file cannot store a name or value,
// for example a value that contains a line break or ends with a space.
void Set(std::u16string_view key, std::u16string_view name, std::u16string_view value);
void Set(std::u16string_view key, std::u16string_view name, std::uint32_t value);

// Returns the folder with the installed libraries and icons, or an empty path if the setting is missing.
std::filesystem::path SystemFolder();

// Returns the program's data folder, and creates it if necessary. Returns an empty path on failure.
std::filesystem::path ApplicationDataFolder();

// Returns the device file of the serial port COM<number> from the settings. The default is /dev/ttyS<number - 1>.
std::filesystem::path SerialDevice(unsigned number);

} // namespace Settings
