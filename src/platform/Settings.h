// The settings of the installation, texts and 32-bit numbers by key and name, in one file beside the registration file.
// Both lie in the folder that DTM_HOME names, else in ~/.config/dtm.
#pragma once

#include "platform/Text.h"

#include <cstdint>
#include <filesystem>
#include <optional>

namespace Settings {

std::filesystem::path Home(); // Where the two files lie.

std::optional<Text> GetText(std::u16string_view key, std::u16string_view name); // 255 units at most.
std::optional<std::uint32_t> GetNumber(std::u16string_view key, std::u16string_view name);
void Set(std::u16string_view key, std::u16string_view name, std::u16string_view value);
void Set(std::u16string_view key, std::u16string_view name, std::uint32_t value);

// Where satellite libraries are looked for first.
std::filesystem::path SystemFolder();

// Where the program keeps its users' data, without a separator at its end; empty if there is none.
std::filesystem::path ApplicationDataFolder();

// The device of serial port COM<number>: a setting of that name, else /dev/ttyS<number - 1>.
std::filesystem::path SerialDevice(unsigned number);

} // namespace Settings
