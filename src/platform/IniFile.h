// A text file with sections of named values. Users may edit the file.
//
//     # A comment.
//     [Serial ports]
//     COM3 = /dev/ttyUSB0
//
// The names of sections and values are case-insensitive. White space around a value is ignored. Several processes may
// read and change the same file at the same time.
#pragma once

#include "platform/Text.h"

#include <filesystem>
#include <functional>
#include <optional>
#include <system_error>
#include <vector>

class IniFile
{
public:
    // Reads the file. If the file does not exist or cannot be read, the object has no sections.
    explicit IniFile(std::filesystem::path file);

    // Reads the file, calls `edit` to change it, and writes it back. Keeps the comments in the file. Locks the folder,
    // so that only one thread or process changes the file at a time. Throws std::system_error if the file cannot be
    // read or written.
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
    // The position of a section in m_lines. `end` is the line after the last value. If the section does not exist, both
    // members are m_lines.size().
    struct SectionRange
    {
        std::size_t header;
        std::size_t end;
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
