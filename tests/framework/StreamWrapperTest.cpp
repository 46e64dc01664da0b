/*
 * Checks the byte format that CStreamWrapper writes and reads, and how it reports errors.
 * ToBytes() and FromBytes() run a value through a memory stream in one direction each, so the
 * tests can compare exact bytes. Failure() turns an exception into text: an error number, then the
 * HRESULT as a signed decimal number if there is one. The last test covers the choice of the read
 * position and counts the warnings that it logs.
 */
#include "framework/data/StreamWrapper.h"

#include "platform/ComObject.h"
#include "tests/framework/Failure.h"
#include "tests/framework/LogFile.h"

using Bytes = std::vector<std::uint8_t>;

namespace {

Bytes ToBytes(const Variant& value)
{
    const ComPtr<IStream> stream = CStreamWrapper::CreateMemoryStream();
    CStreamWrapper(stream).WriteVariant(value);
    return ReadAllBytes(*stream);
}

Variant FromBytes(const Bytes& bytes) { return CStreamWrapper(MakeMemoryStream(bytes)).ReadVariant(); }

// A stream on which each operation fails. Read and Seek return S_FALSE, which the SUCCEEDED macro
// accepts, so the wrapper passes the test only if it treats this code as an error too.
class FullStream final : public ComObject<IStream>
{
    HRESULT Read(void*, std::uint32_t, std::uint32_t*) override { return S_FALSE; }
    HRESULT Write(const void*, std::uint32_t, std::uint32_t*) override { return E_OUTOFMEMORY; }
    HRESULT Seek(std::int64_t, std::uint32_t, std::uint64_t*) override { return S_FALSE; }
};

} // namespace

TEST(StreamWrapper, StoresValuesWithTheirTypes)
{
    const struct
    {
        Variant value;
        // The type takes two bytes, low byte first, and the value follows. 258 is 1 * 256 + 2 and
        // becomes 2, 1. VARIANT_TRUE is -1, hence 0xFF, 0xFF. Text has a size of four bytes that
        // counts bytes and includes the final zero: "ab" gives (2 + 1) * 2 = 6, and the decimal
        // "-1.5" gives (4 + 1) * 2 = 10. An empty variant is stored like an empty string, and a
        // null object as a class id of 16 zero bytes.
        Bytes bytes;
    } cases[] = {
        {Variant::FromInteger(VT_I1, -2), {16, 0, 0xFE}},
        {Variant::FromInteger(VT_UI2, 258), {18, 0, 2, 1}},
        {true, {11, 0, 0xFF, 0xFF}},
        {1, {3, 0, 1, 0, 0, 0}},
        {Variant::FromInteger(VT_ERROR, E_POINTER), {10, 0, 3, 0x40, 0, 0x80}},
        {0.5, {5, 0, 0, 0, 0, 0, 0, 0, 0xE0, 0x3F}},
        {Variant::FromInteger(VT_I8, 1), {20, 0, 1, 0, 0, 0, 0, 0, 0, 0}},
        {u"ab", {8, 0, 6, 0, 0, 0, 'a', 0, 'b', 0, 0, 0}},
        {u"", {8, 0, 2, 0, 0, 0, 0, 0}},
        {Variant::ZeroOrNull(VT_BSTR), {8, 0, 0, 0, 0, 0}}, // A null string differs from an empty string.
        {Variant(), {0, 0, 2, 0, 0, 0, 0, 0}},
        {VariantFromText(VT_DECIMAL, u"-1.5"), {14, 0, 10, 0, 0, 0, '-', 0, '1', 0, '.', 0, '5', 0, 0, 0}},
        {Variant::ZeroOrNull(VT_UNKNOWN), {13, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0}},
    };
    for (const auto& [value, bytes] : cases) {
        EXPECT_EQ(ToBytes(value), bytes);
        const Variant back = FromBytes(bytes);
        // The type is compared directly, and the value by writing it again and comparing the
        // bytes.
        EXPECT_EQ(back.Type(), value.Type());
        EXPECT_EQ(ToBytes(back), bytes);
    }
}

TEST(StreamWrapper, DoesNotStoreComObjects)
{
    const ComPtr<IStream> object = MakeMemoryStream();
    // The number is E_NOINTERFACE.
    EXPECT_EQ(Failure([&] { ToBytes(Variant(static_cast<IUnknown*>(object.Get()))); }), "522 -2147467262");

    // Type 9 is VT_DISPATCH. The 16 bytes of the class id are read, but no object is created from
    // them: the type is kept and the pointer is null.
    const Variant restored = FromBytes({9, 0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16});
    EXPECT_EQ(restored.Type(), VT_DISPATCH);
    EXPECT_EQ(restored.Get().dispatch, nullptr);
}

TEST(StreamWrapper, RejectsDamagedValues)
{
    // Each entry breaks one rule of the format. In the entry for the size limit, the bytes 2, 0,
    // 0x10, 0 mean 0x100002 = 1048578, which is 2 more than 1 MiB.
    const Bytes cases[] = {
        {3},                              // The type has only 1 of its 2 bytes.
        {3, 0, 1, 0, 0},                  // The number has only 3 of its 4 bytes.
        {8, 0, 1, 0, 0, 0, 'a'},          // The string size is 1 byte, but each character takes 2.
        {8, 0, 3, 0, 0, 0, 'a', 0, 0},    // The string size is 3 bytes, but each character takes 2.
        {8, 0, 6, 0, 0, 0, 'a', 0},       // The string has only 2 of its 6 bytes.
        {8, 0, 2, 0, 0x10, 0, 'a', 0},    // The string size is above the limit of 1 MiB.
        {13, 0, 0, 0, 0, 0},              // The object's class id has only 4 of its 16 bytes.
        {14, 0, 4, 0, 0, 0, 'x', 0, 0, 0} // A decimal value is stored as text, but "x" is not a number.
    };
    // A failing HRESULT has its top bit set and is negative as a signed number. The prefix
    // therefore accepts any failure code, but not S_FALSE, which would give "522 1".
    for (const Bytes& bytes : cases)
        EXPECT_TRUE(Failure([&] { FromBytes(bytes); }).starts_with("522 -")) << testing::PrintToString(bytes);
    // VT_NULL has no stored form, unlike the empty variant in the first test.
    EXPECT_TRUE(Failure([] { ToBytes(Variant::ZeroOrNull(VT_NULL)); }).starts_with("522 -"));

    // Three of the four bytes of a DWORD. The short read is reported as E_FAIL.
    const Bytes half = {1, 0, 0};
    EXPECT_EQ(Failure([&] { CStreamWrapper(MakeMemoryStream(half)).ReadDWORD(); }), "522 -2147467259");
}

TEST(StreamWrapper, ReportsTheErrorCodeOfAFailedStream)
{
    CStreamWrapper full(MakeObject<FullStream>());
    // The number is E_OUTOFMEMORY, passed on unchanged from FullStream::Write(). The "1" below is
    // S_FALSE from Read() and Seek().
    EXPECT_EQ(Failure([&] { full.WriteDWORD(1); }), "522 -2147024882");
    EXPECT_EQ(Failure([&] { full.WriteVariant(Variant(1)); }), "522 -2147024882");
    EXPECT_EQ(Failure([&] { full.ReadDWORD(); }), "522 1");
    EXPECT_EQ(Failure([&] { full.StoreSeekPointer(); }), "522 1");

    // The constructor accepts a null stream. The error comes with the first use, has its own
    // number, and carries no HRESULT after the space.
    CStreamWrapper noStream(nullptr);
    EXPECT_EQ(Failure([&] { noStream.ReadDWORD(); }), "528 ");
    EXPECT_EQ(Failure([&] { noStream.ReadString(); }), "528 ");
    EXPECT_EQ(Failure([&] { noStream.FindInitialReadPosition(); }), "528 ");
}

TEST(StreamWrapper, ReadsFromTheBeginningIfThePositionIsAtTheEnd)
{
    const struct
    {
        std::int64_t position;
        std::uint64_t remaining;
        // Position 0 is normal. Position 1 is kept, leaving 3 of 4 bytes, but causes one warning.
        // Position 4 is the end, so reading restarts at 0 with all 4 bytes and a second warning.
        std::size_t warnings;
    } cases[] = {{0, 4, 0}, {1, 3, 1}, {4, 4, 2}};
    for (const auto& [position, remaining, warnings] : cases) {
        // Created anew for each case, so that warnings of an earlier case are not counted.
        const LogFile log;
        const ComPtr<IStream> stream = MakeMemoryStream(Bytes(4));
        stream->Seek(position, IStream::Start, nullptr);
        CStreamWrapper wrapper(stream);
        wrapper.FindInitialReadPosition();
        EXPECT_EQ(RemainingBytes(*stream), remaining);

        const std::string records = log.Records();
        std::size_t count = 0;
        for (std::size_t at = records.find("Level: 2"); at != records.npos; at = records.find("Level: 2", at + 1))
            ++count;
        EXPECT_EQ(count, warnings) << records;

        // Moves away to show that FindInitialReadPosition() has also stored the position it chose.
        // For a start at 4, the restored position is 0, not the end.
        stream->Seek(0, IStream::End, nullptr);
        wrapper.RestoreSeekPointer();
        EXPECT_EQ(RemainingBytes(*stream), remaining);
    }
}
