#include "core/BinaryFileReader.h"

#include "core/FileException.h"

#include <algorithm>
#include <cerrno>
#include <fcntl.h>
#include <unistd.h>

namespace FileHandling {

BinaryFileReader::BinaryFileReader(std::size_t cacheSize) : m_cache(std::max<std::size_t>(cacheSize, 1)) {}

void BinaryFileReader::Open(const std::filesystem::path& file)
{
    m_unreadBytes = {};
    m_isEndOfFile = true;
    m_file = Descriptor(::open(file.c_str(), O_RDONLY | O_CLOEXEC));
    if (!m_file) throw file_exception(u"BinaryFileReader::Open", u"Failed opening file!", errno);
    UpdateCache();
}

std::uint8_t BinaryFileReader::Read()
{
    if (m_unreadBytes.empty()) throw file_exception(u"BinaryFileReader::Read", u"No more data!", 0);
    const std::uint8_t byte = m_unreadBytes.front();
    m_unreadBytes = m_unreadBytes.subspan(1);
    UpdateCache();
    return byte;
}

std::uint8_t BinaryFileReader::Peek() const
{
    if (m_unreadBytes.empty()) throw file_exception(u"BinaryFileReader::Peek", u"No more data!", 0);
    return m_unreadBytes.front();
}

std::size_t BinaryFileReader::ReadChunk(std::span<std::uint8_t> buffer)
{
    const std::size_t cached = std::min(buffer.size(), m_unreadBytes.size());
    std::size_t count = cached;
    if (buffer.size() > cached) count += ReadFile(buffer.subspan(cached), u"BinaryFileReader::ReadChunk");
    std::ranges::copy(m_unreadBytes.first(cached), buffer.begin());
    m_unreadBytes = m_unreadBytes.subspan(cached);
    UpdateCache();
    return count;
}

void BinaryFileReader::UpdateCache()
{
    if (!m_unreadBytes.empty()) return;
    const std::size_t count = ReadFile(m_cache, u"BinaryFileReader::UpdateCache");
    m_unreadBytes = std::span(m_cache).first(count);
    m_isEndOfFile = count == 0;
}

std::size_t BinaryFileReader::ReadFile(std::span<std::uint8_t> buffer, std::u16string_view errorLocation)
{
    const ssize_t count = ::read(m_file.Get(), buffer.data(), buffer.size());
    if (count < 0) throw file_exception(errorLocation, u"Failed reading from file!", errno);
    return static_cast<std::size_t>(count);
}

} // namespace FileHandling
