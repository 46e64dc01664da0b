// A text file that people edit, too: sections of named values.
//
//     # A comment.
//     [Serial ports]
//     COM3 = /dev/ttyUSB0
//
// Sections and names are found ignoring case; blanks around a value are no part of it. Several processes may read and
// change one file at the same time.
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
    // Reads the file; what is missing or cannot be read is empty.
    explicit IniFile(std::filesystem::path file);

    // Reads the file, lets `edit` change it and writes it, while nobody else does. Its comments stay. Throws
    // std::system_error if the file cannot be read or written.
    static void Change(const std::filesystem::path& name, const std::function<void(IniFile&)>& edit);

    struct Value
    {
        Text name;
        Text value;
    };
    std::vector<Text> Sections() const;
    std::vector<Value> Values(std::u16string_view section) const;
    std::optional<Text> Get(std::u16string_view section, std::u16string_view name) const;

    // Throws std::invalid_argument for what would not read back as it was written, such as a value with a line break.
    void Set(std::u16string_view section, std::u16string_view name, std::u16string_view value);
    void Remove(std::u16string_view section);

private:
    // From a section's header to behind its last value. Without that section both are the end of the file.
    struct Range
    {
        std::size_t header;
        std::size_t end;
    };
    Range Find(std::u16string_view section) const;
    std::vector<std::string>::iterator At(std::size_t line)
    {
        return m_lines.begin() + static_cast<std::ptrdiff_t>(line);
    }
    void Write() const;

    std::filesystem::path m_file;
    std::error_code m_readError;
    std::vector<std::string> m_lines; // As they stand in the file, whatever their encoding.
};
