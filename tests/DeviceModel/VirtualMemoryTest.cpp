#include "DeviceModel/parameters/VirtualMemory.h"

#include "DeviceModel/parameters/NumberParameters.h"
#include "DeviceModel/parameters/Parameters.h"
#include "fdt/DtmNotification.h"
#include "tests/DeviceModel/TestParameterStore.h"
#include "tests/framework/LogFile.h"

#include <array>

using Ids = std::vector<std::uint32_t>;
using Notifications = NotificationRecorder::Notifications;

TEST(VirtualMemory, KeepsChangesInAWorkingCopyUntilTheyAreApplied)
{
    TestParameterStore store;
    NotificationRecorder userInterfaces(store.memory);
    CParameters registry;
    ASSERT_TRUE(registry.AddVirtualMemory(store.memory, 1));

    CNumericParameter& seven = *store.factory.CreateNumericParameter(7, u"", ValueType::EUInt16);
    CNumericParameter& eight = *store.factory.CreateNumericParameter(8, u"", ValueType::EUInt8);
    CNumericParameter& nine = *store.factory.CreateNumericParameter(9, u"", ValueType::EUInt24);
    EXPECT_EQ(store.ValuesAsHex(), "000000000000");

    seven.GetValueWrapper().SetUInt16(0x1234);
    EXPECT_EQ(store.ValuesAsHex(), "341200000000");
    EXPECT_EQ(userInterfaces.TakeNotifications(), Notifications());

    store.memory.CreateBeforeImage();
    eight.GetValueWrapper().SetUInt8(5);
    EXPECT_EQ(store.ValuesAsHex(), "341200000000");
    EXPECT_EQ(store.WorkingCopyAsHex(), "341205000000");
    EXPECT_EQ(store.memory.CollectModifiedParameters(), Ids{8});

    store.memory.WriteParameterData(9, std::array<std::uint8_t, 3>{1, 2, 3});
    EXPECT_EQ(store.ValuesAsHex(), "341200010203");
    EXPECT_EQ(store.WorkingCopyAsHex(), "341205010203");
    EXPECT_EQ(userInterfaces.TakeNotifications(), (Notifications{{DtmNotification::ValueReceived, u"9"}}));
    EXPECT_EQ(nine.GetTransmitState(), ValueSource::Device);

    CountingObserver::Counts counts;
    eight.AddObserver(std::make_unique<CountingObserver>(counts));
    eight.GetValueWrapper().SetUInt8(6);
    eight.GetValueWrapper().SetUInt8(6);
    EXPECT_EQ(store.ValuesAsHex(), "341200010203");
    EXPECT_EQ(store.WorkingCopyAsHex(), "341206010203");
    EXPECT_EQ(counts, (CountingObserver::Counts{1, 0}));
    EXPECT_EQ(userInterfaces.TakeNotifications(), (Notifications{{DtmNotification::ObservedValueChanged, u"8"}}));

    EXPECT_TRUE(store.memory.ApplyBeforeImage());
    EXPECT_EQ(store.ValuesAsHex(), "341206010203");
    EXPECT_TRUE(registry.WasBeforeImageApplied(1));
    EXPECT_FALSE(store.memory.ApplyBeforeImage());
    EXPECT_TRUE(registry.WasBeforeImageApplied(1));
    store.memory.ResetBeforeImageApplied();
    EXPECT_FALSE(registry.WasBeforeImageApplied(1));
}

TEST(VirtualMemory, StoresDeviceValuesWithoutDiscardingTheUsersChanges)
{
    TestParameterStore store;
    NotificationRecorder userInterfaces(store.memory);
    CNumericParameter& parameter = *store.factory.CreateNumericParameter(7, u"", ValueType::EUInt8);
    CountingObserver::Counts counts;
    parameter.AddObserver(std::make_unique<CountingObserver>(counts));

    store.memory.CreateBeforeImage();
    parameter.GetValueWrapper().SetUInt8(5);
    EXPECT_EQ(userInterfaces.TakeNotifications(), (Notifications{{DtmNotification::ObservedValueChanged, u"7"}}));

    const TestClock clock({2030, 1, 1, 0, 0, 0, 0});
    store.memory.WriteParameterData(7, std::array<std::uint8_t, 1>{0});
    EXPECT_EQ(store.WorkingCopyAsHex(), "05");
    EXPECT_EQ(userInterfaces.TakeNotifications(), (Notifications{{DtmNotification::ValueReceived, u"7"}}));
    EXPECT_EQ(counts, (CountingObserver::Counts{1, 1}));
    EXPECT_EQ(parameter.GetTimestamp(), Clock::UtcSeconds());
    EXPECT_THROW(store.memory.WriteParameterData(7, {}), std::invalid_argument);

    EXPECT_TRUE(store.memory.RefreshBeforeImage());
    EXPECT_EQ(store.WorkingCopyAsHex(), "00");
}

TEST(VirtualMemory, LogsUnknownAndDuplicateParameterIds)
{
    TestParameterStore store;
    store.factory.CreateCollection(5, u"");
    store.factory.CreateEnumParameter(6, u"", ValueType::EEnum8);
    const LogFile log;
    const std::string notFound = "Level: 1, >>DeviceModel<<\n\nAccess violation!\n##PARAMETER_ID_NOT_FOUND\n";
    EXPECT_EQ(store.memory.GetParameter(99), nullptr);
    EXPECT_EQ(log.Records(), notFound);

    const auto failure = [](auto get) -> std::string {
        try {
            get();
        } catch (const std::exception& error) {
            return error.what();
        }
        return "";
    };
    EXPECT_EQ(failure([&] { store.memory.GetPrimitiveParameter(99); }), "Parameter is unknown");
    EXPECT_EQ(log.Records(), notFound + notFound);
    EXPECT_EQ(failure([&] { store.memory.GetPrimitiveParameter(5); }), "Parameter is not of type primitive");
    EXPECT_EQ(failure([&] { store.memory.GetNumericParameter(6); }), "Parameter is not numeric");
    EXPECT_EQ(failure([&] { store.memory.GetParameterAt(2); }), "##INVALID_INDEX");
    EXPECT_EQ(store.memory.GetParameterAt(1), nullptr);
    EXPECT_FALSE(store.memory.HasParameter(1));

    CParameterBase* const replaced = store.memory.GetParameter(6);
    store.factory.CreateDateParameter(6, u"newer");
    EXPECT_EQ(store.memory.GetParameter(6)->GetName(), u"newer");
    EXPECT_EQ(replaced->GetName(), u""); // The replaced parameter can still be used.
    EXPECT_NE(log.Records().find("Level: 1, >>DeviceModel<<\n\nAccess violation!\n##PARAMETER_ID_DUPLICATE\n"),
              std::string::npos);
    store.factory.CreateCollection(0xFFFFFFFF, u"");
    store.factory.CreateCollection(0xFFFFFFFF, u"");
    EXPECT_NE(log.Records().find("Level: 2, >>DeviceModel<<\n\nParameter with unknwon address used."),
              std::string::npos);
}

TEST(VirtualMemory, FindsDifferencesBetweenStores)
{
    TestParameterStore left, right;
    for (TestParameterStore* store : {&left, &right})
        for (const std::uint32_t id : {3, 1, 2})
            store->factory.CreateNumericParameter(id, u"", ValueType::EUInt8);
    left.memory.GetPrimitiveParameter(2).GetValueWrapper().SetUInt8(1);
    right.memory.GetPrimitiveParameter(3).GetValueWrapper().SetUInt8(1);
    EXPECT_EQ(left.memory.CollectDifferingParameters(right.memory), (Ids{2, 3}));

    left.memory.GetPrimitiveParameter(1).SetHandling(ParameterAccess::Write);
    left.memory.GetPrimitiveParameter(2).SetHandling(ParameterAccess::Read);
    EXPECT_EQ(left.memory.CollectReadableParameters(), (Ids{2, 3}));
}

TEST(VirtualMemory, AcceptsABufferThatIsTooShortForAllParameters)
{
    TestParameterStore store;
    CPrimitiveParameter& first = *store.factory.CreateNumericParameter(1, u"", ValueType::EUInt32);
    CPrimitiveParameter& second = *store.factory.CreateNumericParameter(2, u"", ValueType::EUInt8);
    CPrimitiveParameter& third = *store.factory.CreateNumericParameter(3, u"", ValueType::EUInt8);
    CBinaryBuffer shorter;
    shorter.SetFromHexString(u"0102", false);
    store.memory.SetBuffer(shorter);

    EXPECT_EQ(first.GetData(), (std::vector<std::uint8_t>{1, 2, 0, 0}));
    EXPECT_THROW(second.GetData(), std::runtime_error);
    EXPECT_THROW(second.GetEngineeringValue(), std::runtime_error);
    EXPECT_EQ(store.memory.CollectDifferingParameters(store.memory), (Ids{2, 3}));

    store.memory.WriteParameterData(3, std::array<std::uint8_t, 1>{7});
    EXPECT_EQ(store.ValuesAsHex(), "010200000007");
    Text error;
    EXPECT_TRUE(second.SetFromEngineeringValue(u"0", error));
    EXPECT_EQ(third.GetEngineeringValue(), u"7");
}
