/*
 * Tests the byte buffer that holds numbers, byte arrays and hexadecimal text. A buffer has one
 * selected byte order, which applies to numbers when they are appended and again when they are
 * read, so both must use the same setting. The tests also fix the behavior at the edges: reads
 * across the end, gaps left by writes, unused capacity, and values or offsets that are too large.
 */
#include "DeviceModel/parameters/BinaryBuffer.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <functional>
#include <limits>
#include <new>
#include <stdexcept>

namespace {

constexpr std::array<std::uint8_t, 3> c_block = {1, 2, 3};

// Appends a value of each type and returns the content as a hexadecimal string.
std::string AppendEachType(CBinaryBuffer& buffer)
{
    buffer.AppendUInt8(0x12);
    buffer.AppendInt8(-2);
    buffer.AppendUInt16(0x1234);
    buffer.AppendInt16(-2);
    buffer.AppendUInt24(0x123456);
    buffer.AppendInt24(-2);
    buffer.AppendUInt32(0x12345678);
    buffer.AppendInt32(-2);
    buffer.AppendFloat(1.5F);
    // The result is the offset of the new value: 1 + 1 + 2 + 2 + 3 + 3 + 4 + 4 + 4 = 24.
    EXPECT_EQ(buffer.AppendDouble(-1.5), 24U);
    return ToUtf8(buffer.ToHexString());
}

// Returns the message of the exception that `work` throws, or "nothing" if `work` succeeds.
template <typename Exception>
std::string MessageOf(const std::function<void()>& work)
{
    // Exceptions of other types are not caught and fail the test, so callers check the type along
    // with the message.
    try {
        work();
    } catch (const Exception& error) {
        return error.what();
    }
    return "nothing";
}

} // namespace

TEST(BinaryBuffer, StoresValuesInTheSelectedByteOrder)
{
    CBinaryBuffer native;
    EXPECT_EQ(AppendEachType(native), "12FE3412FEFF563412FEFFFF78563412FEFFFFFF0000C03F000000000000F8BF");
    CBinaryBuffer bigEndian;
    bigEndian.SetByteOrder(ByteOrder::BigEndian);
    EXPECT_EQ(AppendEachType(bigEndian), "12FE1234FFFE123456FFFFFE12345678FFFFFFFE3FC00000BFF8000000000000");

    for (const CBinaryBuffer* buffer : {&native, &bigEndian}) {
        EXPECT_EQ(buffer->ReadUInt8(0), 0x12);
        EXPECT_EQ(buffer->ReadInt8(1), -2);
        EXPECT_EQ(buffer->ReadUInt16(2), 0x1234);
        EXPECT_EQ(buffer->ReadInt16(4), -2);
        EXPECT_EQ(buffer->ReadUInt24(6), 0x123456U);
        // The sign must be extended from 24 to 32 bits, or FFFFFE would be read as 16777214.
        EXPECT_EQ(buffer->ReadInt24(9), -2);
        EXPECT_EQ(buffer->ReadUInt32(12), 0x12345678U);
        EXPECT_EQ(buffer->ReadInt32(16), -2);
        EXPECT_EQ(buffer->ReadFloat(20), 1.5F);
        EXPECT_EQ(buffer->ReadDouble(24), -1.5);
    }
}

TEST(BinaryBuffer, OnlyAppendBytesReversesByteArraysIfBigEndian)
{
    CBinaryBuffer buffer;
    buffer.SetByteOrder(ByteOrder::BigEndian);
    buffer.Assign(c_block);
    // Adds 03 02 01, while Assign() and Write() keep the given order.
    buffer.AppendBytes(c_block);
    buffer.Write(c_block, 6);
    EXPECT_EQ(buffer.ToHexString(), u"010203030201010203");
}

TEST(BinaryBuffer, ReadsMissingBytesAsZerosButRejectsAnIndexPastTheEnd)
{
    CBinaryBuffer buffer;
    buffer.Assign(c_block);
    std::array<std::uint8_t, 8> bytes{};
    EXPECT_EQ(buffer.Read(bytes, 1), 2U);
    // The bytes are 02 03 00 00. The missing ones are the high bytes here, but the low bytes in
    // big-endian order.
    EXPECT_EQ(buffer.ReadUInt32(1), 0x0302U);
    buffer.SetByteOrder(ByteOrder::BigEndian);
    EXPECT_EQ(buffer.ReadUInt32(1), 0x02030000U);
    // Index 3 equals the size, so there is not even a first byte to read.
    EXPECT_EQ(MessageOf<std::runtime_error>([&] { buffer.ReadUInt8(3); }), "Invalid index at CBinaryBuffer::Read");
}

TEST(BinaryBuffer, FillsGapsAndSpareCapacityWithZeros)
{
    CBinaryBuffer buffer(16);
    EXPECT_EQ(buffer.GetSize(), 0U);
    EXPECT_EQ(std::count(buffer.GetData(), buffer.GetData() + 16, 0), 16);
    EXPECT_EQ(buffer.ToHexString(), u"");

    // Leaves FF bytes in memory. The shorter content that follows ends at offset 2, so Write() at
    // offset 4 must clear offsets 2 and 3.
    buffer.SetFromHexString(u"FFFFFFFFFF", false);
    buffer.SetFromHexString(u"0A 0B", true);
    buffer.Write(c_block, 4);
    EXPECT_EQ(buffer.ToHexString(), u"0A0B0000010203");

    buffer.Assign({});
    EXPECT_EQ(buffer.GetData(), nullptr);
    // Two empty buffers are equal even if their capacities differ.
    EXPECT_EQ(buffer, CBinaryBuffer(4));
}

TEST(BinaryBuffer, RejectsValuesThatDoNotFit)
{
    CBinaryBuffer buffer;
    // 0x1000000 is one more than the largest UInt24, and 0x800000 is one more than the largest
    // Int24.
    EXPECT_EQ(MessageOf<std::range_error>([&] { buffer.AppendUInt24(0x1000000); }), "Value is too large for an UInt24");
    EXPECT_EQ(MessageOf<std::range_error>([&] { buffer.AppendInt24(0x800000); }), "Value is too large for an Int24");
    EXPECT_EQ(MessageOf<std::range_error>([&] { buffer.WriteUInt24(0x1000000, 0); }), "Value is too large for UInt24");
    EXPECT_EQ(MessageOf<std::range_error>([&] { buffer.WriteInt24(0x800000, 0); }), "Value is too large for Int24");
    // The end offset, 4294967294 + 3, would wrap to 1 in 32 bits and make the buffer far too
    // small.
    EXPECT_EQ(MessageOf<std::bad_alloc>([&] { buffer.Write(c_block, std::numeric_limits<std::uint32_t>::max() - 1); }),
              "No memory at CBinaryBuffer::EnsureSize");
    EXPECT_EQ(buffer.GetSize(), 0U);
}
