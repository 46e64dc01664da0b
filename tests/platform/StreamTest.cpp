/*
 * Checks the stream in memory and the helper functions that read from any IStream. The memory
 * stream has one position for reading and writing, which the tests move with Seek to overwrite,
 * extend and leave gaps. SlowStream delivers its data in the smallest possible pieces, which shows
 * whether the helpers keep reading until they have enough bytes or the stream ends.
 */
#include "platform/Stream.h"

#include "platform/ComObject.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace {
// Returns one byte per read, and S_FALSE at the end. Streams from other programs may do this, too.
class SlowStream final : public ComObject<IStream>
{
public:
    // The length must not exceed 255. The position is a single byte and would wrap around before
    // it reached a greater length, so the stream would have no end.
    explicit SlowStream(int length) : m_length(length) {}

    // The bytes are 0, 1, 2 and so on, which lets a test check their order. `read` must not be
    // null here.
    HRESULT Read(void* bytes, std::uint32_t count, std::uint32_t* read) override
    {
        *read = count != 0 && m_position < m_length;
        if (*read == 0) return S_FALSE;
        *static_cast<std::uint8_t*>(bytes) = m_position++;
        return S_OK;
    }
    HRESULT Write(const void*, std::uint32_t, std::uint32_t*) override { return E_FAIL; }
    HRESULT Seek(std::int64_t, std::uint32_t, std::uint64_t*) override { return S_OK; }

private:
    int m_length;
    std::uint8_t m_position = 0;
};
} // namespace

TEST(Stream, ReadsWhatWasWritten)
{
    const ComPtr<IStream> stream = MakeMemoryStream();
    std::uint32_t count = 0;
    EXPECT_EQ(stream->Write("abcdef", 6, &count), S_OK);
    EXPECT_EQ(count, 6u);

    std::uint64_t position = 0;
    EXPECT_EQ(stream->Seek(-2, IStream::End, &position), S_OK);
    EXPECT_EQ(position, 4u);
    // Starts at position 4 of 6, so it replaces two bytes and appends one.
    EXPECT_EQ(stream->Write("EFG", 3, nullptr), S_OK);
    // The position is at the end now, but ReadAllBytes() returns the content from the start.
    EXPECT_EQ(ReadAllBytes(*stream), std::vector<std::uint8_t>({'a', 'b', 'c', 'd', 'E', 'F', 'G'}));

    EXPECT_EQ(stream->Seek(5, IStream::Start, nullptr), S_OK);
    EXPECT_EQ(RemainingBytes(*stream), 2u);
    char bytes[8];
    // A read that gets fewer bytes than requested still succeeds; the count tells how many are
    // valid.
    EXPECT_EQ(stream->Read(bytes, 8, &count), S_OK);
    EXPECT_EQ(count, 2u);
    EXPECT_EQ(std::string(bytes, 2), "FG");
    EXPECT_EQ(RemainingBytes(*stream), 0u);
}

TEST(Stream, FillsGapsWithZerosAndRejectsInvalidPositions)
{
    const ComPtr<IStream> stream = MakeMemoryStream();
    // A position behind the end is allowed. The stream grows when something is written there.
    EXPECT_EQ(stream->Seek(2, IStream::Start, nullptr), S_OK);
    EXPECT_EQ(RemainingBytes(*stream), 0u);
    EXPECT_EQ(stream->Write("a", 1, nullptr), S_OK);
    EXPECT_EQ(ReadAllBytes(*stream), std::vector<std::uint8_t>({0, 0, 'a'}));

    // The stream has 3 bytes, so this would be position -1.
    EXPECT_EQ(stream->Seek(-4, IStream::End, nullptr), E_INVALIDARG);
    EXPECT_EQ(stream->Seek(INT64_MAX, IStream::Current, nullptr), E_INVALIDARG);
    EXPECT_EQ(stream->Seek(INT64_MIN, IStream::Current, nullptr), E_INVALIDARG);
    EXPECT_EQ(stream->Seek(0, 3, nullptr), E_INVALIDARG);
    EXPECT_EQ(stream->SetSize(1), E_NOTIMPL);
}

TEST(Stream, ReadBytesContinuesAfterShortReads)
{
    std::uint8_t bytes[8] = {};
    StreamReadResult read = ReadBytes(*MakeObject<SlowStream>(5), bytes, 4);
    EXPECT_EQ(read.result, S_OK);
    EXPECT_EQ(read.count, 4u);
    EXPECT_EQ(bytes[3], 3);

    read = ReadBytes(*MakeObject<SlowStream>(5), bytes, 8);
    // S_FALSE reports that the stream ended early; the 5 bytes before the end are still delivered.
    EXPECT_EQ(read.result, S_FALSE);
    EXPECT_EQ(read.count, 5u);
    EXPECT_EQ(ReadAllBytes(*MakeObject<SlowStream>(200)).size(), 200u);
}
