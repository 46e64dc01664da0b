#include "framework/frame/UserInfo.h"

#include "framework/base/XMLLoader.h"
#include "tests/framework/Failure.h"

#include <gtest/gtest.h>

TEST(UserInfo, ReadsTheUserInformationDocument)
{
    ASSERT_TRUE(GetXMLLoader().LoadSchemaCache(FDT_1_2_1_SCHEMAS));
    CUserInfo user;
    EXPECT_EQ(user.GetUserLevel(), FdtUserLevel::Observer);
    EXPECT_EQ(Failure([&] { user.IsAdministrator(); }), "528 ");
    EXPECT_EQ(Failure([&] { user.IsOEMService(); }), "528 ");

    user.LoadFromXML(u"<FDT xmlns='x-schema:FDTUserInformationSchema.xml' userLevel='planningEngineer' "
                     u"administrator='1' oemService='true'/>");
    EXPECT_EQ(user.GetUserLevel(), FdtUserLevel::PlanningEngineer);
    EXPECT_TRUE(user.IsAdministrator());
    EXPECT_FALSE(user.IsOEMService()); // Only "1" is true.

    EXPECT_TRUE(Failure([&] {
                    user.LoadFromXML(u"<FDT xmlns='x-schema:FDTUserInformationSchema.xml' userLevel='guest'/>");
                }).starts_with("526 "));
    EXPECT_EQ(user.GetUserLevel(), FdtUserLevel::PlanningEngineer);

    // Unlike the invalid document above, a document of the wrong type also discards the previous document. The user
    // level returns to its default.
    EXPECT_EQ(Failure([&] { user.LoadFromXML(u"<FDT xmlns='x-schema:DTMDeviceListSchema.xml'><DeviceList/></FDT>"); }),
              "526 x-schema:FDTUserInformationSchema.xml");
    EXPECT_EQ(user.GetUserLevel(), FdtUserLevel::Observer);
}
