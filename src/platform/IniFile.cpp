#include "platform/IniFile.h"

#include "platform/Files.h"

#include <algorithm>
#include <cerrno>
#include <fcntl.h>
#include <stdexcept>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

namespace {

std::string_view Trim(std::string_view text)
{
    constexpr std::string_view c_blanks = " \t\r";
    const std::size_t first = text.find_first_not_of(c_blanks);
    if (first == std::string_view::npos) return {};
    return text.substr(first, text.find_last_not_of(c_blanks) - first + 1);
}

// Returns the name in a line such as "[name]".
std::optional<Text> ReadHeader(std::string_view line)
{
    line = Trim(line);
    if (line.size() < 2 || line.front() != '[' || line.back() != ']') return std::nullopt;
    return FromUtf8(Trim(line.substr(1, line.size() - 2)));
}

// Returns the name and the value in a line such as "name = value".
std::optional<IniFile::Value> ReadValue(std::string_view line)
{
    line = Trim(line);
    const std::size_t equals = line.find('=');
    if (equals == std::string_view::npos || line.front() == '#' || line.front() == ';') return std::nullopt;
    return IniFile::Value{FromUtf8(Trim(line.substr(0, equals))), FromUtf8(Trim(line.substr(equals + 1)))};
}

// Follows symbolic links to the actual file, which may not exist yet.
std::filesystem::path FollowLinks(std::filesystem::path file)
{
    constexpr int c_longestChain = 40;
    std::error_code ignored;
    for (int i = 0; i < c_longestChain && std::filesystem::is_symlink(file, ignored); ++i)
        file = file.parent_path() / std::filesystem::read_symlink(file);
    return file;
}

[[noreturn]] void ThrowSystemError(const std::filesystem::path& file)
{
    throw std::system_error(errno, std::generic_category(), file.native());
}

} // namespace

IniFile::IniFile(std::filesystem::path file) : m_file(std::move(file))
{
    const std::vector<std::uint8_t> bytes = Files::Read(m_file, m_readError);
    std::string_view rest(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    while (!rest.empty()) {
        const std::size_t length = std::min(rest.find('\n'), rest.size());
        m_lines.emplace_back(rest.substr(0, length));
        rest.remove_prefix(std::min(length + 1, rest.size()));
    }
}

void IniFile::EditFile(const std::filesystem::path& path, const std::function<void(IniFile&)>& edit)
{
    const std::filesystem::path file = FollowLinks(path);
    const std::filesystem::path folder = file.parent_path();
    Files::CreateFolder(folder);

    // Lock the folder instead of the file, because WriteFile() replaces the file.
    const Descriptor lock(::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
    if (!lock || ::flock(lock.Get(), LOCK_EX) != 0) ThrowSystemError(folder);

    IniFile content(file);
    if (content.m_readError && content.m_readError != std::errc::no_such_file_or_directory)
        throw std::system_error(content.m_readError, file.native());
    edit(content);
    content.WriteFile();
}

// Writes a temporary file and renames it, so that other processes never see a half-written file.
void IniFile::WriteFile() const
{
    std::string content;
    for (const std::string& line : m_lines)
        content += line + '\n';

    std::error_code ignored;
    const std::filesystem::file_status old = std::filesystem::status(m_file, ignored);
    const bool isNew = !std::filesystem::exists(old);
    const mode_t mode = isNew ? 0666 : static_cast<mode_t>(old.permissions());

    std::filesystem::path newFile = m_file;
    newFile += ".new";
    const Descriptor file(::open(newFile.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, mode));
    if (!file) ThrowSystemError(newFile);
    // open() applies the umask, so restore the old file's permissions.
    if (!isNew && ::fchmod(file.Get(), mode) != 0) ThrowSystemError(newFile);
    if (!file.Write(content) || ::fsync(file.Get()) != 0) ThrowSystemError(newFile);
    std::filesystem::rename(newFile, m_file);
}

std::vector<Text> IniFile::Sections() const
{
    std::vector<Text> sections;
    for (const std::string& line : m_lines) {
        if (auto header = ReadHeader(line)) sections.push_back(*std::move(header));
    }
    return sections;
}

IniFile::SectionRange IniFile::FindSection(std::u16string_view section) const
{
    const auto isHeader = [&](const std::string& line) {
        const auto name = ReadHeader(line);
        return name && EqualsIgnoringCase(*name, section);
    };
    const auto header = static_cast<std::size_t>(std::ranges::find_if(m_lines, isHeader) - m_lines.begin());
    std::size_t end = std::min(header + 1, m_lines.size());
    for (std::size_t i = end; i < m_lines.size() && !ReadHeader(m_lines[i]); ++i) {
        if (ReadValue(m_lines[i])) end = i + 1;
    }
    return {header, end};
}

std::vector<IniFile::Value> IniFile::Values(std::u16string_view section) const
{
    std::vector<Value> values;
    const SectionRange lines = FindSection(section);
    for (std::size_t i = lines.header + 1; i < lines.end; ++i) {
        if (auto value = ReadValue(m_lines[i])) values.push_back(*std::move(value));
    }
    return values;
}

std::optional<Text> IniFile::Get(std::u16string_view section, std::u16string_view name) const
{
    for (const Value& value : Values(section)) {
        if (EqualsIgnoringCase(value.name, name)) return value.value;
    }
    return std::nullopt;
}

void IniFile::Set(std::u16string_view section, std::u16string_view name, std::u16string_view value)
{
    const std::string header = '[' + ToUtf8(section) + ']';
    const std::string line = ToUtf8(name) + " = " + ToUtf8(value);
    const auto readBack = ReadValue(line);
    if (ReadHeader(header) != section || ReadHeader(line) || !readBack || readBack->name != name ||
        readBack->value != value || (header + line).find('\n') != std::string::npos)
        throw std::invalid_argument("A name or value does not fit into a line");

    SectionRange lines = FindSection(section);
    if (lines.header == m_lines.size()) {
        if (!m_lines.empty()) m_lines.emplace_back();
        m_lines.push_back(header);
        lines = FindSection(section);
    }
    for (std::size_t i = lines.header + 1; i < lines.end; ++i) {
        const auto old = ReadValue(m_lines[i]);
        if (!old || !EqualsIgnoringCase(old->name, name)) continue;
        m_lines[i] = line;
        return;
    }
    m_lines.insert(LineAt(lines.end), line);
}

void IniFile::RemoveSection(std::u16string_view section)
{
    const SectionRange lines = FindSection(section);
    if (lines.header == m_lines.size()) return;
    m_lines.erase(LineAt(lines.header), LineAt(lines.end));

    // Also remove the blank line that separated the section from the others.
    const auto isBlank = [&](std::size_t line) { return line < m_lines.size() && Trim(m_lines[line]).empty(); };
    if (isBlank(lines.header))
        m_lines.erase(LineAt(lines.header));
    else if (lines.header == m_lines.size() && lines.header > 0 && isBlank(lines.header - 1))
        m_lines.pop_back();
}
