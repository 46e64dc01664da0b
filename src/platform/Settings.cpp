/*
 * Opens the settings file anew for each read and keeps no copy in memory. Every path starts from
 * HomeFolder(), which depends on environment variables and not on the file, because it determines
 * where the file is.
 */
#include "platform/Settings.h"

#include "platform/Files.h"
#include "platform/IniFile.h"
#include "platform/Numbers.h"

#include <cstdlib>

namespace fs = std::filesystem;

namespace {

constexpr std::u16string_view c_folders = u"Folders";

// Returns an empty path if the variable is not set.
fs::path GetEnvironmentPath(const char* variable)
{
    const char* value = std::getenv(variable);
    return value ? value : "";
}

fs::path SettingsFile() { return Settings::HomeFolder() / "settings"; }

fs::path GetPath(std::u16string_view key, std::u16string_view name, const fs::path& defaultPath)
{
    const std::optional<Text> text = IniFile(SettingsFile()).Get(key, name);
    return text ? Files::Resolve(*text, Settings::HomeFolder()) : defaultPath;
}

} // namespace

fs::path Settings::HomeFolder()
{
    // An empty DTM_HOME counts as not set.
    if (const fs::path home = GetEnvironmentPath("DTM_HOME"); !home.empty()) return home;
    // Start with "/", so that the path is absolute even if HOME is not set.
    return fs::path("/") / GetEnvironmentPath("HOME") / ".config/dtm";
}

std::optional<Text> Settings::GetText(std::u16string_view key, std::u16string_view name)
{
    constexpr std::size_t c_longest = 255;
    std::optional<Text> text = IniFile(SettingsFile()).Get(key, name);
    // A text that is too long is treated as missing, not cut off.
    if (text && text->size() > c_longest) return std::nullopt;
    return text;
}

std::optional<std::uint32_t> Settings::GetNumber(std::u16string_view key, std::u16string_view name)
{
    // Empty text, text after the number and values above 4294967295 also end up as nullopt,
    // because ParseNumber() throws for them.
    try {
        if (const std::optional<Text> text = GetText(key, name)) return ParseNumber<std::uint32_t>(*text);
    } catch (const std::exception&) { // The text is not a number.
    }
    return std::nullopt;
}

void Settings::Set(std::u16string_view key, std::u16string_view name, std::u16string_view value)
{
    IniFile::EditFile(SettingsFile(), [&](IniFile& file) { file.Set(key, name, value); });
}

void Settings::Set(std::u16string_view key, std::u16string_view name, std::uint32_t value)
{
    Set(key, name, NumberToText(value));
}

fs::path Settings::SystemFolder() { return GetPath(c_folders, u"System", {}); }

fs::path Settings::ApplicationDataFolder()
{
    const fs::path folder = GetPath(c_folders, u"ApplicationData", HomeFolder() / "data");
    Files::CreateFolder(folder);
    std::error_code ignored;
    // Checks the result instead of relying on CreateFolder(), so a file with this name also gives
    // an empty path. The error code keeps is_directory() from throwing.
    return fs::is_directory(folder, ignored) ? folder : fs::path();
}

fs::path Settings::SerialDevice(unsigned number)
{
    // COM ports count from 1 and ttyS devices from 0, so COM3 is /dev/ttyS2 by default. `number`
    // must be at least 1, because 0 - 1 wraps around.
    const std::string defaultDevice = "/dev/ttyS" + std::to_string(number - 1);
    return GetPath(u"Serial ports", u"COM" + NumberToText(number), defaultDevice);
}
