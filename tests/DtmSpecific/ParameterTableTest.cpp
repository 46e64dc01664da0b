/*
 * Checks the parameters that the multiplexer's table creates: their memory layout, their texts and
 * limits, and whether the language file has a text for each key they use. Each test creates its
 * own store and passes it to a helper that runs the table on it. Another helper gathers the text
 * keys by walking through the parameter ids.
 */
#include "DtmSpecific/ParameterTable.h"

#include "DeviceModel/INameLookup.h"
#include "DeviceModel/parameters/EnumParameters.h"
#include "DeviceModel/parameters/HARTParameterInitializer.h"
#include "DeviceModel/parameters/IndexReference.h"
#include "DtmSpecific/ParameterInitializer.h"
#include "tests/DeviceModel/Store.h"

using MuxTables::ParameterId;

namespace {

// With null as `services`, the parameters are created as usual, but their names are not registered
// for lookup. Tests without services therefore find parameters through ParameterId.
void Fill(Store& store, ICommonServices* services)
{
    const ParameterTable table = [](IVirtualMemory& memory, ICommonServices* names, IOperations* operations) {
        CParameterInitializer(memory, names, operations).Initialize();
    };
    CHARTParameterInitializer(table, store.memory, services, nullptr).Initialize();
}

// All keys of the language file that the parameters of a store use.
std::vector<Text> TextKeys(const IVirtualMemory& store)
{
    std::vector<Text> keys;
    // The upper limit is the id of the long tag, so a parameter with a higher id would not be
    // covered. Ids without a parameter are skipped.
    for (std::uint32_t id = 0; id <= MuxTables::c_longTag.id; ++id) {
        if (!store.HasParameter(id)) continue;
        const CParameterBase& parameter = *store.GetParameter(id);
        keys.insert(keys.end(), {parameter.GetLabel(), parameter.GetHelp()});
        const auto* const enumeration = dynamic_cast<const CEnumeratedParameter*>(&parameter);
        std::uint32_t value = 0;
        // Runs only for enumerations, because the pointer is null for other parameters. It ends
        // when GetValueAtIndex returns false.
        for (std::uint32_t i = 0; enumeration && enumeration->GetValueAtIndex(i, value); ++i)
            keys.insert(keys.end(), {enumeration->GetLabelForValue(value), enumeration->GetHelpForValue(value)});
    }
    // An empty string means that there is no text, for example no help, so it is not looked up.
    // Duplicates remain.
    std::erase(keys, u"");
    return keys;
}

} // namespace

// Whoever changes this changes what saved data sets mean.
TEST(ParameterTable, GivesBothStoresTheLayoutOfSavedDataSets)
{
    constexpr std::pair<std::uint32_t, std::uint8_t> initialValues[] = {
        {23, 0x01},   {5585, 0x01}, {5586, 0x06}, {5587, 0x08}, {5588, 0x07}, {5589, 0x01},
        {5594, 0x01}, {5597, 0x01}, {5599, 0x01}, {5602, 0x40}, {5603, 0xEF}, {5650, 0x01},
        {5651, 0x01}, {5652, 0x64}, {5654, 0x01}, {5666, 0x01}, {5669, 0x01}};
    CBinaryBuffer expected;
    // Sets the length of the expected data, since the last offset in the table is only 5669. Bytes
    // that the table does not list must be zero.
    expected.WriteUInt8(0, 5705);
    for (const auto& [offset, value] : initialValues)
        expected.WriteUInt8(value, offset);

    Store online(u"OnlineParameters");
    Store offline;
    Fill(online, &online.services);
    Fill(offline, nullptr);
    EXPECT_EQ(online.Values(), ToUtf8(expected.ToHexString()));
    EXPECT_EQ(offline.Values(), online.Values());

    EXPECT_EQ(online.services.GetNameLookup().GetIDForName(u"busyretrycount"), 19U);
    EXPECT_FALSE(offline.services.GetNameLookup().HasName(u"busyretrycount"));
}

TEST(ParameterTable, DescribesTheParameters)
{
    Store store;
    Fill(store, nullptr);

    Text error;
    CParameterBase& retries = *store.memory.GetParameter(ParameterId(u"busyretrycount"));
    EXPECT_FALSE(retries.SetFromEngineeringValue(u"6", error));
    EXPECT_TRUE(retries.SetFromEngineeringValue(u"5", error));
    EXPECT_EQ(retries.GetLabel(), u"busyretrycount_Label");

    CPrimitiveParameter& build = store.memory.GetPrimitiveParameter(ParameterId(u"Firmware_Build"));
    EXPECT_TRUE(build.SetFromEngineeringValue(u"4779", error));
    EXPECT_EQ(build.GetEngineeringValue(), u"0x12ab");
    EXPECT_EQ(build.GetHandling(), ParameterHandling::Read);

    // Covers plain and bit enumerations. Bits are numbered from the top: 0x80 is loop 8 and 0x01
    // is loop 15. The last row expects the same placeholder for label and help.
    constexpr struct
    {
        std::uint32_t id;
        std::uint32_t value;
        const char16_t* label;
        const char16_t* help;
    } entries[] = {
        {ParameterId(u"units_code"), 239, u"mm_H2O_4_degrees_C", u"millimeters_of_water_4_degrees_C_help"},
        {ParameterId(u"manufacturer_id"), 64, u"Zorvik", u""},
        {ParameterId(u"device_type"), 239, u"KX20 Multiplexer", u""},
        {ParameterId(u"write_protect_code"), 1, u"yes", u"write_protected"},
        {ParameterId(u"write_protect"), 1, u"yes", u""},
        {ParameterId(u"loop_alarm_flag_2"), 0x80, u"loop_alarm_flag_2_loop_8_BitEnumDescr", u""},
        {ParameterId(u"loop_alarm_flag_2"), 0x01, u"loop_alarm_flag_2_loop_15_BitEnumDescr", u""},
        {ParameterId(u"analog_channel_fixed"), 3, u"UNKNOWN_VALUE", u"UNKNOWN_VALUE"},
    };
    for (const auto& [id, value, label, help] : entries) {
        // The cast throws if the parameter is not an enumeration, which fails the test.
        const auto& parameter = dynamic_cast<const CEnumeratedParameter&>(*store.memory.GetParameter(id));
        EXPECT_EQ(parameter.GetLabelForValue(value), label);
        EXPECT_EQ(parameter.GetHelpForValue(value), help);
    }

    const CPrimitiveParameter& longTag = store.memory.GetPrimitiveParameter(ParameterId(u"long_tag"));
    EXPECT_FALSE(longTag.IsVisible());
    const CPrimitiveParameter& status = store.memory.GetPrimitiveParameter(ParameterId(u"switch_inputs"));
    EXPECT_TRUE(status.IsVisible());
    EXPECT_TRUE(status.GetRefreshing());

    constexpr IndexReference path[] = {{4}, {14}};
    EXPECT_EQ(ResolveIndexedParameter(store.memory, 42000, path), store.memory.GetParameter(ParameterId(u"dummy")));
}

TEST(ParameterTable, HasATextForEveryKey)
{
    Store store;
    Fill(store, nullptr);
    GetLanguageSupport().SetLanguage(std::filesystem::path(LIBRARY_FOLDER) / "NLS/Language.xml", u"1033", false);
    const std::vector<Text> keys = TextKeys(store.memory);
    // Without this check, the test would pass if no keys were found. Keys that occur repeatedly
    // count each time.
    EXPECT_GT(keys.size(), 800U);
    for (const Text& key : keys)
        EXPECT_TRUE(GetLanguageSupport().HasText(key)) << ToUtf8(key);
}
