/*
 * Checks which user level and rights CUserInfo reports before a document is loaded, after a valid
 * one, and after two rejected ones. The steps share one object, so each expectation depends on the
 * documents loaded before it.
 */
#include "framework/frame/UserInfo.h"

#include "framework/base/XMLLoader.h"
#include "tests/framework/Failure.h"

#include <gtest/gtest.h>

TEST(UserInfo, ReadsTheUserInformationDocument)
{
    ASSERT_TRUE(GetXMLLoader().LoadSchemaCache(FDT_1_2_1_SCHEMAS));
    CUserInfo user;
    EXPECT_EQ(user.GetUserLevel(), FdtUserLevel::Observer);
    // Before a document is loaded, the level has a default but the two rights have none, so asking
    // for them fails with error 528.
    EXPECT_EQ(Failure([&] { user.IsAdministrator(); }), "528 ");
    EXPECT_EQ(Failure([&] { user.IsOEMService(); }), "528 ");

    user.LoadFromXML(u"<FDT xmlns='x-schema:FDTUserInformationSchema.xml' userLevel='planningEngineer' "
                     u"administrator='1' oemService='true'/>");
    EXPECT_EQ(user.GetUserLevel(), FdtUserLevel::PlanningEngineer);
    EXPECT_TRUE(user.IsAdministrator());
    EXPECT_FALSE(user.IsOEMService()); // oemService is "true", but only "1" means true.

    // The level 'guest' makes the load fail with error 526, and the level from the earlier
    // document must survive that failure.
    EXPECT_TRUE(Failure([&] {
                    user.LoadFromXML(u"<FDT xmlns='x-schema:FDTUserInformationSchema.xml' userLevel='guest'/>");
                }).starts_with("526 "));
    EXPECT_EQ(user.GetUserLevel(), FdtUserLevel::PlanningEngineer);

    // A document of the wrong type resets the user level, unlike the invalid document above.
    EXPECT_EQ(Failure([&] { user.LoadFromXML(u"<FDT xmlns='x-schema:DTMDeviceListSchema.xml'><DeviceList/></FDT>"); }),
              "526 x-schema:FDTUserInformationSchema.xml");
    EXPECT_EQ(user.GetUserLevel(), FdtUserLevel::Observer);
}
