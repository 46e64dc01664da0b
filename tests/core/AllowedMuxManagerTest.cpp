#include "core/AllowedMuxManager.h"

#include "common/Encryptography.h"
#include "core/Configurator.h"
#include "framework/base/BaseException.h"
#include "platform/Files.h"
#include "platform/Settings.h"

#include <gtest/gtest.h>

#include <fstream>

namespace {

constexpr AllowedDeviceEntry c_kx20 = {64, 239, MuxModel::KX20};
constexpr std::string_view c_kx20List =
    "<AllowedDevices><Device manufacturerId='64' deviceTypeId='239' deviceType='KX20'/></AllowedDevices>";

std::filesystem::path GetTestFile() { return Settings::HomeFolder() / "allowed.data"; }

std::string Scramble(std::string_view content)
{
    std::vector<std::uint8_t> bytes(content.begin(), content.end());
    Encryptography encryptography;
    encryptography.SetKey(c_defaultScrambleKey);
    encryptography.Crypt(bytes);
    return {bytes.begin(), bytes.end()};
}

CAllowedMuxManager WriteAndLoadList(std::string_view content)
{
    std::ofstream(GetTestFile(), std::ios::binary) << Scramble(content);
    CAllowedMuxManager list;
    list.LoadAllowedDevices(GetTestFile(), c_defaultScrambleKey);
    return list;
}

std::string ToUtf16(std::string_view text)
{
    std::string bytes = "\xFF\xFE";
    for (const char c : text)
        bytes.append({c, '\0'});
    return bytes;
}

} // namespace

TEST(AllowedMuxManager, ReadsScrambledLists)
{
    EXPECT_TRUE(Scramble(c_kx20List).starts_with("\x3D\x43\x6F\x68\x6A\x71\x62\x65"));
    EXPECT_TRUE(Scramble(c_kx20List).ends_with("\x66\x63\x74\x3F"));
    EXPECT_TRUE(Scramble(ToUtf16(c_kx20List)).starts_with("\xFE\xFC\x3F\x04"));

    // Load the list as plain text, as UTF-16, with a UTF-8 byte order mark, and with garbage after a NUL character.
    for (const std::string& content :
         {std::string(c_kx20List), ToUtf16(c_kx20List), "\xEF\xBB\xBF" + std::string(c_kx20List),
          std::string(c_kx20List) + std::string("\0<", 2)}) {
        const CAllowedMuxManager list = WriteAndLoadList(content);
        EXPECT_TRUE(list.IsAllowed(c_kx20)) << content;
        EXPECT_FALSE(list.IsAllowed({64, 239, MuxModel::KX10}));
        EXPECT_FALSE(list.IsAllowed({64, 238, MuxModel::KX20}));
        EXPECT_FALSE(list.IsAllowed({63, 239, MuxModel::KX20}));
    }
}

TEST(AllowedMuxManager, SkipsUnknownModelsButRejectsListsWithInvalidNumbers)
{
    const struct
    {
        std::string attributes;
        bool isRestOfListValid;
    } cases[] = {
        {"manufacturerId='64' deviceTypeId='238' deviceType='KX20 '", true},
        {"manufacturerId='64' deviceTypeId='238' deviceType='kx20'", true},
        {"manufacturerId='64' deviceTypeId='238'", true},
        {"manufacturerId='256' deviceTypeId='238' deviceType='KX20'", false},
        {"manufacturerId='64' deviceTypeId='' deviceType='KX20'", false},
        {"manufacturerId='64' deviceType='unknown'", false},
    };
    for (const auto& [attributes, isRestOfListValid] : cases) {
        const CAllowedMuxManager list = WriteAndLoadList("<a>" + std::string(c_kx20List) + "<AllowedDevices><Device " +
                                                         attributes + "/></AllowedDevices></a>");
        EXPECT_EQ(list.IsAllowed(c_kx20), isRestOfListValid) << attributes;
        EXPECT_FALSE(list.IsAllowed({64, 238, MuxModel::KX20})) << attributes;
        EXPECT_FALSE(list.IsAllowed({64, 238, MuxModel::Unknown})) << attributes;
    }
}

TEST(AllowedMuxManager, AllowsNothingAfterAFailedLoad)
{
    const std::vector<std::uint8_t> otherKey = {1}, noKey;
    CAllowedMuxManager list = WriteAndLoadList(c_kx20List);
    list.LoadAllowedDevices(Settings::HomeFolder() / "missing", c_defaultScrambleKey);
    EXPECT_FALSE(list.IsAllowed(c_kx20));

    list = WriteAndLoadList(c_kx20List);
    list.LoadAllowedDevices(GetTestFile(), otherKey);
    EXPECT_FALSE(list.IsAllowed(c_kx20));

    list = WriteAndLoadList(c_kx20List);
    list.LoadAllowedDevices(GetTestFile(), noKey);
    EXPECT_FALSE(list.IsAllowed(c_kx20));

    EXPECT_FALSE(WriteAndLoadList("").IsAllowed(c_kx20));
}

TEST(Configurator, ReadsUnscrambledTextFilesAndReportsErrors)
{
    std::ofstream(GetTestFile(), std::ios::binary) << std::string(1000, 'x') + "ü";
    EXPECT_EQ(Configurator().LoadTextFile(GetTestFile()), Text(1000, u'x') + u"ü");

    try {
        Configurator().LoadTextFile(Settings::HomeFolder() / "missing");
        FAIL();
    } catch (const CBaseException& error) {
        EXPECT_EQ(error.GetErrorCode(), BaseErrorCode::StandardException);
        EXPECT_NE(error.GetDetailText().find(u"Failed opening file!"), Text::npos);
        EXPECT_TRUE(error.GetLocation().starts_with(u"Configurator::LoadTextFile"));
    }
}
