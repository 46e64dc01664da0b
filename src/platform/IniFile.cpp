#include "platform/IniFile.h"

#include "platform/Files.h"

#include <algorithm>
#include <cerrno>
#include <fcntl.h>
#include <stdexcept>
#include <sys/file.h>

namespace {

std::u16string_view Trim(std::u16string_view text)
{
    constexpr std::u16string_view c_blanks = u" \t\r";
    const std::size_t first = text.find_first_not_of(c_blanks);
    if (first == std::u16string_view::npos) return {};
    return text.substr(first, text.find_last_not_of(c_blanks) - first + 1);
}

bool IsComment(std::u16string_view line) { return line.starts_with(u'#') || line.starts_with(u';'); }

// The name in "[name]".
std::optional<std::u16string_view> ReadHeader(std::u16string_view line)
{
    line = Trim(line);
    if (line.size() < 2 || line.front() != u'[' || line.back() != u']') return std::nullopt;
    return Trim(line.substr(1, line.size() - 2));
}

// The parts of "name = value".
std::optional<IniFile::Value> ReadValue(std::u16string_view line)
{
    line = Trim(line);
    const std::size_t equals = line.find(u'=');
    if (equals == std::u16string_view::npos || IsComment(line)) return std::nullopt;
    return IniFile::Value{Text(Trim(line.substr(0, equals))), Text(Trim(line.substr(equals + 1)))};
}

bool IsHeaderOf(std::u16string_view section, std::u16string_view line)
{
    const auto header = ReadHeader(line);
    return header && EqualsIgnoringCase(*header, section);
}

[[noreturn]] void Fail(const std::filesystem::path& file)
{
    throw std::system_error(errno, std::generic_category(), file.native());
}

} // namespace

IniFile::IniFile(std::filesystem::path file) : m_file(std::move(file))
{
    const std::vector<std::uint8_t> bytes = Files::Read(m_file, m_readError);
    const Text content = FromUtf8({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
    std::u16string_view rest = content;
    while (!rest.empty()) {
        const std::size_t length = std::min(rest.find(u'\n'), rest.size());
        m_lines.emplace_back(rest.substr(0, length));
        rest.remove_prefix(std::min(length + 1, rest.size()));
    }
}

void IniFile::Change(const std::filesystem::path& file, const std::function<void(IniFile&)>& edit)
{
    const std::filesystem::path folder = file.parent_path();
    Files::CreateFolder(folder);

    // The lock is on the folder, because the file itself is replaced.
    const Descriptor lock(::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
    if (!lock || ::flock(lock.Get(), LOCK_EX) != 0) Fail(folder);

    IniFile content(file);
    if (content.m_readError && content.m_readError != std::errc::no_such_file_or_directory)
        throw std::system_error(content.m_readError, file.native());
    edit(content);
    content.Write();
}

// Readers see the old file or the new one, never a part.
void IniFile::Write() const
{
    Text content;
    for (const Text& line : m_lines)
        content += line + u'\n';

    std::filesystem::path next = m_file;
    next += ".new";
    const Descriptor file(::open(next.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0666));
    if (!file || !file.Write(ToUtf8(content)) || ::fsync(file.Get()) != 0) Fail(next);
    std::filesystem::rename(next, m_file);
}

std::vector<Text> IniFile::Sections() const
{
    std::vector<Text> sections;
    for (const Text& line : m_lines) {
        if (const auto header = ReadHeader(line)) sections.emplace_back(*header);
    }
    return sections;
}

IniFile::Range IniFile::Find(std::u16string_view section) const
{
    std::size_t header = 0;
    while (header < m_lines.size() && !IsHeaderOf(section, m_lines[header]))
        ++header;
    std::size_t end = std::min(header + 1, m_lines.size());
    for (std::size_t i = end; i < m_lines.size() && !ReadHeader(m_lines[i]); ++i) {
        if (ReadValue(m_lines[i])) end = i + 1;
    }
    return {header, end};
}

std::vector<IniFile::Value> IniFile::Values(std::u16string_view section) const
{
    std::vector<Value> values;
    const Range lines = Find(section);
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
    const Text header = u'[' + Text(section) + u']';
    const Text line = Text(name) + u" = " + Text(value);
    const auto readBack = ReadValue(line);
    if (ReadHeader(header) != section || ReadHeader(line) || !readBack || readBack->name != name ||
        readBack->value != value || (header + line).find(u'\n') != Text::npos)
        throw std::invalid_argument("A name or value does not fit into a line");

    Range lines = Find(section);
    if (lines.header == m_lines.size()) {
        if (!m_lines.empty()) m_lines.emplace_back();
        m_lines.push_back(header);
        lines = Find(section);
    }
    for (std::size_t i = lines.header + 1; i < lines.end; ++i) {
        const auto old = ReadValue(m_lines[i]);
        if (!old || !EqualsIgnoringCase(old->name, name)) continue;
        m_lines[i] = line;
        return;
    }
    m_lines.insert(At(lines.end), line);
}

void IniFile::Remove(std::u16string_view section)
{
    const Range lines = Find(section);
    m_lines.erase(At(lines.header), At(lines.end));

    // One of the blank lines around it goes along.
    const auto isBlank = [&](std::size_t line) { return line < m_lines.size() && Trim(m_lines[line]).empty(); };
    if (isBlank(lines.header))
        m_lines.erase(At(lines.header));
    else if (lines.header == m_lines.size() && lines.header > 0 && isBlank(lines.header - 1))
        m_lines.pop_back();
}
