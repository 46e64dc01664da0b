/*
 * Exercises three independent helpers of the device model: the logger reached through the common
 * services, the two-way lookup between ids and names, and the interfaces object that hands out a
 * connection. Each test builds its own objects, so no state passes from one test to the next.
 */
#include "DeviceModel/CommonServices.h"

#include "DeviceModel/BaseLibraryInterfaces.h"
#include "framework/base/BaseException.h"
#include "tests/framework/LogFile.h"

TEST(DeviceModelLogger, WritesToTheProcessLog)
{
    const LogFile log;
    {
        // The enclosing block destroys the services before the log is read. Otherwise the
        // "terminated" record would be missing.
        CCommonServices services;
        for (const std::uint32_t level : {0, 1, 2, 3, 7}) // Levels 3 and 7 mean "trace" and are not logged.
            services.GetDeviceModelLogger().Log(static_cast<ModelLogLevel>(level), u"message", u"detail");
    }
    // Model levels 0, 1 and 2 appear in the log as levels 1, 2 and 3.
    EXPECT_EQ(log.Records(), "Level: 3, >>DeviceModel<<\n\nDevice Model Logger created.\n\n"
                             "Level: 1, >>DeviceModel<<\n\nmessage\ndetail\n"
                             "Level: 2, >>DeviceModel<<\n\nmessage\ndetail\n"
                             "Level: 3, >>DeviceModel<<\n\nmessage\ndetail\n"
                             "Level: 3, >>DeviceModel<<\n\nDevice Model Logger terminated.\n\n");
}

TEST(LookupService, KeepsTheFirstNameOfAnIdAndTheFirstIdOfAName)
{
    CLookupService names;
    // The id is printed as a signed number, so 0xFFFFFFFF becomes -1.
    EXPECT_EQ(names.GetNameForID(0xFFFFFFFF), u"No name for -1");
    names.RegisterName(5, u"a");
    names.RegisterName(5, u"b");
    names.RegisterName(6, u"a");
    EXPECT_EQ(names.GetNameForID(5), u"a");
    EXPECT_EQ(names.GetNameForID(6), u"a");
    EXPECT_EQ(names.GetIDForName(u"a"), 5U);
    // The rejected second name "b" does not rename id 5, but it still leads back to it.
    EXPECT_EQ(names.GetIDForName(u"b"), 5U);
    try {
        // Lookup by name is case-sensitive.
        names.GetIDForName(u"A");
        FAIL();
    } catch (const CBaseException& error) {
        EXPECT_EQ(error.GetErrorText(), u"no id for name A found");
    }
}

TEST(BaseLibraryInterfaces, ProvideTheHartConnectionThroughADynamicCast)
{
    auto* const connection = reinterpret_cast<CHartAccessSynchron*>(0x10); // This test never dereferences the pointer.
    const CHartBaseLibraryInterfaces hart(connection, nullptr, nullptr, "/modules", nullptr, nullptr, nullptr, nullptr,
                                          nullptr);
    const CBaseLibraryInterfaces& interfaces = hart;
    EXPECT_EQ(interfaces.GetModuleDirectory(), "/modules");
    EXPECT_EQ(dynamic_cast<const CHartBaseLibraryInterfaces&>(interfaces).GetHartAccessSynchron(), connection);
}
