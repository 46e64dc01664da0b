/*
 * Sends commands to a simulated HART multiplexer and compares its replies as hexadecimal text.
 * Send() converts the request to bytes, passes it to Exchange() and formats the result, so an
 * offset such as 3 + 16 skips the status with its space and then eight data bytes. Each test has
 * its own Multiplexer, whose state carries over between calls, so their order matters: the
 * instrument answers only after WriteMuxMode has set 01.
 */
#include "peers/multiplexer/Multiplexer.h"

#include "common/Conversions.h"
#include "common/HartProtocol.h"

#include <gtest/gtest.h>

using namespace HartCommand;

namespace {

constexpr Multiplexer::Address c_multiplexer = {false, {0}};
// The address of c_pluggedInstrument. 0x1E is the manufacturer id 0xDE without its two highest bits.
constexpr Multiplexer::Address c_instrument = {true, {0x1E, 0x11, 1, 2, 3}};

const HartInstrument c_pluggedInstrument = {
    .loop = 4,
    .identity =
        {.manufacturer = 0xDE, .type = 0x11, .id = {1, 2, 3}, .softwareRevision = 2, .hardwareAndSignaling = 0x0B},
    .tag = "TEST1234",
};

// Sends a command. Returns the response code and the data in hexadecimal, such as "00 FE40", or "-" if no device
// responds.
std::string Send(Multiplexer& multiplexer, const Multiplexer::Address& address, std::uint8_t command,
                 std::u16string_view request = u"")
{
    const auto reply = multiplexer.Exchange(address, command, CConversions::to_byte_array(request, true));
    if (!reply) return "-";
    const Text status = CConversions::to_hex_string(&reply->status, 1);
    if (reply->data.empty()) return ToUtf8(status);
    return ToUtf8(status + u" " + CConversions::to_hex_string(reply->data.data(), reply->data.size()));
}

} // namespace

TEST(Multiplexer, SupportsTheCommandsOfAScan)
{
    Multiplexer multiplexer;
    multiplexer.AddInstrument(c_pluggedInstrument);

    EXPECT_EQ(Send(multiplexer, c_instrument, ReadIdentity), "-"); // No response, because forwarding is still off.
    EXPECT_EQ(Send(multiplexer, c_multiplexer, ReadIdentity), "00 FE40EF050501010100050607");
    EXPECT_EQ(Send(multiplexer, c_multiplexer, ResetDevice), "00");
    // This long address matches the identity reply above: 0x40 without its two highest bits is
    // 0x00, followed by the type EF and the id 050607. The written 01 turns forwarding on for the
    // calls below.
    EXPECT_EQ(Send(multiplexer, {true, {0x00, 0xEF, 5, 6, 7}}, WriteMuxMode, u"01"), "00 01");
    EXPECT_EQ(Send(multiplexer, c_multiplexer, ReadAdditionalStatus), "00 000000000000000000000000000000000000");
    EXPECT_EQ(Send(multiplexer, c_multiplexer, ReadMuxConfiguration).substr(3 + 16, 4), "0001");
    EXPECT_EQ(Send(multiplexer, c_multiplexer, ReadInstrumentList, u"0000"), "00 0000DE11010203");
    EXPECT_EQ(Send(multiplexer, c_multiplexer, ReadInstrumentStaticData, u"DE1101020300"), "00 DE11010203050004000005");
    EXPECT_EQ(Send(multiplexer, c_instrument, ReadIdentity), "00 FEDE11050501020B00010203");
    // The tag takes six bits per character, so the eight characters of TEST1234 fill six bytes. T,
    // E, S, T are 010100 000101 010011 010100, which is 50 54 D4.
    EXPECT_EQ(Send(multiplexer, c_instrument, ReadTagDescriptorDate).substr(0, 3 + 12), "00 5054D4C72CF4");
    EXPECT_EQ(Send(multiplexer, c_instrument, ReadTagDescriptorDate).size(), 3U + 42);
    EXPECT_EQ(Send(multiplexer, c_instrument, ReadMeasurements), "00 414000002741200000");
    EXPECT_EQ(Send(multiplexer, c_instrument, ReadAdditionalStatus), "40");
    EXPECT_EQ(Send(multiplexer, {false, {1}}, ReadIdentity), "-");
}

TEST(Multiplexer, ReturnsALongInstrumentListInParts)
{
    Multiplexer multiplexer;
    for (std::uint8_t loop = 0; loop < 60; ++loop)
        multiplexer.AddInstrument({.loop = loop, .identity = {.manufacturer = 0xDE, .type = 0x11, .id = {0, 0, loop}}});
    // One reply lists 49 of the 60 instruments: 2 bytes for the start index and 5 for each
    // instrument make 247 bytes.
    EXPECT_EQ(Send(multiplexer, c_multiplexer, ReadInstrumentList, u"0000").size(), 3U + 2 * (2 + 49 * 5));
    // 0x3A is 58, so only the instruments 58 and 59 are left. A start at 60 (0x3C) is past the end
    // and returns just the index.
    EXPECT_EQ(Send(multiplexer, c_multiplexer, ReadInstrumentList, u"003A"), "00 003ADE1100003ADE1100003B");
    EXPECT_EQ(Send(multiplexer, c_multiplexer, ReadInstrumentList, u"003C"), "00 003C");
    EXPECT_EQ(Send(multiplexer, c_multiplexer, ReadInstrumentList, u"00"), "05");

    // The last byte of each request entry counts the request bytes that still follow: 0C for two
    // more entries of six bytes, 06 for one, 00 for none. In the reply, the byte after each id
    // counts the rest of that entry: 05 for a known instrument, 01 for the unknown DE11FF0000.
    EXPECT_EQ(
        Send(multiplexer, c_multiplexer, ReadInstrumentStaticData, u"DE11000007 0C  DE11FF0000 06  DE11000008 00"),
        "00 DE11000007050007000005DE11FF00000100DE11000008050008000005");
    // Here 02 and 01 count the entries that follow instead of their bytes, so the request is
    // rejected.
    EXPECT_EQ(
        Send(multiplexer, c_multiplexer, ReadInstrumentStaticData, u"DE11000007 02  DE11FF0000 01  DE11000008 00"),
        "05");
}

TEST(Multiplexer, ReturnsTheConfiguredResponses)
{
    Multiplexer multiplexer;
    multiplexer.AddInstrument(c_pluggedInstrument);
    Send(multiplexer, c_multiplexer, WriteMuxMode, u"01");

    // Responses for the same command are used up in the order in which they were set: 33 (0x21)
    // twice, silence once, then the normal reply returns.
    multiplexer.SetResponse(Multiplexer::c_self, ReadMuxMode, Multiplexer::Response{33}, 2);
    multiplexer.SetResponse(Multiplexer::c_self, ReadMuxMode, Multiplexer::c_silence, 1);
    multiplexer.SetResponse(4, Multiplexer::c_anyCommand, Multiplexer::Response{0x88});
    for (const char* response : {"21", "21", "-", "00 01"})
        EXPECT_EQ(Send(multiplexer, c_multiplexer, ReadMuxMode), response);
    EXPECT_EQ(Send(multiplexer, c_instrument, ReadIdentity), "88");
    EXPECT_EQ(Send(multiplexer, c_instrument, ReadTagDescriptorDate), "88");
    multiplexer.ClearResponses();

    multiplexer.TakeExchanges();
    // The listener removes the instrument during the exchange that reads the configuration. That
    // reply still counts one instrument, but the next command to the instrument finds no device.
    multiplexer.SetExchangeListener([&](const Multiplexer::ExchangeRecord& exchanged) {
        if (exchanged.command == ReadMuxConfiguration) multiplexer.RemoveInstrument(4);
    });
    EXPECT_EQ(Send(multiplexer, c_instrument, 200), "40");
    EXPECT_EQ(Send(multiplexer, c_multiplexer, ReadMuxConfiguration).substr(3 + 16, 4), "0001");
    EXPECT_EQ(Send(multiplexer, c_instrument, ReadIdentity), "-");
    std::vector<int> targets;
    for (const Multiplexer::ExchangeRecord& exchanged : multiplexer.TakeExchanges())
        targets.push_back(exchanged.target);
    EXPECT_EQ(targets, (std::vector{4, Multiplexer::c_self, Multiplexer::c_noDevice}));
}

TEST(Multiplexer, ReportsThatItIsBusyDuringLongCommands)
{
    Multiplexer multiplexer;
    multiplexer.SetSelfTestResult(0x20);
    const struct
    {
        std::uint8_t command;
        std::u16string_view request;
        std::string status;
    } cases[] = {
        {ResetDevice, u"", "00 8020"}, {SelfTest, u"", "00 0820"}, {SearchLoopForInstruments, u"0400", "00 4020"}};
    for (const auto& [command, request, status] : cases) {
        // A duration of 2 keeps the bit of the running command set for two status requests, as in
        // 8020, 8020, 0020. The 20 in the second byte is the self-test result, which stays.
        multiplexer.SetTaskDuration(command, 2);
        Send(multiplexer, c_multiplexer, command, request);
        EXPECT_EQ(Send(multiplexer, c_multiplexer, ReadAdditionalStatus).substr(0, 7), status);
        EXPECT_EQ(Send(multiplexer, c_multiplexer, ReadAdditionalStatus).substr(0, 7), status);
        EXPECT_EQ(Send(multiplexer, c_multiplexer, ReadAdditionalStatus).substr(0, 7), "00 0020");
    }
}

TEST(Multiplexer, CountsTheFramesOnItsLine)
{
    Multiplexer multiplexer;
    multiplexer.AddInstrument(c_pluggedInstrument);
    Send(multiplexer, c_instrument, ReadIdentity); // No response, because forwarding is still off.
    Send(multiplexer, c_multiplexer, WriteMuxMode, u"01");
    Send(multiplexer, c_instrument, ReadIdentity);
    // These are six four-byte counters: 2, 1, 0, 2, 1, 0. The multiplexer itself has received
    // WriteMuxMode and this request, but has answered only the first so far. The instrument was
    // sent two requests and answered one.
    EXPECT_EQ(Send(multiplexer, c_multiplexer, ReadFrameCounts), "00 000000020000000100000000000000020000000100000000");
    Send(multiplexer, c_multiplexer, ResetFrameCounts);
    // A request is counted before it is carried out, its reply afterwards. The second counter is
    // therefore the reply to ResetFrameCounts, and the first is this request.
    EXPECT_EQ(Send(multiplexer, c_multiplexer, ReadFrameCounts), "00 000000010000000100000000000000000000000000000000");
}

TEST(Multiplexer, ReportsLoopAlarms)
{
    Multiplexer multiplexer;
    const auto alarms = [&] { return Send(multiplexer, c_multiplexer, ReadAdditionalStatus).substr(3 + 28); };
    for (const std::uint8_t loop : std::initializer_list<std::uint8_t>{0, 16, 31})
        multiplexer.SetLoopAlarm(loop, true);
    // Loop 0 is the highest bit and loop 31 the lowest: 80000000 + 00008000 + 00000001.
    EXPECT_EQ(alarms(), "80008001");
    multiplexer.SetLoopAlarm(16, false);
    EXPECT_EQ(alarms(), "80000001");
}

TEST(Multiplexer, KeepsOnlyTheLatestEvents)
{
    Multiplexer multiplexer;
    for (std::uint8_t number = 1; number <= 20; ++number)
        multiplexer.AddEvent({.number = number, .time = 0, .loop = 1, .text = ""});
    // Only the latest 16 of the 20 events remain. The reply describes the first event after the
    // requested number: its number 05, the events left including itself (0x10), four bytes of
    // time, and the loop.
    EXPECT_EQ(Send(multiplexer, c_multiplexer, ReadEventLog, u"00"), "00 05100000000001");
    EXPECT_EQ(Send(multiplexer, c_multiplexer, ReadEventLog, u"05"), "00 060F0000000001");
}

TEST(Multiplexer, ResponsesAboutEventsAndModulesDependOnTheModel)
{
    Multiplexer multiplexer;
    multiplexer.AddEvent({.number = 7, .time = 32000, .loop = 4, .text = "A"});
    multiplexer.AddEvent({.number = 8, .time = 64000, .loop = 5, .text = "B"});
    // 0x7D00 is the time 32000, and 41 is the text. This model sends the loop as one byte, 04, the
    // model below as two, 0005.
    EXPECT_EQ(Send(multiplexer, c_multiplexer, ReadEventLog, u"00"), "00 070200007D000441");
    EXPECT_EQ(Send(multiplexer, c_multiplexer, ReadModules, u"07"), "40");

    multiplexer.SetModel(Multiplexer::Model::KX21_22);
    multiplexer.SetInstalledModules(5);
    multiplexer.SetPollingAddress(1);
    const Multiplexer::Address address = {false, {1}};
    EXPECT_EQ(Send(multiplexer, address, ReadEventLog, u"07"), "00 08010000FA00000542");
    EXPECT_EQ(Send(multiplexer, address, ReadEventLog, u"08"), "00 0000");
    EXPECT_EQ(Send(multiplexer, address, ReadModules, u"07"), "00 070500");
}

TEST(Multiplexer, StoresWrittenValues)
{
    Multiplexer multiplexer;
    const std::u16string label = u"5054D4C72CF4" + std::u16string(30, u'7');
    // A request with a tag that does not match gets silence, not an error code.
    EXPECT_EQ(Send(multiplexer, c_multiplexer, ReadIdentityByTag, u"5054D4C72CF4"), "-");
    EXPECT_EQ(Send(multiplexer, c_multiplexer, WriteTagDescriptorDate, label), "00 " + ToUtf8(label));
    EXPECT_EQ(Send(multiplexer, c_multiplexer, ReadTagDescriptorDate), "00 " + ToUtf8(label));
    EXPECT_EQ(Send(multiplexer, c_multiplexer, ReadIdentityByTag, u"5054D4C72CF4"), "00 FE40EF050501010100050607");
    EXPECT_EQ(Send(multiplexer, c_multiplexer, WriteRetryCounts, u"03"), "05");
    EXPECT_EQ(Send(multiplexer, c_multiplexer, WriteRetryCounts, u"0302"), "00 0302");
    EXPECT_TRUE(Send(multiplexer, c_multiplexer, ReadMuxConfiguration).ends_with("000001000302"));
}
