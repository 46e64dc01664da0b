#include "common/StringUtilities.h"

#include "platform/ComObject.h"
#include "platform/Stream.h"
#include "tests/platform/FailureOf.h"

#include <gtest/gtest.h>

namespace {
using Bytes = std::vector<std::uint8_t>;

class ReadOnlyStream final : public ComObject<IStream>
{
    HRESULT Read(void*, std::uint32_t, std::uint32_t*) override { return S_FALSE; }
    HRESULT Write(const void*, std::uint32_t, std::uint32_t*) override { return S_FALSE; }
    HRESULT Seek(std::int64_t, std::uint32_t, std::uint64_t*) override { return E_NOTIMPL; }
};

} // namespace

TEST(StringUtilities, ComparesWithAndWithoutRegardToCase)
{
    EXPECT_TRUE(CStringUtilities::Compare(u"", {}, false));
    EXPECT_TRUE(CStringUtilities::Compare(u"abc", u"ABC", true));
    EXPECT_FALSE(CStringUtilities::Compare(u"abc", u"ABC", false));
    EXPECT_FALSE(CStringUtilities::Compare(u"ä", u"Ä", true));
    EXPECT_FALSE(CStringUtilities::Compare(u"ab", u"abc", true));
}

TEST(StringUtilities, RemovesSurroundingWhitespace)
{
    EXPECT_EQ(CStringUtilities::TrimLeft(u"  a b \u00A0 "), u"a b \u00A0 ");
    EXPECT_EQ(CStringUtilities::TrimRight(u" a b \t\r\n"), u" a b");
    EXPECT_EQ(CStringUtilities::Trim(u" a b\v "), u"a b\v");
    for (const auto trim : {CStringUtilities::TrimLeft, CStringUtilities::TrimRight, CStringUtilities::Trim}) {
        EXPECT_EQ(trim(u"   "), u"");
        EXPECT_EQ(trim(u""), u"");
    }
}

TEST(StringUtilities, ExtractsPartsOfAString)
{
    EXPECT_EQ(CStringUtilities::AfterLastOf(u"C:\\a/b\\x.xml", u"\\/"), u"x.xml");
    EXPECT_EQ(CStringUtilities::AfterLastOf(u"x.xml", u"\\/"), u"x.xml");
    EXPECT_EQ(CStringUtilities::BeforeFirstOf(u"1.2.3", u",."), u"1");
    EXPECT_EQ(CStringUtilities::BeforeFirstOf(u"12", u",."), u"12");
    EXPECT_EQ(CStringUtilities::Mid(u"abcde", 2, 3), u"cde");
    EXPECT_EQ(CStringUtilities::Mid(u"abcde", 3, 3), u"");
    EXPECT_EQ(CStringUtilities::Mid(u"abcde", 6, std::size_t(-6)), u"");
}

TEST(StringUtilities, ReplacesOnlyTheFirstOccurrence)
{
    EXPECT_EQ(CStringUtilities::Replace(u"{0} {0}", u"{0}", u"{0}!"), u"{0}! {0}");
    EXPECT_EQ(CStringUtilities::Replace(u"none", u"{0}", u"x"), u"none");
}

TEST(StringUtilities, FindsSubstrings)
{
    EXPECT_TRUE(CStringUtilities::Contains(u"abc", u""));
    EXPECT_TRUE(CStringUtilities::StartsWith(u"abc", u"ab"));
    EXPECT_FALSE(CStringUtilities::StartsWith(u"xab", u"ab"));
    EXPECT_TRUE(CStringUtilities::EndsWith(u"aaa", u"aa"));
    EXPECT_TRUE(CStringUtilities::EndsWith(u"aaa", u""));
    EXPECT_FALSE(CStringUtilities::EndsWith(u"a", u"aa"));
}

TEST(StringUtilities, WritesStringsToStreamsAndReadsThemAgain)
{
    const ComPtr<IStream> stream = MakeMemoryStream();
    CStringUtilities::WriteToStream(u"aß", stream.Get());
    CStringUtilities::WriteToStream(u"", stream.Get());
    EXPECT_EQ(ReadAllBytes(*stream), Bytes({4, 0, 0, 0, 'a', 0, 0xDF, 0, 0, 0, 0, 0}));

    stream->Seek(0, IStream::Start, nullptr);
    EXPECT_EQ(CStringUtilities::ReadFromStream(stream.Get()), u"aß");
    EXPECT_EQ(CStringUtilities::ReadFromStream(stream.Get()), u"");
    EXPECT_EQ(CStringUtilities::ReadFromStream(stream.Get()), u""); // The stream has ended.
}

TEST(StringUtilities, RejectsStreamsWithDamagedStrings)
{
    const Bytes streams[] = {
        {0xFE, 0xFF, 0xFF, 0xFF, 'a', 0}, // A length of 4 GB
        {4, 0, 0, 0, 'a', 0},             // Truncated
        {3, 0, 0, 0, 'a', 0, 'b', 0},     // Half a code unit
        {0, 0},                           // Half a length field
    };
    for (const Bytes& bytes : streams)
        EXPECT_EQ(FailureOf([&] { CStringUtilities::ReadFromStream(MakeMemoryStream(bytes).Get()); }),
                  "CStringUtilities::ReadFromStream: Failed writing to stream. HRESULT=-2147467259");
}

TEST(StringUtilities, ThrowsIfTheStreamIsNullOrFails)
{
    EXPECT_EQ(FailureOf([] { CStringUtilities::WriteToStream(u"a", nullptr); }),
              "invalid_argument: CStringUtilities::WriteToStream: Stream is null");
    EXPECT_EQ(FailureOf([] { CStringUtilities::ReadFromStream(nullptr); }),
              "invalid_argument: CStringUtilities::ReadFromStream: Stream is null");

    const ComPtr<IStream> stream = MakeObject<ReadOnlyStream>();
    EXPECT_EQ(FailureOf([&] { CStringUtilities::WriteToStream(u"a", stream.Get()); }),
              "CStringUtilities::WriteToStream: Failed writing to stream. HRESULT=1");
    EXPECT_EQ(FailureOf([&] { CStringUtilities::ReadFromStream(stream.Get()); }),
              "CStringUtilities::ReadFromStream: Failed writing to stream. HRESULT=1");
}
