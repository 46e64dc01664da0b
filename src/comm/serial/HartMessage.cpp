#include "comm/serial/HartMessage.h"

#include "comm/serial/Serial.h"

#include <algorithm>
#include <functional>
#include <numeric>
#include <stdexcept>
#include <utility>

namespace {

constexpr std::uint8_t c_preamble = 0xFF;
constexpr std::uint8_t c_longAddress = 0x80; // The bit in the delimiter that marks a long address.

// The bits of the first address byte.
constexpr std::uint8_t c_primaryMaster = 0x80;
constexpr std::uint8_t c_burstMode = 0x40;
constexpr std::uint8_t c_addressBits = 0x3F;

constexpr std::size_t c_statusLength = 2;

} // namespace

void CHartMessage::ClearData()
{
    m_data = {};
    m_dataLength = 0;
}

void CHartMessage::AppendDataByte(std::uint8_t byte)
{
    m_data.at(m_dataLength) = byte;
    ++m_dataLength;
}

void CHartMessage::SetLongAddress(std::uint8_t manufacturer, std::uint8_t deviceType, std::uint8_t id1,
                                  std::uint8_t id2, std::uint8_t id3)
{
    m_longAddress = {static_cast<std::uint8_t>(manufacturer & c_addressBits), deviceType, id1, id2, id3};
    m_hasLongAddress = true;
}

std::uint8_t CHartMessage::Build()
{
    const std::size_t byteCount = m_dataLength + (m_frameType == Response ? c_statusLength : 0);
    if (byteCount > 0xFF) throw std::length_error("Too many data bytes for a response");

    m_rawLength = 0;
    for (int i = 0; i < m_preambleCount; ++i)
        AppendRawByte(c_preamble);
    AppendRawByte(static_cast<std::uint8_t>(m_frameType | (m_hasLongAddress ? c_longAddress : 0)));

    const std::size_t address = m_rawLength;
    if (m_hasLongAddress)
        std::ranges::for_each(m_longAddress, [&](std::uint8_t byte) { AppendRawByte(byte); });
    else
        AppendRawByte(m_pollingAddress);
    if (m_isPrimaryMaster) m_rawBytes[address] |= c_primaryMaster;
    if (m_isBurstMode) m_rawBytes[address] |= c_burstMode;

    AppendRawByte(m_command);
    AppendRawByte(static_cast<std::uint8_t>(byteCount));
    if (m_frameType == Response) {
        AppendRawByte(m_status.responseCode);
        AppendRawByte(m_status.deviceStatus);
    }
    for (std::size_t i = 0; i < m_dataLength; ++i)
        AppendRawByte(m_data[i]);

    const std::uint8_t checksum = ComputeChecksum();
    AppendRawByte(checksum);
    return checksum;
}

bool CHartMessage::Parse()
{
    const std::size_t delimiter = CountPreambles();
    const std::span<const std::uint8_t> raw = std::span(m_rawBytes).first(std::exchange(m_rawLength, 0));
    m_dataLength = 0;
    m_status = {};
    if (delimiter >= raw.size()) return false;

    const std::int32_t type = raw[delimiter] & ~c_longAddress;
    if (type == Burst || type == Request || type == Response) {
        m_frameType = type;
        m_hasLongAddress = raw[delimiter] & c_longAddress;
    }

    // The byte count may be wrong, so check that the frame is complete before reading its fields.
    const std::size_t address = delimiter + 1;
    const std::size_t command = address + (m_hasLongAddress ? m_longAddress.size() : 1);
    const std::size_t content = command + 2;
    if (content >= raw.size()) return false;
    const std::size_t byteCount = raw[content - 1];
    const std::size_t statusLength = m_frameType == Response ? c_statusLength : 0;
    if (byteCount < statusLength || content + byteCount >= raw.size()) return false;

    m_isPrimaryMaster = raw[address] & c_primaryMaster;
    m_isBurstMode = raw[address] & c_burstMode;
    if (m_hasLongAddress)
        SetLongAddress(raw[address], raw[address + 1], raw[address + 2], raw[address + 3], raw[address + 4]);
    else
        m_pollingAddress = raw[address] & c_addressBits;
    m_command = raw[command];
    if (statusLength != 0) m_status = {raw[content], raw[content + 1]};
    std::ranges::copy(raw.subspan(content + statusLength, byteCount - statusLength), m_data.begin());
    m_dataLength = static_cast<std::uint8_t>(byteCount - statusLength);

    m_rawLength = content + byteCount;
    const std::uint8_t expected = ComputeChecksum();
    return m_rawBytes[m_rawLength++] == expected;
}

bool CHartMessage::LoadFromBytes(std::span<const std::uint8_t> bytes)
{
    m_rawLength = 0;
    if (bytes.size() > m_rawBytes.size()) return false;
    std::ranges::copy(bytes, m_rawBytes.begin());
    m_rawLength = bytes.size();
    return Parse();
}

bool CHartMessage::LoadFromSafeArray(const VARIANT& bytes) { return LoadFromBytes(VariantToBytes(bytes)); }

std::uint32_t CHartMessage::WriteTo(CSerial& port) const
{
    std::uint32_t written = 0;
    const std::uint32_t error = port.Write(m_rawBytes.data(), static_cast<std::uint32_t>(m_rawLength), &written);
    return error == 0 && written == m_rawLength ? 0 : CSerial::ERROR_TIMEOUT;
}

std::uint32_t CHartMessage::ReadFrom(CSerial& port)
{
    Reset();
    if (!ReadUpToDelimiter(port)) return CSerial::ERROR_TIMEOUT;

    // Read the address, the command, the byte count, and the first byte after the byte count.
    const bool isLong = m_rawBytes[m_rawLength - 1] & c_longAddress;
    if (!ReadBytes(port, isLong ? 8 : 4)) return CSerial::ERROR_TIMEOUT;
    // Read the rest of the message. The byte count does not include the checksum, but the first byte after the byte
    // count has already been read. So the byte count is exactly the number of bytes that are left to read.
    if (!ReadBytes(port, m_rawBytes[m_rawLength - 2])) return CSerial::ERROR_TIMEOUT;
    Parse();
    return IsEmpty() ? CSerial::ERROR_TIMEOUT : 0;
}

std::size_t CHartMessage::CountPreambles()
{
    const std::span<const std::uint8_t> raw = GetRawBytes();
    const auto end = std::ranges::find_if(raw, [](std::uint8_t byte) { return byte != c_preamble; });
    const auto count = static_cast<std::size_t>(end - raw.begin());
    m_preambleCount = static_cast<std::uint8_t>(count);
    return count;
}

std::uint8_t CHartMessage::ComputeChecksum() const
{
    // If there are 256 preambles, m_preambleCount overflows to 0, and the checksum includes the preambles. This is
    // harmless, because the XOR of 256 equal bytes is 0.
    const std::span<const std::uint8_t> covered = GetRawBytes().subspan(m_preambleCount);
    return std::accumulate(covered.begin(), covered.end(), std::uint8_t{0}, std::bit_xor<std::uint8_t>());
}

// Reads at least two preambles and the delimiter. Gives up if there is only noise on the line.
bool CHartMessage::ReadUpToDelimiter(CSerial& port)
{
    for (std::size_t i = 0; i < m_rawBytes.size(); ++i) {
        if (!ReadBytes(port, 1)) return false;
        if (m_rawBytes[m_rawLength - 1] == c_preamble) continue;
        if (m_rawLength > 2) return true;
        m_rawLength = 0;
    }
    return false;
}

bool CHartMessage::ReadBytes(CSerial& port, std::size_t count)
{
    if (m_rawLength + count > m_rawBytes.size()) return false;
    std::uint32_t received = 0;
    const std::uint32_t error = port.Read(&m_rawBytes[m_rawLength], static_cast<std::uint32_t>(count), &received);
    m_rawLength += received;
    return error == 0 && received == count;
}
