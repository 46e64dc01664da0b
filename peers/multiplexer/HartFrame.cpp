#include "peers/multiplexer/HartFrame.h"

#include <algorithm>
#include <functional>
#include <numeric>

static constexpr std::uint8_t c_preamble = 0xFF;
static constexpr std::uint8_t c_longForm = 0x80;      // A bit in the delimiter.
static constexpr std::uint8_t c_primaryMaster = 0x80; // A bit in the first address byte.
static constexpr std::uint8_t c_burstMode = 0x40;     // A bit in the first address byte.

static std::uint8_t Checksum(std::span<const std::uint8_t> bytes)
{
    return std::accumulate(bytes.begin(), bytes.end(), std::uint8_t{0}, std::bit_xor<std::uint8_t>());
}

Bytes HartFrame::ToBytes(std::size_t preambleCount) const
{
    Bytes frame(preambleCount, c_preamble);
    frame.push_back(address.isLong ? type | c_longForm : type);
    const std::uint8_t first = address.bytes[0] & static_cast<std::uint8_t>(~(c_primaryMaster | c_burstMode));
    frame.push_back(isPrimaryMaster ? first | c_primaryMaster : first);
    if (address.isLong) frame.insert(frame.end(), address.bytes.begin() + 1, address.bytes.end());
    frame.push_back(command);
    frame.push_back(static_cast<std::uint8_t>(data.size()));
    frame.insert(frame.end(), data.begin(), data.end());
    frame.push_back(Checksum(std::span(frame).subspan(preambleCount)));
    return frame;
}

std::optional<HartFrame> HartFrame::ExtractFirst(Bytes& received)
{
    // The frame starts after at least two preamble bytes.
    const auto preambles = std::search_n(received.begin(), received.end(), 2, c_preamble);
    const auto begin = std::find_if(preambles, received.end(), [](std::uint8_t byte) { return byte != c_preamble; });
    const std::span<const std::uint8_t> frame(begin, received.end());
    if (frame.empty()) return std::nullopt;

    const bool isLong = frame[0] & c_longForm;
    const std::size_t command = isLong ? 6 : 2; // The offset of the command, after the delimiter and the address.
    if (frame.size() < command + 2) return std::nullopt;
    const std::size_t end = command + 2 + frame[command + 1];
    if (frame.size() < end + 1) return std::nullopt;

    HartFrame result{static_cast<std::uint8_t>(frame[0] & ~c_longForm),
                     {isLong, {}},
                     frame[command],
                     {},
                     (frame[1] & c_primaryMaster) != 0};
    std::copy(frame.begin() + 1, frame.begin() + static_cast<std::ptrdiff_t>(command), result.address.bytes.begin());
    result.address.bytes[0] &= static_cast<std::uint8_t>(~(c_primaryMaster | c_burstMode));
    result.data.assign(frame.begin() + static_cast<std::ptrdiff_t>(command) + 2,
                       frame.begin() + static_cast<std::ptrdiff_t>(end));
    const bool isGood = Checksum(frame.first(end + 1)) == 0;
    // Remove the frame and all bytes before it, even if the checksum is wrong.
    received.erase(received.begin(), begin + static_cast<std::ptrdiff_t>(end) + 1);
    return isGood ? std::optional(std::move(result)) : std::nullopt;
}
