#include "DeviceModel/parameters/Parameters.h"

#include "DeviceModel/parameters/NumericParameter.h"
#include "platform/Thread.h"
#include "tests/DeviceModel/TestParameterStore.h"

#include <array>
#include <latch>

namespace {

// Two parameter stores that both contain parameter 7.
struct Registry
{
    Registry()
    {
        for (TestParameterStore* store : {&first, &second})
            store->factory.CreateNumericParameter(7, u"", ValueType::EUInt8);
        EXPECT_TRUE(stores.AddVirtualMemory(first.memory, 1));
        EXPECT_TRUE(stores.AddVirtualMemory(second.memory, 2));
    }

    void Write(std::uint8_t value) { stores.WriteParameterData(7, std::array{value}); }

    TestParameterStore first{u"first"}, second{u"second"};
    CParameters stores;
};

} // namespace

TEST(Parameters, SelectsStoresByIdAndByName)
{
    Registry registry;
    CParameters& stores = registry.stores;
    EXPECT_EQ(stores.GetActiveVirtualMemory(), nullptr);
    EXPECT_THROW(stores.HasParameter(7), std::runtime_error);
    EXPECT_THROW(stores.GetActiveVirtualMemoryID(), std::runtime_error);

    TestParameterStore namesake(u"second");
    EXPECT_FALSE(stores.AddVirtualMemory(namesake.memory, 2));
    EXPECT_TRUE(stores.AddVirtualMemory(namesake.memory, 3));
    EXPECT_EQ(&stores.SelectVirtualMemory(3), &namesake.memory);
    EXPECT_EQ(stores.GetActiveVirtualMemoryID(), 2U);
    EXPECT_EQ(&stores.SelectVirtualMemoryByName(namesake.memory), &registry.second.memory);
    try {
        stores.SelectVirtualMemory(4);
        FAIL();
    } catch (const std::runtime_error& error) {
        EXPECT_STREQ(error.what(), "##UNKNOWN_VIRTUAL_MEMORY");
    }
    EXPECT_EQ(stores.GetActiveVirtualMemory(), &registry.second.memory);
    EXPECT_EQ(registry.first.memory.GetLock(), stores.GetLock());
    EXPECT_EQ(TestParameterStore().memory.GetLock(), nullptr);
}

TEST(Parameters, CanBeDestroyedAfterThreadLocalVariables)
{
    // At exit, this static registry is destroyed after the thread-local variables, so its destructor must not use them.
    static Registry registry;
    registry.stores.SelectVirtualMemory(1);
}

TEST(Parameters, RemembersTheSelectedStoreOfEachThread)
{
    Registry registry;
    registry.stores.SelectVirtualMemory(2);
    std::latch selected(1), written(1);
    Thread other([&] {
        registry.stores.SelectVirtualMemory(1);
        selected.count_down();
        written.wait();
        registry.Write(2);
    });
    selected.wait();
    Thread([&] { registry.Write(1); }).Join();
    EXPECT_EQ(registry.first.ValuesAsHex(), "00");
    EXPECT_EQ(registry.second.ValuesAsHex(), "01");

    written.count_down();
    other.Join();
    EXPECT_EQ(registry.first.ValuesAsHex(), "02");
    EXPECT_EQ(registry.second.ValuesAsHex(), "01");
    // A new thread must not inherit the store selected by an earlier thread with the same id.
    for (int i = 0; i < 10; ++i)
        Thread([&] { EXPECT_EQ(registry.stores.GetActiveVirtualMemoryID(), 2U); }).Join();
}

TEST(Parameters, ReturnConsistentValuesWhileAnotherThreadWrites)
{
    TestParameterStore store;
    CNumericParameter& parameter = *store.factory.CreateNumericParameter(7, u"", ValueType::EUInt32);
    parameter.SetFormat(u"%X");
    std::atomic<bool> done = false;
    Thread device([&] {
        constexpr std::array<std::uint8_t, 4> values[] = {{}, {0xFF, 0xFF, 0xFF, 0xFF}};
        for (int i = 0; i < 5000; ++i)
            store.memory.WriteParameterData(7, values[i % 2]);
        done = true;
    });
    while (!done) {
        store.memory.CreateBeforeImage();
        const std::uint32_t number = parameter.GetValueWrapper().GetUInt32();
        EXPECT_TRUE(number == 0 || number == 0xFFFFFFFF) << number;
        store.memory.ApplyBeforeImage();
        const Text text = parameter.GetEngineeringValue();
        EXPECT_TRUE(text == u"0" || text == u"ffffffff") << ToUtf8(text);
        store.memory.RefreshBeforeImage();
        EXPECT_EQ(parameter.GetData().size(), 4U);
        parameter.GetTimestamp();
    }
    device.Join();
}
