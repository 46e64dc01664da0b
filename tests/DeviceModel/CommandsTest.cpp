/*
 * Tests how parameter values travel in HART messages and how the command that carries them is
 * chosen. The fixture registers commands with an assembler, which builds request data from the
 * active parameter store, writes response data back into it and reports the received parameters.
 * Further tests cover the storage of commands by number, their selection by parameter and purpose,
 * and the parsing of identifiers. The last test joins selector and assembler in the optimizer,
 * which avoids sending the same read command repeatedly.
 */
#include "DeviceModel/commands/CommandAssembler.h"
#include "DeviceModel/commands/CommandIdentifierHelper.h"
#include "DeviceModel/commands/CommandSelector.h"
#include "DeviceModel/commands/CommunicationOptimizer.h"
#include "DeviceModel/commands/HARTCommand.h"
#include "DeviceModel/parameters/NumericParameter.h"
#include "DeviceModel/parameters/Parameters.h"
#include "DeviceModel/parameters/StandardCollectionParameter.h"
#include "fdt/DtmNotification.h"
#include "framework/base/BaseException.h"
#include "tests/DeviceModel/TestParameterStore.h"
#include "tests/framework/LogFile.h"

namespace {

constexpr std::uint32_t c_numbersCommand = 1;
constexpr std::uint32_t c_maskedValuesCommand = 2;
constexpr std::uint32_t c_collectionMemberCommand = 3;
constexpr std::uint32_t c_shortResponseCommand = 4;
constexpr std::uint32_t c_emptyCommand = 5;

// Defines commands that cover every way to encode values in a HART message.
struct Commands : testing::Test
{
    Commands()
    {
        // Both stores need the same parameters, because a response can be written to either of
        // them.
        for (TestParameterStore* const store : {&offline, &online}) {
            CParameterFactory& factory = store->factory;
            factory.CreateNumericParameter(1, u"", ValueType::EUInt16);
            factory.CreateNumericParameter(2, u"", ValueType::EInt8);
            factory.CreateNumericParameter(3, u"", ValueType::EFloat);
            factory.CreateEnumParameter(4, u"", ValueType::EEnum16);
            factory.CreateStringParameter(5, u"", ValueType::EAscii, 3);
            for (const std::uint32_t id : {11, 12, 13, 14})
                factory.CreateNumericParameter(id, u"", id == 13 ? ValueType::EUInt16 : ValueType::EUInt8);
            CStandardCollectionParameter* const collection = factory.CreateCollection(30, u"");
            collection->AddMember(0, 1, u"", u"");
            // Index 7 leads to parameter 2, so a test notices if an index is mistaken for a
            // parameter ID.
            collection->AddMember(7, 2, u"", u"");
        }
        stores.AddVirtualMemory(offline.memory, 1);
        stores.AddVirtualMemory(online.memory, 2);
        // Selects the online store, on which SetData() and ValueOf() then work.
        stores.SelectVirtualMemory(2);

        // These values take 2 + 1 + 4 + 2 + 3 = 12 bytes.
        DefineCommand(c_numbersCommand,
                      {{.parameter = 1}, {.parameter = 2}, {.parameter = 3}, {.parameter = 4}, {.parameter = 5}});
        // A mask names the bits that a value occupies, and the value is shifted to the lowest of
        // them. With 0xF0, the value 0x0A becomes A0, and parameter 12 fills the other half of
        // that byte. Parameter 12 occurs a second time with a single bit.
        DefineCommand(c_maskedValuesCommand,
                      {{.parameter = 11, .mask = 0xF0},
                       {.parameter = 12, .mask = 0x0F},
                       {.parameter = 13, .mask = 0x3FF0}, // Parameters 13 and 14 share two bytes.
                       {.parameter = 14, .mask = 0x0F},
                       {.kind = TransactionItemKind::FixedByte, .fixedByte = 0xFE},
                       {.parameter = 12, .mask = 0x80},
                       {.parameter = 2}});
        DefineCommand(c_collectionMemberCommand,
                      {{.kind = TransactionItemKind::IndexedParameter, .parameter = 30, .indexPath = {{7, false}}}});
        DefineCommand(c_shortResponseCommand,
                      {{.parameter = 1}, {.parameter = 3}, {.parameter = 14, .mask = 0xFF}, {.parameter = 5}});
        DefineCommand(c_emptyCommand, {});
    }

    void DefineCommand(std::uint32_t number, const CTransaction::Items& items)
    {
        // Request and response get the same items, so a test can both send and receive with one
        // definition. The assembler takes over the command.
        auto command = std::make_unique<CHARTCommand>(number);
        command->GetTransaction(0)->GetRequestItems() = items;
        command->GetTransaction(0)->GetResponseItems() = items;
        assembler.RegisterCommand(std::move(command), number);
    }

    // Expects the bytes in stored order, least significant first: {0x34, 0x12} is 0x1234.
    void SetData(std::uint32_t id, const std::vector<std::uint8_t>& bytes)
    {
        stores.GetPrimitiveParameter(id).GetValueWrapper().SetData(bytes);
    }
    Text ValueOf(std::uint32_t id) { return stores.GetParameter(id)->GetEngineeringValue(); }

    // The assembler is built from the stores, so they must be declared before it.
    TestParameterStore offline, online{u"OnlineParameters"};
    CParameters stores;
    std::vector<std::uint32_t> receivedParameters;
    CCommandAssembler assembler{online.services, stores, [this](std::uint32_t id) { receivedParameters.push_back(id); },
                                true};
};

} // namespace

TEST_F(Commands, TransmitNumbersWithTheMostSignificantByteFirst)
{
    SetData(1, {0x34, 0x12});
    SetData(2, {0x56});
    SetData(3, {0x00, 0x00, 0x80, 0x3F});
    SetData(4, {0xCD, 0xAB});
    SetData(5, {'a', 'b', 'c'});
    // Numbers are reversed from their stored order: 34 12 is sent as 1234, and 1.0F as 3F800000.
    // The string keeps its order.
    EXPECT_EQ(assembler.GetRequestData(c_numbersCommand, 0), u"1234563F800000ABCD616263");

    assembler.AnalyseHexStringByteArray(u"0102FF40400000001178797A", {c_numbersCommand}, nullptr);
    // The first 24 digits are the 12 bytes of parameters 1 to 5, again in stored order, so 0102
    // appears as 0201.
    EXPECT_EQ(online.ValuesAsHex().substr(0, 24), "0201FF00004040110078797A");
    EXPECT_EQ(receivedParameters, (std::vector<std::uint32_t>{1, 2, 3, 4, 5}));

    // Some devices send enumerations in little-endian order, but numbers in big-endian order.
    const CCommandDataAssembler littleEndianEnumerations(stores, false);
    CBinaryBuffer buffer;
    // Parameter 4 still holds 0x0011 from the response and now becomes 1100, while the number
    // 0x0102 is still sent as 0102.
    littleEndianEnumerations.Assemble({{.parameter = 4}, {.parameter = 1}}, buffer);
    EXPECT_EQ(buffer.ToHexString(), u"11000102");
}

TEST_F(Commands, PackMaskedValuesIntoSharedBytes)
{
    SetData(11, {0x0A});
    SetData(12, {0x05});
    SetData(13, {0xFF, 0x03}); // The lower ten bits (3FF) are sent.
    SetData(14, {0xF9});       // The lower four bits (9) are sent.
    SetData(2, {0x77});
    // 0A and 05 share the byte A5. 3FF moves up by four bits to 3FF0, and 9 completes it to 3FF9.
    // After the fixed FE, the lowest bit of 05 moves to the top of its byte, which gives 80.
    EXPECT_EQ(assembler.GetRequestData(c_maskedValuesCommand, 0), u"A53FF9FE8077");

    // For parameter 13, 0x1237 & 0x3FF0 is 0x1230, which shifted down by four bits is 0x123, or
    // 291. Parameter 12 first gets 3 from C3 and then 1 from 80, so the later item wins. The
    // response has 00 in place of the fixed byte FE and is accepted all the same.
    assembler.AnalyseHexStringByteArray(u"C31237008055", {c_maskedValuesCommand}, nullptr);
    const std::pair<std::uint32_t, std::u16string_view> expected[] = {
        {11, u"12"}, {12, u"1"}, {13, u"291"}, {14, u"7"}, {2, u"85"}};
    for (const auto& [id, value] : expected)
        EXPECT_EQ(ValueOf(id), value) << id;
}

TEST_F(Commands, ReadAndWriteTheCollectionMemberWithTheGivenIndex)
{
    SetData(2, {0x42});
    EXPECT_EQ(assembler.GetRequestData(c_collectionMemberCommand, 0), u"42");
    assembler.AnalyseHexStringByteArray(u"07", {c_collectionMemberCommand}, nullptr);
    EXPECT_EQ(ValueOf(2), u"7");
    // The callback gets the ID of the collection, not that of the member whose value changed.
    EXPECT_EQ(receivedParameters, (std::vector<std::uint32_t>{30}));
}

TEST_F(Commands, FillShortResponsesWithZerosOrKeepTheOldValues)
{
    SetData(3, {1, 2, 3, 4});
    SetData(5, {'a', 'b', 'c'});
    SetData(14, {9});
    // 1234 is 4660. Then 40 is the most significant byte of parameter 3, and zeros complete it to
    // 40000000. Nothing arrives for parameters 14 and 5, so zeros replace 9 and "abc".
    assembler.AnalyseHexStringByteArray(u"123440", {c_shortResponseCommand}, nullptr);
    EXPECT_EQ(ValueOf(1), u"4660");
    EXPECT_EQ(stores.GetPrimitiveParameter(3).GetTransmitData(), (std::vector<std::uint8_t>{0, 0, 0, 0x40}));
    EXPECT_EQ(ValueOf(14), u"0");
    EXPECT_EQ(stores.GetPrimitiveParameter(5).GetTransmitData(), (std::vector<std::uint8_t>{0, 0, 0}));
    // The valid first byte must not be stored either. Completed with a zero, it would change 4660
    // to 4608.
    EXPECT_ANY_THROW(assembler.AnalyseHexStringByteArray(u"12X4", {c_shortResponseCommand}, nullptr));
    EXPECT_EQ(ValueOf(1), u"4660");

    SetData(13, {5, 0});
    SetData(2, {6});
    // C3 is complete and sets parameter 11 to 12. Parameter 13 needs two bytes but gets just 12,
    // so it keeps 5 instead of taking half a value. Parameter 2 gets nothing and keeps 6.
    assembler.AnalyseHexStringByteArray(u"C312", {c_maskedValuesCommand}, nullptr, ShortResponsePolicy::KeepOldValue);
    EXPECT_EQ(ValueOf(11) + u" " + ValueOf(13) + u" " + ValueOf(2), u"12 5 6");
}

TEST_F(Commands, TransferNoValuesIfEmptyOrUndefined)
{
    const std::string before = online.ValuesAsHex();
    // The cases are a command without items, a transaction that the command lacks, and an
    // unregistered command. All three operations must accept them without an exception.
    for (const CCommandIdentifier& identifier : {CCommandIdentifier{c_emptyCommand}, {c_numbersCommand, 1}, {99}}) {
        EXPECT_EQ(assembler.GetRequestData(identifier.command, identifier.transaction), u"");
        assembler.AnalyseHexStringByteArray(u"0102", identifier, nullptr);
        assembler.InvalidateResponseParameters(identifier);
    }
    EXPECT_EQ(online.ValuesAsHex(), before);
    EXPECT_TRUE(receivedParameters.empty());
}

TEST_F(Commands, StoreResponsesInAnAdditionalStoreWithoutSelectingIt)
{
    assembler.AnalyseHexStringByteArray(u"07", {c_collectionMemberCommand}, &offline.memory);
    EXPECT_EQ(stores.GetActiveVirtualMemoryID(), 2U);
    EXPECT_EQ(offline.memory.GetPrimitiveParameter(2).GetEngineeringValue(), u"7");

    TestParameterStore unregistered(u"unknown");
    // This store was never added to `stores`, so the call fails. By then the active store has
    // already taken the value, which is why parameter 2 is 8 below.
    EXPECT_THROW(assembler.AnalyseHexStringByteArray(u"08", {c_collectionMemberCommand}, &unregistered.memory),
                 CBaseException);
    EXPECT_EQ(stores.GetActiveVirtualMemoryID(), 2U);
    EXPECT_EQ(ValueOf(2), u"8");
}

TEST_F(Commands, MarkTheirResponseParametersAsUnavailableWhenTheyFail)
{
    NotificationRecorder recorder(online.memory);
    assembler.InvalidateResponseParameters({c_maskedValuesCommand});
    assembler.InvalidateResponseParameters({c_collectionMemberCommand});
    NotificationRecorder::Notifications expected;
    // Each response item that holds a value sends one notification, so 12 appears twice and the
    // fixed byte is left out. The last 2 comes from the collection command, which here reports the
    // member instead of the collection's ID 30.
    for (const char16_t* id : {u"11", u"12", u"13", u"14", u"12", u"2", u"2"})
        expected.emplace_back(DtmNotification::ValueReceived, id);
    EXPECT_EQ(recorder.TakeNotifications(), expected);
    EXPECT_FALSE(stores.GetPrimitiveParameter(2).IsValueAvailable());
    // A received value makes the parameter available again. Parameter 11 stays unavailable until
    // its own command succeeds.
    assembler.AnalyseHexStringByteArray(u"00", {c_collectionMemberCommand}, nullptr);
    EXPECT_TRUE(stores.GetPrimitiveParameter(2).IsValueAvailable());
    EXPECT_FALSE(stores.GetPrimitiveParameter(11).IsValueAvailable());
}

TEST(CommandStore, KeepsTheFirstCommandWithEachNumber)
{
    CCommonServices services;
    CCommandStore store(services);
    store.AddCommand(std::make_unique<CHARTCommand>(48), 48);
    const CCommand* const first = store.GetCommand(48);
    // The second command must not replace the first, because pointers such as `first` could then
    // dangle.
    store.AddCommand(std::make_unique<CHARTCommand>(48), 48);
    EXPECT_EQ(store.GetCommand(48), first);
    store.AddCommand(std::make_unique<CHARTCommand>(29998), 29998);
    store.AddCommand(std::make_unique<CHARTCommand>(29999), 29999);
    // The name of a command is its number, and its ID is that number plus 30000, as in 30048 for
    // 48. This holds up to 29998, while the name 29999 yields 29999 itself.
    EXPECT_EQ(services.GetNameLookup().GetIDForName(u"48"), 30048U);
    EXPECT_EQ(services.GetNameLookup().GetIDForName(u"29998"), 59998U);
    EXPECT_EQ(services.GetNameLookup().GetIDForName(u"29999"), 29999U);
    // Removing a number that was never added must do nothing.
    store.RemoveCommand(7);
    store.RemoveCommand(48);
    EXPECT_EQ(store.GetCommand(48), nullptr);
}

TEST(CommandSelector, ChoosesTheCommandThatWasRegisteredFirst)
{
    CCommonServices services;
    CCommandSelector selector(services);
    selector.RegisterParameterCommand(6, 128, 0, CommandPurpose::Read);
    // A second read command for parameter 6 is accepted, but the lookup keeps returning 128.
    selector.RegisterParameterCommand(6, 144, 0, CommandPurpose::Read);
    selector.RegisterParameterCommand(7, 145, 0, CommandPurpose::Write);
    EXPECT_EQ(selector.GetCommandIdentifierForParameter(6, CommandPurpose::Read).command, 128U);
    EXPECT_EQ(selector.GetCommandIdentifierForParameter(7, CommandPurpose::Write).command, 145U);
    EXPECT_TRUE(selector.HasReadCommand(6));
    // Parameter 7 has just a write command, and the purposes are kept apart.
    EXPECT_FALSE(selector.HasReadCommand(7));

    const LogFile log;
    const std::tuple<std::uint32_t, CommandPurpose, Text> missing[] = {
        {7, CommandPurpose::Read, u"##COMMAND_SELECTOR_NO_COMMAND_READ"},
        {6, CommandPurpose::Write, u"##COMMAND_SELECTOR_NO_COMMAND_WRITE"}};
    for (const auto& [parameter, purpose, text] : missing)
        try {
            selector.GetCommandIdentifierForParameter(parameter, purpose);
            ADD_FAILURE();
        } catch (const CBaseException& error) {
            // The exception carries a text key, while the log gets the readable message with the
            // parameter ID.
            EXPECT_EQ(error.GetErrorText(), text);
        }
    EXPECT_EQ(log.Records(), "Level: 1, >>DeviceModel<<\n\nNo command to read parameter with ID 7\n\n"
                             "Level: 1, >>DeviceModel<<\n\nNo command to write parameter with ID 6\n\n");
}

TEST(CommandIdentifierHelper, ParsesValidIdentifiersAndRejectsOthers)
{
    CCommandIdentifierHelper helper;
    helper.ParseCommandIdentifier(u"<CommandIdentifier commandNumber='247' commandTransaction='1'/>");
    EXPECT_EQ(helper.GetCommandNumber(), 247U);
    EXPECT_EQ(helper.GetCommandTransaction(), 1U);
    // These are an empty text, a wrong element, a missing transaction, and the number 256, which
    // exceeds one byte.
    for (const std::u16string_view text : {u"", u"<Command/>", u"<CommandIdentifier commandNumber='1'/>",
                                           u"<CommandIdentifier commandNumber='256' commandTransaction='0'/>"})
        EXPECT_ANY_THROW(helper.ParseCommandIdentifier(text)) << ToUtf8(text);
}

TEST_F(Commands, AreSentOnlyOnceForAllParametersInTheirResponse)
{
    CCommandSelector selector(online.services);
    for (const std::uint32_t id : {1, 2, 3, 4, 5})
        selector.RegisterParameterCommand(id, c_numbersCommand, 0, CommandPurpose::Read);
    selector.RegisterParameterCommand(11, c_maskedValuesCommand, 0, CommandPurpose::Read);
    selector.RegisterParameterCommand(30, c_collectionMemberCommand, 0, CommandPurpose::Read);
    // Parameter 40 cannot be read, because command 99 is not defined.
    selector.RegisterParameterCommand(40, 99, 0, CommandPurpose::Read);
    CCommunicationOptimizer optimizer(selector, assembler);

    // IsReadNeeded() also changes state: if it returns true, it marks all parameters in the
    // response of the read command, here 1 to 5. The caller must then send the command, because
    // the next call for parameter 2 already returns false.
    EXPECT_TRUE(optimizer.IsReadNeeded(1));
    EXPECT_FALSE(optimizer.IsReadNeeded(2));
    EXPECT_TRUE(optimizer.IsReadNeeded(11));
    EXPECT_FALSE(optimizer.IsReadNeeded(5));
    // Parameter 3 comes with the same command as parameter 1, so that command is needed again. The
    // renewed request marks parameter 3 once more.
    optimizer.RemoveParameter(3);
    EXPECT_TRUE(optimizer.IsReadNeeded(1));
    EXPECT_TRUE(optimizer.IsMarked(3));

    // Parameter 30 is a collection. Each response may contain a different member, so never skip a read.
    for (int i = 0; i < 2; ++i)
        EXPECT_TRUE(optimizer.IsReadNeeded(30));
    const LogFile log;
    for (const std::uint32_t unreadable : {40, 41}) {
        // Parameter 40 has an undefined command and parameter 41 has none. Both calls must cope
        // with that.
        EXPECT_FALSE(optimizer.IsReadNeeded(unreadable));
        optimizer.ForgetReadCommand(unreadable);
    }
    EXPECT_EQ(log.Records(), ""); // Not an error: user interfaces may request parameters that no command reads.

    // Forgets the whole command, so parameter 5 loses its mark too. Parameter 11 comes with
    // another command and keeps its mark.
    optimizer.ForgetReadCommand(1);
    EXPECT_FALSE(optimizer.IsMarked(5));
    EXPECT_TRUE(optimizer.IsMarked(11));
    // Parameter 50 is marked directly, without a command, and Clear() must remove such marks as
    // well.
    optimizer.AddParameter(50);
    optimizer.Clear();
    EXPECT_FALSE(optimizer.IsMarked(50));
}
