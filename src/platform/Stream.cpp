/*
 * Provides a byte stream that lives in a vector, and helpers that work with any IStream. The
 * stream reports errors as HRESULTs, while the helpers turn a failed Seek into an exception.
 * RemainingBytes() puts the stream's position back, whereas ReadAllBytes() starts from zero and
 * leaves it at the end.
 */
#include "platform/Stream.h"

#include "platform/ComObject.h"

#include <algorithm>
#include <array>
#include <limits>
#include <new>

namespace {
class MemoryStream final : public ComObject<IStream>
{
public:
    explicit MemoryStream(std::span<const std::uint8_t> content) : m_content(content.begin(), content.end()) {}

    HRESULT Read(void* bytes, std::uint32_t count, std::uint32_t* read) override
    {
        if (read) *read = 0;
        if (!bytes) return E_POINTER;
        // Seek may have moved the position past the end. Capping it at the size makes `left` 0
        // there, where a plain subtraction would wrap around to a huge number.
        const std::size_t left = m_content.size() - std::min(m_position, m_content.size());
        const std::size_t length = std::min<std::size_t>(count, left);
        if (length != 0) std::copy_n(&m_content[m_position], length, static_cast<std::uint8_t*>(bytes));
        m_position += length;
        if (read) *read = static_cast<std::uint32_t>(length);
        return S_OK;
    }

    HRESULT Write(const void* bytes, std::uint32_t count, std::uint32_t* written) override
    {
        if (written) *written = 0;
        if (!bytes) return E_POINTER;
        if (count == 0) return S_OK;
        if (count > c_largest - m_position) return E_OUTOFMEMORY;
        try {
            // A write inside the data keeps the size, and one past the end fills the gap with
            // zeros: with 4 bytes and position 6, writing 2 gives 8 bytes, of which bytes 4 and 5
            // are 0.
            m_content.resize(std::max(m_content.size(), m_position + count));
        } catch (const std::bad_alloc&) {
            return E_OUTOFMEMORY;
        }
        std::copy_n(static_cast<const std::uint8_t*>(bytes), count, &m_content[m_position]);
        m_position += count;
        if (written) *written = count;
        return S_OK;
    }

    HRESULT Seek(std::int64_t offset, std::uint32_t origin, std::uint64_t* position) override
    {
        // Indexed by IStream::Origin, so keep both in the same order.
        const std::size_t origins[] = {0, m_position, m_content.size()};
        if (origin >= std::size(origins)) return E_INVALIDARG;
        const auto from = static_cast<std::int64_t>(origins[origin]);
        // Compares without adding first, because from + offset could overflow. With 10 bytes, -10
        // from End is accepted and -11 is not.
        if (offset < -from || offset > static_cast<std::int64_t>(c_largest) - from) return E_INVALIDARG;
        m_position = static_cast<std::size_t>(from + offset);
        if (position) *position = m_position;
        return S_OK;
    }

private:
    // The maximum size of the stream, far more than any DTM saves. Without a limit, a write at an invalid position
    // could use up all the memory.
    static constexpr std::size_t c_largest = std::numeric_limits<std::int32_t>::max();

    std::vector<std::uint8_t> m_content;
    std::size_t m_position = 0;
};

std::uint64_t SeekTo(IStream& stream, std::int64_t offset, IStream::Origin origin)
{
    std::uint64_t position = 0;
    ThrowIfFailed(stream.Seek(offset, origin, &position));
    return position;
}
} // namespace

ComPtr<IStream> MakeMemoryStream(std::span<const std::uint8_t> content) { return MakeObject<MemoryStream>(content); }

std::uint64_t RemainingBytes(IStream& stream)
{
    const std::uint64_t position = SeekTo(stream, 0, IStream::Current);
    const std::uint64_t end = SeekTo(stream, 0, IStream::End);
    SeekTo(stream, static_cast<std::int64_t>(position), IStream::Start);
    return end - std::min(position, end);
}

StreamReadResult ReadBytes(IStream& stream, void* bytes, std::uint32_t count)
{
    StreamReadResult total{S_OK, 0};
    // One Read may deliver fewer bytes than requested, so ask again for the rest. If 10 bytes are
    // wanted and the calls yield 4, 4 and 0, the result is S_OK with a count of 8.
    while (total.count < count) {
        std::uint32_t read = 0;
        const std::uint32_t left = count - total.count;
        total.result = stream.Read(static_cast<std::uint8_t*>(bytes) + total.count, left, &read);
        // A stream that returns more bytes than requested is broken, so ignore the bytes from this call.
        if (read > left) return {E_FAIL, total.count};
        total.count += read;
        if (total.result != S_OK || read == 0) break;
    }
    return total;
}

std::vector<std::uint8_t> ReadAllBytes(IStream& stream)
{
    SeekTo(stream, 0, IStream::Start);
    std::vector<std::uint8_t> content;
    std::array<std::uint8_t, 65536> piece;
    while (true) {
        const StreamReadResult read = ReadBytes(stream, piece.data(), piece.size());
        ThrowIfFailed(read.result);
        content.insert(content.end(), piece.begin(), piece.begin() + read.count);
        // A short piece marks the end. A stream of exactly 65536 bytes takes a second round, which
        // adds nothing.
        if (read.count < piece.size()) return content;
    }
}
