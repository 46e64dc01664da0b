/*
 * Checks how a multiplexer model is chosen by name and how its installed modules decide which
 * channels are available. The fake multiplexer answers the configuration command with preset text,
 * ReadConfiguration() parses it, and IsChannelAvailable() shows the outcome. A separate test
 * covers channel names in error messages.
 */
#include "core/DeviceTypeInterface.h"

#include "core/ChannelNames.h"
#include "framework/base/BaseException.h"
#include "framework/base/LanguageSupport.h"
#include "framework/communication/IHartAccess.h"

#include <gtest/gtest.h>

namespace {

class Multiplexer final : public IHartAccess
{
public:
    Text response; // The response to command 242, or empty if the multiplexer does not respond.

    Text DataExchange(std::uint8_t command, HARTStatus&, std::u16string_view request) override
    {
        // EXPECT only records a mismatch, so the fake still answers a wrong request.
        EXPECT_EQ(command, 242);
        EXPECT_EQ(request, u"07");
        if (response.empty()) throw CBaseException(u"Multiplexer", BaseErrorCode::NoResponse);
        return response;
    }
};

} // namespace

TEST(DeviceTypeInterface, RecognizesModelsByTheirExactNames)
{
    EXPECT_EQ(CreateDeviceTypeInterface(u"Zorvik KX20 Multiplexer")->GetModelCode(), MuxModel::KX20);
    EXPECT_EQ(CreateDeviceTypeInterface(u"Zorvik RV90 HART Interface")->GetModelCode(), MuxModel::RV90);
    // Matching is case-sensitive, and an unknown name gives null instead of an exception.
    EXPECT_EQ(CreateDeviceTypeInterface(u"zorvik kx20 multiplexer"), nullptr);
    EXPECT_EQ(CreateDeviceTypeInterface(u""), nullptr);
}

TEST(DeviceTypeInterface, ReadsWhichModulesAreInstalled)
{
    const std::unique_ptr<CDeviceTypeInterface> type = CreateDeviceTypeInterface(u"Zorvik KX21/22 Multiplexer");
    // Returns "x" for each installed module and "-" for each missing one. There are 16 modules.
    const auto getInstalledModules = [&] {
        std::u16string modules;
        // Each module covers 16 loops, so comparing its first and last loop catches shifted
        // boundaries. The counter is an int because a std::uint8_t could never reach 256.
        for (int loop = 0; loop < 256; loop += 16) {
            const bool first = type->IsChannelAvailable(static_cast<std::uint8_t>(loop));
            EXPECT_EQ(type->IsChannelAvailable(static_cast<std::uint8_t>(loop + 15)), first);
            modules += first ? u'x' : u'-';
        }
        return modules;
    };
    EXPECT_EQ(getInstalledModules(), u"xxxxxxxxxxxxxxxx");

    Multiplexer multiplexer;
    // The response repeats the requested 07, then holds one bit per module, lowest bit first: 05
    // sets modules 0 and 2, and 80 sets module 15.
    multiplexer.response = u"070580";
    type->ReadConfiguration(multiplexer);
    EXPECT_EQ(getInstalledModules(), u"x-x------------x");

    // These have a wrong first byte, too few digits, no response (the fake throws) and a space.
    // Each must leave the last valid configuration in place.
    for (const std::u16string_view invalidResponse : {u"060100", u"0701", u"", u"07 01"}) {
        multiplexer.response = invalidResponse;
        type->ReadConfiguration(multiplexer);
        EXPECT_EQ(getInstalledModules(), u"x-x------------x");
    }

    type->ResetConfiguration();
    EXPECT_EQ(getInstalledModules(), u"xxxxxxxxxxxxxxxx");
}

TEST(ChannelNames, AppearInErrorMessages)
{
    GetLanguageSupport().SetText(u"error_channel_not_exist", u"There is no {1}.");
    EXPECT_EQ(FormatChannelNotExistMessage(GetChannelName(6)), u"There is no Channel_006.");
}
