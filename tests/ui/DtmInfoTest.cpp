/*
 * Parses a DTMInfo element for each DTM state and checks the two answers derived from it. Only
 * Online counts as online, while communication counts as set in every listed named state except
 * Configured, even in Aborted.
 */
#include "ui/framework/DtmInfo.h"

#include <gtest/gtest.h>

TEST(DtmInfo, ReportsWhetherTheDtmCanReachItsDevice)
{
    const struct
    {
        std::u16string_view state;
        std::optional<bool> isOnline, hasCommunication;
    } cases[] = {{u"Configured", false, false},    {u"CommunicationSet", false, true}, {u"GoingOnline", false, true},
                 {u"Online", true, true},          {u"GoingOffline", false, true},     {u"Aborted", false, true},
                 {u"", std::nullopt, std::nullopt}};
    for (const auto& [state, isOnline, hasCommunication] : cases) {
        SCOPED_TRACE(ToUtf8(state));
        const DtmInfo info = ParseDtmInfo(u"<DTMInfo name='' state='" + Text(state) + u"'/>");
        EXPECT_EQ(info.IsOnline(), isOnline);
        EXPECT_EQ(info.IsCommunicationSet(), hasCommunication);
    }
    // Text that is not XML does not throw, but gives the same result as a default-constructed
    // DtmInfo.
    EXPECT_EQ(ParseDtmInfo(u"no document"), DtmInfo());
}
