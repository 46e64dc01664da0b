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

// The names of sections and values are case-insensitive. Several processes may read and change the same file at the
// same time.
class IniFile
{
public:
    // Reads the file. If that fails, the IniFile starts out empty.
    explicit IniFile(std::filesystem::path file);

    // Locks the file's folder, lets `edit` change the contents of the file, and saves them. `edit` must not call
    // EditFile() for a file in the same folder, because that would deadlock. Throws std::system_error if reading or
    // writing fails.
    static void EditFile(const std::filesystem::path& path, const std::function<void(IniFile&)>& edit);

    struct Value
    {
        Text name;
        Text value;
    };
    std::vector<Text> Sections() const;
    std::vector<Value> Values(std::u16string_view section) const;
    std::optional<Text> Get(std::u16string_view section, std::u16string_view name) const;

    // Throws std::invalid_argument if a name or the value does not fit the file format, for example because it contains
    // a line break.
    void Set(std::u16string_view section, std::u16string_view name, std::u16string_view value);
    void RemoveSection(std::u16string_view section);

private:
    // The range of a section's lines in m_lines. If the section does not exist, both indexes are m_lines.size().
    struct SectionRange
    {
        std::size_t header;
        std::size_t end; // The line after the last value of the section.
    };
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
