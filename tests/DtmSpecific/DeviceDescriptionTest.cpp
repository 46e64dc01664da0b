/*
 * Builds the multiplexer's parameters and commands in memory and compares them with fixed
 * expectations and with a simulated multiplexer. The fixture fills an online and an offline store
 * from the same table and then registers the commands, so each of its tests starts from fresh
 * initial values. The tests find parameters by name, take commands from the assembler and ask the
 * selector which command transfers a parameter. One test works without the fixture and gives the
 * table initializer rows of its own.
 */
#include "DeviceModel/INameLookup.h"
#include "DeviceModel/commands/CommandAssembler.h"
#include "DeviceModel/commands/CommandSelector.h"
#include "DeviceModel/commands/HARTCommand.h"
#include "DeviceModel/parameters/EnumParameters.h"
#include "DeviceModel/parameters/HARTParameterInitializer.h"
#include "DeviceModel/parameters/IndexReference.h"
#include "DtmSpecific/CommandInitializer.h"
#include "DtmSpecific/ParameterInitializer.h"
#include "DtmSpecific/ParameterTable.h"
#include "common/Conversions.h"
#include "common/HartProtocol.h"
#include "framework/base/BaseException.h"
#include "peers/multiplexer/Multiplexer.h"
#include "tests/DeviceModel/Stores.h"
#include "tests/framework/LogFile.h"

#include <bit>

using MuxTables::ParameterId;

namespace {

// Creates all parameters and commands of the multiplexer.
struct DeviceDescription : testing::Test
{
    // The online store gets the common services and the offline store gets null, so parameter
    // names are known only online. The commands are registered last, when the parameters exist.
    DeviceDescription()
    {
        const CreateParametersFunction table = [](IVirtualMemory& store, ICommonServices* services,
                                                  IOperations* operations) {
            CParameterInitializer(store, services, operations).Initialize();
        };
        CHARTParameterInitializer(table, online, &stores.online.services, nullptr).Initialize();
        CHARTParameterInitializer(table, stores.offline.memory, nullptr, nullptr).Initialize();
        CCommandInitializer(assembler, selector).Initialize();
    }

    // Tries each number that fits into the one-byte command number of a request and leaves out
    // those for which the assembler returns null. The result is in ascending order.
    std::vector<const CHARTCommand*> GetCommands() const
    {
        std::vector<const CHARTCommand*> commands;
        for (std::uint32_t number = 0; number < 256; ++number)
            if (const auto* const command = static_cast<const CHARTCommand*>(assembler.GetCommand(number)))
                commands.push_back(command);
        return commands;
    }

    std::vector<const CHARTResponseCode*> GetResponseCodes() const
    {
        std::vector<const CHARTResponseCode*> codes;
        for (const CHARTCommand* const command : GetCommands())
            for (std::uint32_t code = 0; code < 256; ++code)
                if (const CHARTResponseCode* const known = command->FindResponseCode(code)) codes.push_back(known);
        return codes;
    }

    // Adds up bits, because masked items can share a byte: the masks 0xF0 and 0x0F give 4 + 4 = 8
    // bits, which is one byte. A parameter without a mask counts with its full transmit size, and
    // another item without a mask counts as one byte.
    std::size_t GetSizeInBytes(const CTransaction::Items& items) const
    {
        std::size_t bits = 0;
        for (const CTransactionItem& item : items) {
            const bool isWhole = item.kind == TransactionItemKind::Parameter && item.mask == 0;
            if (isWhole)
                bits += 8 * online.GetPrimitiveParameter(item.parameter).GetTransmitSize();
            else
                bits += item.mask == 0 ? 8 : static_cast<std::size_t>(std::popcount(item.mask));
        }
        return bits / 8;
    }

    // Must stay the first member. The members below refer to it, and members are constructed in
    // the order of their declaration.
    Stores stores;
    IVirtualMemory& online = stores.online.memory;
    CCommandAssembler assembler{stores.online.services, stores.parameters, {}, true};
    CCommandSelector selector{stores.online.services};
};

} // namespace

// Saved data sets contain a copy of the parameter memory. If the layout or an initial value changed, the DTM would
// misread existing data sets.
TEST_F(DeviceDescription, UsesTheMemoryLayoutOfSavedDataSets)
{
    constexpr std::pair<std::uint32_t, std::uint8_t> initialValues[] = {
        {23, 0x01},   {5585, 0x01}, {5586, 0x06}, {5587, 0x08}, {5588, 0x07}, {5589, 0x01},
        {5594, 0x01}, {5597, 0x01}, {5599, 0x01}, {5602, 0x40}, {5603, 0xEF}, {5650, 0x01},
        {5651, 0x01}, {5652, 0x64}, {5654, 0x01}, {5666, 0x01}, {5669, 0x01}};
    CBinaryBuffer expected;
    // The highest offset in the table is 5669, so this zero at offset 5705 sets the length of the
    // expected data. If the memory grows, the comparison fails even if the new bytes are zero.
    expected.WriteUInt8(0, 5705);
    for (const auto& [offset, value] : initialValues)
        expected.WriteUInt8(value, offset);
    EXPECT_EQ(stores.online.ValuesAsHex(), ToUtf8(expected.ToHexString()));
    EXPECT_EQ(stores.offline.ValuesAsHex(), stores.online.ValuesAsHex());

    EXPECT_EQ(stores.online.services.GetNameLookup().GetIDForName(u"busyretrycount"), 19U);
    EXPECT_FALSE(stores.offline.services.GetNameLookup().HasName(u"busyretrycount"));
}

// The parameter table supports every type that a control can display. Invalid rows are logged and skipped.
TEST(ParameterInitializer, CreatesTheParameterOfEachValidRow)
{
    using enum ValueType;
    static constexpr MuxTables::EnumerationEntry entries[] = {{0x04, u"four"}, {0x400, u"many"}};
    // Rows 202, 203 and 204 are the invalid ones: they have no expected value below, and the log
    // must name them. The valid rows after them must still be created.
    constexpr MuxTables::ParameterDefinition rows[] = {
        {200, u"choice", EEnum16, entries, ParameterAccess::Read, {.initialValue = 0x400}},
        {201, u"bits", EBitEnum16, entries, ParameterAccess::Read},
        {202, u"too_long", EUInt64, {0, 9}, ParameterAccess::Read},
        {203, u"no_array", EIndex8, {0, 9}, ParameterAccess::Read},
        {204, u"odd_text", EPackedAscii, {3}, ParameterAccess::Read},
        {205, u"time", ETime, {}, ParameterAccess::Read},
        {206, u"number", EInt16, {1, 9}, ParameterAccess::Read},
        {207, u"real", EFloat, {1, 9}, ParameterAccess::Read},
    };
    const LogFile log;
    TestParameterStore store;
    CParameterInitializer(store.memory, nullptr, nullptr).Create(rows);

    constexpr std::pair<std::uint32_t, const char16_t*> values[] = {
        {200, u"1024"}, {201, u"0"}, {205, u"1984-01-01 00:00:00.000"}, {206, u"0"}, {207, u"0.00"}};
    // The index `id - 200` is right only while the ids run from 200 without a gap: 205 is at index
    // 5.
    for (const auto& [id, value] : values) {
        const CPrimitiveParameter& parameter = store.memory.GetPrimitiveParameter(id);
        EXPECT_EQ(parameter.GetDataType(), rows[id - 200].type);
        EXPECT_EQ(parameter.GetEngineeringValue(), value);
    }
    EXPECT_EQ(dynamic_cast<const CEnumeratedParameter&>(*store.memory.GetParameter(201)).GetLabelForValue(4), u"four");

    const std::string records = log.Records();
    for (const char* const name : {"202 (too_long)", "203 (no_array)", "204 (odd_text)"})
        EXPECT_NE(records.find(name), std::string::npos) << records;
}

TEST_F(DeviceDescription, DefinesTheParameters)
{
    Text error;
    CParameterBase& retries = *online.GetParameter(ParameterId(u"busyretrycount"));
    // The upper limit is 5, so 6 is the first value that is refused.
    EXPECT_FALSE(retries.SetFromEngineeringValue(u"6", error));
    EXPECT_TRUE(retries.SetFromEngineeringValue(u"5", error));
    EXPECT_EQ(retries.GetLabel(), u"busyretrycount_Label");

    CPrimitiveParameter& build = online.GetPrimitiveParameter(ParameterId(u"Firmware_Build"));
    // The input is decimal and the output is hexadecimal: 4779 = 0x12AB. Setting the value
    // succeeds although the handling is Read.
    EXPECT_TRUE(build.SetFromEngineeringValue(u"4779", error));
    EXPECT_EQ(build.GetEngineeringValue(), u"0x12ab");
    EXPECT_EQ(build.GetHandling(), ParameterAccess::Read);

    // A number has a meaning only together with its parameter: 239 is a unit in the first row and
    // a device type in the third. In loop_alarm_flag_2, the higher bit has the lower loop number:
    // 0x80 is loop 8 and 0x01 is loop 15.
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
        {ParameterId(u"device_type"), 236, u"KX21/22 Multiplexer", u""},
        {ParameterId(u"write_protect_code"), 1, u"yes", u"write_protected"},
        {ParameterId(u"write_protect"), 1, u"yes", u""},
        {ParameterId(u"loop_alarm_flag_2"), 0x80, u"loop_alarm_flag_2_loop_8_BitEnumDescr", u""},
        {ParameterId(u"loop_alarm_flag_2"), 0x01, u"loop_alarm_flag_2_loop_15_BitEnumDescr", u""},
        {ParameterId(u"analog_channel_fixed"), 3, u"UNKNOWN_VALUE", u"UNKNOWN_VALUE"},
    };
    for (const auto& [id, value, label, help] : entries) {
        const auto& parameter = dynamic_cast<const CEnumeratedParameter&>(*online.GetParameter(id));
        EXPECT_EQ(parameter.GetLabelForValue(value), label);
        EXPECT_EQ(parameter.GetHelpForValue(value), help);
    }

    EXPECT_FALSE(online.GetPrimitiveParameter(ParameterId(u"long_tag")).IsVisible());
    const CPrimitiveParameter& status = online.GetPrimitiveParameter(ParameterId(u"switch_inputs"));
    EXPECT_TRUE(status.IsVisible());
    EXPECT_TRUE(status.GetRefreshing());

    // The path has two steps, first 4 and then 14. The pointers are compared, so the result must
    // be the very object in the store.
    constexpr IndexReference path[] = {{4}, {14}};
    EXPECT_EQ(ResolveIndexedParameter(online, 42000, path), online.GetParameter(ParameterId(u"dummy")));
}

TEST_F(DeviceDescription, DefinesCommandsThatTheMultiplexerAccepts)
{
    Text error;
    ASSERT_TRUE(online.GetParameter(ParameterId(u"tag"))->SetFromEngineeringValue(u"MUX", error));
    // One multiplexer answers the commands in ascending order, so whatever an earlier command
    // changes in it still applies to the later ones.
    Multiplexer multiplexer;

    const std::vector<const CHARTCommand*> commands = GetCommands();
    EXPECT_EQ(commands.size(), 45U);
    for (const CHARTCommand* const command : commands) {
        const auto number = static_cast<std::uint8_t>(command->GetCommandNumber());
        const Bytes request = CConversions::to_byte_array(assembler.GetRequestData(number, 0), false);
        const auto reply = multiplexer.Exchange({}, number, request);
        ASSERT_TRUE(reply) << int{number};
        EXPECT_EQ(reply->status, 0) << int{number};

        // The request above was assembled for transaction 0, so its size must be compared with the
        // items of the same transaction.
        const CTransaction& transaction = *command->GetTransaction(0);
        EXPECT_EQ(request.size(), GetSizeInBytes(transaction.GetRequestItems())) << int{number};
        // Skip these responses: their size depends on the number of instruments.
        if (number == HartCommand::ReadInstrumentList || number == HartCommand::ReadInstrumentStaticData) continue;
        EXPECT_EQ(reply->data.size(), GetSizeInBytes(transaction.GetResponseItems())) << int{number};
    }
}

TEST_F(DeviceDescription, ChoosesTheCommandsForAParameter)
{
    // Lies outside the command numbers 0 to 255. Zero could not mean "no command", because command
    // 0 reads hardware_revision.
    constexpr std::uint32_t none = 0xFFFFFFFF;
    constexpr struct
    {
        std::uint32_t parameter;
        std::uint32_t readCommand;
        std::uint32_t writeCommand;
    } choices[] = {
        {ParameterId(u"busyretrycount"), 128, 145},
        {ParameterId(u"gender"), 128, 151},
        {ParameterId(u"message"), 12, 17},
        {ParameterId(u"hardware_revision"), 0, none},
        {ParameterId(u"response_preambles"), none, 59},
        {ParameterId(u"loop"), none, none},
        {ParameterId(u"write_inst_static_data_request"), none, 132},
        {ParameterId(u"remove_insts_from_inst_list_response"), none, none},
    };
    // The selector throws if no command fits. Turning this into `none` lets the table expect it
    // like any other result. Exceptions that are not derived from CBaseException still fail the
    // test.
    const auto choose = [this](std::uint32_t parameter, CommandPurpose purpose) {
        try {
            return selector.GetCommandIdentifierForParameter(parameter, purpose).command;
        } catch (const CBaseException&) {
            return none;
        }
    };
    for (const auto& [parameter, readCommand, writeCommand] : choices) {
        EXPECT_EQ(choose(parameter, CommandPurpose::Read), readCommand) << parameter;
        EXPECT_EQ(choose(parameter, CommandPurpose::Write), writeCommand) << parameter;
    }
}

TEST_F(DeviceDescription, DefinesTheResponseCodes)
{
    using enum ResponseCodeType;
    // The meaning of a code depends on the command: code 5 is a MiscellaneousError for command 11,
    // but a DataEntryError for command 59.
    constexpr struct
    {
        std::uint32_t command;
        std::uint32_t code;
        ResponseCodeType type;
        const char16_t* text;
    } codes[] = {
        {0, 0, Success, u"no_command_specific_errors"},
        {11, 5, MiscellaneousError, u"too_few_data_bytes_recieved"},
        {59, 5, DataEntryError, u"too_few_data_bytes_recieved"},
        {22, 5, DataEntryError, u"command_response_code_5_desc"},
        {48, 8, Warning, u"update_in_progress"},
        {145, 9, DataEntryError, u"CMD_145_9_Descr"},
        {247, 32, ModeError, u"CMD_247_32_Descr"},
    };
    for (const auto& [command, code, type, text] : codes) {
        const auto* const known = static_cast<CHARTCommand*>(assembler.GetCommand(command))->FindResponseCode(code);
        ASSERT_TRUE(known) << command;
        EXPECT_EQ(known->GetResponseCodeType(), type) << command;
        EXPECT_EQ(known->GetTextKey(), text);
    }
    // Counts pairs of command and code, so a code that two commands define counts twice.
    EXPECT_EQ(GetResponseCodes().size(), 193U);
}

// The keys come from the response codes, the parameters with their enumerations, and the error
// codes.
TEST_F(DeviceDescription, HasAnEnglishTextForEveryTextKey)
{
    std::vector<Text> keys;
    for (const CHARTResponseCode* const code : GetResponseCodes())
        keys.push_back(code->GetTextKey());
    // The id in the last row of the table is the upper limit, so the row with the highest id must
    // stay last. Unused ids are skipped.
    for (std::uint32_t id = 0; id <= std::rbegin(MuxTables::c_parameters)->id; ++id) {
        if (!online.HasParameter(id)) continue;
        const CParameterBase& parameter = *online.GetParameter(id);
        keys.insert(keys.end(), {parameter.GetLabel(), parameter.GetHelp()});
        const auto* const enumeration = dynamic_cast<const CEnumeratedParameter*>(&parameter);
        std::uint32_t value = 0;
        // The pointer is null for a parameter that is not an enumeration, and then the loop does
        // not run. Otherwise it ends when GetValueAtIndex returns false.
        for (std::uint32_t i = 0; enumeration && enumeration->GetValueAtIndex(i, value); ++i)
            keys.insert(keys.end(), {enumeration->GetLabelForValue(value), enumeration->GetHelpForValue(value)});
    }

    // Both ends are included: 583 - 512 + 1 = 72 keys.
    for (std::uint32_t code = 512; code <= 583; ++code)
        keys.push_back(CLanguageSupport::GetErrorKey(BaseErrorCode(code)));

    // 1033 is the Windows language identifier of English (United States).
    GetLanguageSupport().SetLanguage(std::filesystem::path(LIBRARY_FOLDER) / "NLS/Language.xml", u"1033", false);
    for (const Text& key : keys)
        EXPECT_TRUE(key.empty() || GetLanguageSupport().HasText(key)) << ToUtf8(key);
}
