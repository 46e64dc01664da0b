#include "common/BinaryData.h"

#include "tests/platform/FailureOf.h"

#include <gtest/gtest.h>

#include <cstdint>
#include <new>

TEST(BinaryData, GrowsAsItIsWritten)
{
    CBinaryData data;
    const std::uint8_t bytes[] = {0xA1, 0xA2};
    data.Write(bytes, 2, 5);
    EXPECT_EQ(data.ToHexString(), u"0000000000A1A2");
    data.Write(bytes, 2, 1);
    EXPECT_EQ(data.ToHexString(), u"00A1A20000A1A2");
    EXPECT_EQ(data.AppendByte(7), 7u);
    EXPECT_THROW(data.Write(bytes, 2, SIZE_MAX), std::bad_alloc);

    data.SetData(bytes, 1);
    data.Write(bytes, 1, 3);
    EXPECT_EQ(data.ToHexString(), u"A10000A1"); // The gap contains zeros, not the previous content.
}

TEST(BinaryData, SupportsBothByteOrders)
{
    CBinaryData data;
    data.AppendWord(0x1234);
    data.SetByteOrder(ByteOrder::BigEndian);
    EXPECT_EQ(data.AppendWord(0x1234), 2u);
    EXPECT_EQ(data.ToHexString(), u"34121234");
    EXPECT_EQ(data.ReadWord(2), 0x1234);
    EXPECT_EQ(data.ReadWord(3), 0x3400); // One byte is left, so the missing byte is read as 0.
    data.SetByteOrder(ByteOrder::Native);
    EXPECT_EQ(data.ReadWord(3), 0x0034);
}

TEST(BinaryData, ReadsNothingBeyondItsEnd)
{
    CBinaryData data;
    data.FromHexString(u"01 02 03 04 05 06", true);
    std::uint8_t bytes[10] = {};
    EXPECT_EQ(data.Read(bytes, 10, 4), 2u);
    EXPECT_EQ(bytes[1], 6);
    EXPECT_EQ(data[5], 6);
    EXPECT_EQ(FailureOf([&] { data.ReadByte(6); }), "Invalid index at CBinaryData::Read");
    EXPECT_EQ(FailureOf([&] { data[6]; }), "invalid_argument: Invalid index at CBinaryData::operator[]");
}

TEST(BinaryData, CanBeFilledFromItsOwnContent)
{
    CBinaryData data;
    data.FromHexString(u"010203", false);
    data.Write(data.GetData(), 3, 3); // The buffer must grow, which moves its content.
    data.Write(data.GetData(), 3, 1); // Source and destination overlap.
    EXPECT_EQ(data.ToHexString(), u"010102030203");
    data.SetData(data.GetData() + 2, 2);
    EXPECT_EQ(data.ToHexString(), u"0203");
    const CBinaryData& same = data;
    data = same;
    EXPECT_EQ(data.ToHexString(), u"0203");
}

TEST(BinaryData, ToHexStringFailsAfterClearButNotAfterFree)
{
    CBinaryData data;
    EXPECT_EQ(data.ToHexString(), u"");
    data.AppendByte(1);
    data.Clear();
    EXPECT_EQ(FailureOf([&] { data.ToHexString(); }), "invalid_argument: Input values are inconsistent");
    data.Free();
    EXPECT_EQ(data.ToHexString(), u"");
    data.AppendByte(1);
    data.FromHexString(u"", false);
    EXPECT_EQ(data.ToHexString(), u"");
}
