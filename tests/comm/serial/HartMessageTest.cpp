#include "comm/serial/HartMessage.h"

#include "comm/serial/Serial.h"
#include "peers/multiplexer/SerialLine.h"

#include <gtest/gtest.h>

namespace {

Bytes RawBytes(const CHartMessage& message)
{
    return Bytes(message.GetRawBytes().begin(), message.GetRawBytes().end());
}

TEST(HartMessage, BuildsRequests)
{
    CHartMessage message;
    EXPECT_EQ(message.Build(), 0x82);
    EXPECT_EQ(RawBytes(message), ParseHex("FFx20 02 80 00 00 82"));

    message.SetLongAddress(0xD1, 0x05, 1, 2, 3); // The frame contains only the lower six bits of 0xD1.
    message.SetCommand(247);
    message.AppendDataByte(1);
    EXPECT_EQ(message.Build(), 0xE1);
    EXPECT_EQ(RawBytes(message), ParseHex("FFx20 82 91 05 01 02 03 F7 01 01 E1"));

    message.SetMaster(false);
    message.SetBurst(true);
    message.Build();
    EXPECT_EQ(RawBytes(message)[21], 0x51);
}

TEST(HartMessage, ReadsAFrameAndBuildsItAgain)
{
    const Bytes response = ParseHex("FFx5 86 51 05 01 02 03 03 04 08 40 AA 55 FD");
    CHartMessage message;
    EXPECT_FALSE(message.LoadFromBytes(response)); // The checksum is wrong, but the fields are read anyway.
    EXPECT_EQ(RawBytes(message), response);
    EXPECT_EQ(message.GetFrameType(), CHartMessage::Response);
    EXPECT_EQ(message.GetCommand(), 3);
    EXPECT_EQ(message.GetStatus().responseCode, 0x08);
    EXPECT_EQ(message.GetStatus().deviceStatus, 0x40);
    ASSERT_EQ(message.GetDataLength(), 2);
    EXPECT_EQ(message.GetDataByte(1), 0x55);
    message.GetDataByte(2);

    message.Build();
    EXPECT_TRUE(message.Parse());
    const Bytes rebuilt = RawBytes(message);
    ASSERT_EQ(rebuilt.size(), response.size());
    EXPECT_TRUE(std::equal(rebuilt.begin(), rebuilt.end() - 1, response.begin()));
}

TEST(HartMessage, RejectsIncompleteFrames)
{
    struct
    {
        const char* bytes;
        std::size_t length; // The length of the frame, or 0 if there is no complete frame.
    } const cases[] = {
        {"", 0},
        {"FFx5", 0},
        {"FF FF 02 80 00", 0},
        {"FF FF 02 80 00 00", 0},
        {"FF FF 02 80 00 05 01", 0},
        {"FF FF 06 80 00 00 86", 0}, // A response without a status.
        {"FF FF 06 80 00 01 00 87", 0},
        {"FF FF 82 91 05 01 02 03 F7 01 01", 0},
        {"FF FF 02 80 00 00 82 11 22", 7}, // The last two bytes are not part of the frame.
        {"02 80 00 00 82", 5},
        {"FFx507 02 80 00 00 82", 512},
        {"FFx508 02 80 00 00 82", 0},
    };
    CHartMessage message;
    // Load a complete frame first, to check that LoadFromBytes() does not complete a truncated frame with old bytes.
    message.LoadFromBytes(ParseHex("FF FF 02 80 00 05 01 02 03 04 05 FF"));
    for (const auto& c : cases) {
        EXPECT_EQ(message.LoadFromBytes(ParseHex(c.bytes)), c.length != 0) << c.bytes;
        EXPECT_EQ(message.GetRawBytes().size(), c.length) << c.bytes;
    }
}

TEST(HartMessage, FindsFramesOnTheLine)
{
    struct
    {
        const char* line;
        const char* frame; // Null if no frame can be read.
    } const cases[] = {
        {"FF FF 06 80 00 02 00 00 84", "FF FF 06 80 00 02 00 00 84"},
        {"06 80 FF 01 FFx3 06 80 00 02 00 00 84", "FFx3 06 80 00 02 00 00 84"},
        {"FF 06 80 00 02 00 00 84", nullptr},
        {"FFx5 86 91 05 01 02 03 F7 03 00 00 01 E7", "FFx5 86 91 05 01 02 03 F7 03 00 00 01 E7"},
        {"FFx5 86 91 05 01 02 03 F7 03 00 00 01 00", "FFx5 86 91 05 01 02 03 F7 03 00 00 01 00"},
        {"FFx5 06 80 00 00 86", nullptr},
        {"FFx5 06 80 00 03 00 00", nullptr},
        {"FFx600", nullptr},
        {"FFx400 02 80 00 FA 00x251", nullptr},
        {"00x600 FFx5 06 80 00 02 00 00 84", nullptr},
    };
    SerialLine line;
    CSerial port;
    ASSERT_EQ(port.Open(line.Port(), 0, 0, true), 0u);
    port.SetTimeouts(0, 0, 50, 0, 0);
    for (const auto& c : cases) {
        port.Purge();
        line.Send(ParseHex(c.line));
        CHartMessage message;
        EXPECT_EQ(message.ReadFrom(port), c.frame ? 0 : CSerial::ERROR_TIMEOUT) << c.line;
        if (!c.frame) continue;
        EXPECT_EQ(RawBytes(message), ParseHex(c.frame)) << c.line;
    }
}

} // namespace
