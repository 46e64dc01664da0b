#include "common/PackedASCII.h"

#include <gtest/gtest.h>

#include <array>

TEST(PackedASCII, StoresFourCharactersInThreeBytes)
{
    const std::vector<std::uint8_t> bytes{0x50, 0x54, 0xD4, 0xC7, 0x2C, 0xF4};
    EXPECT_EQ(DecodeFromPackedASCII(bytes), u"TEST1234");
    EXPECT_EQ(EncodeToPackedASCII(u"TEST1234"), bytes);
    EXPECT_EQ(DecodeFromPackedASCII(EncodeToPackedASCII(u"a-1_\u00B0")), u"A-1_?   ");
    EXPECT_EQ(DecodeFromPackedASCII(std::array<std::uint8_t, 6>{}), u"????????");
    EXPECT_THROW(DecodeFromPackedASCII(std::array<std::uint8_t, 5>{}), std::invalid_argument);
}
