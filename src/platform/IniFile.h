// Reads and writes INI files, which users may also edit by hand:
//
//     # A comment.
//     [Serial ports]
//     COM3 = /dev/ttyUSB0
#pragma once

#include "platform/Text.h"

#include <filesystem>
#include <functional>
#include <optional>
#include <system_error>
#include <vector>

// Section and value names are case-insensitive. Several processes may use the same file.
class IniFile
{
public:
    explicit IniFile(std::filesystem::path file); // If the file cannot be read, the IniFile is empty.

    // Reads the file, calls `edit`, and writes the file. Throws std::system_error if reading or writing fails. Because
    // the folder is locked, `edit` must not call EditFile() for a file in the same folder.
    static void EditFile(const std::filesystem::path& path, const std::function<void(IniFile&)>& edit);

    struct Value
    {
        Text name;
        Text value;
    };
    std::vector<Text> Sections() const;
    std::vector<Value> Values(std::u16string_view section) const;
    std::optional<Text> Get(std::u16string_view section, std::u16string_view name) const;

    // Throws std::invalid_argument for names and values that an INI file cannot store, such as text with line breaks.
    void Set(std::u16string_view section, std::u16string_view name, std::u16string_view value);
    void RemoveSection(std::u16string_view section);

private:
    // The lines of a section, as indexes into m_lines.
    struct SectionRange
    {
        std::size_t header;
        std::size_t end; // The line after the last value of the section.
    };

    // If the section does not exist, `header` and `end` are both m_lines.size().
    SectionRange FindSection(std::u16string_view section) const;
    std::vector<std::string>::iterator LineAt(std::size_t line)
    {
        return m_lines.begin() + static_cast<std::ptrdiff_t>(line);
    }
    void WriteFile() const;

    std::filesystem::path m_file;
    std::error_code m_readError;
    std::vector<std::string> m_lines; // The lines of the file, in their original encoding.
};
