// Tests the path from a child DTM to its instrument: the multiplexer DTM, a communication DTM, a serial line and the
// multiplexer.
#include "tests/core/InstalledDtm.h"

#include "peers/multiplexer/SerialMultiplexer.h"

using namespace HartCommand;

namespace {

class SerialPath : public InstalledDtm
{
protected:
    // Puts a serial line in front of the simulated multiplexer and makes the parent use it. The
    // line must exist first, because its port name goes into the settings as COM7, the port that
    // modem number 7 selects.
    void ConnectSerialLine(SerialMultiplexer::TransmissionSpeed pace = SerialMultiplexer::TransmissionSpeed::Unlimited)
    {
        serialMultiplexer.emplace(plant, pace);
        ASSERT_EQ(RegisterLibrary(u"Sarnoth.so", LIBRARY_FOLDER), S_OK);
        Settings::Set(u"Serial ports", u"COM7", Files::ToText(serialMultiplexer->Port()));
        parent->UseModem({.number = 7});
    }

    std::optional<SerialMultiplexer> serialMultiplexer;
};

} // namespace

TEST_F(SerialPath, ConnectsAChildToItsInstrument)
{
    ConnectSerialLine();
    GoOnline();
    frame->WaitForCall(u"OnStateTransition(T1, <FDT xmlns=\"x-schema:DTMStateSchema.xml\" "
                       u"xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\"><DtmStateTransition><PreviousState "
                       u"fdt:dtmStateMachine=\"goingOnline\"/>");
    std::vector<Bytes> frames = serialMultiplexer->TakeFrames();
    ASSERT_GE(frames.size(), 2u);
    // The last byte of a frame is the exclusive or of all bytes after the preambles, here 02 xor
    // 80 = 82.
    EXPECT_EQ(frames[0], ParseHex("FFx20 02 80 00 00 82"));
    EXPECT_EQ(frames[1], ParseHex("FFx5 06 80 00 0E 00 00 FE 40 EF 05 05 01 01 01 00 05 06 07 DC"));

    const ComPtr<ChildDtm> child = ConnectChild(u"child", u"Channel_005");
    // Channel_005 belongs to loop 4, since loops count from 0. The instrument answers the first
    // request with response code 33 and no data, and the next one normally.
    plant.SetResponse(4, ReadMeasurements, Multiplexer::Response{33, 0, {}}, 1);
    serialMultiplexer->TakeFrames();
    ASSERT_TRUE(child->SendCommand(u"t1", ReadMeasurements));
    const Text answer = frame->WaitForCall(u"child.OnTransactionResponse(t1").arguments[1];
    EXPECT_EQ(ValueOf(answer, u"//DataExchangeResponse/@commandNumber"), u"3");
    // These 9 bytes are the data of the second answer. Its byte count 0B is 11, because it
    // includes the two status bytes 00 00, which the child receives as separate attributes.
    EXPECT_EQ(ValueOf(answer, u"//@byteArray"), u"414000002741200000");
    EXPECT_EQ(ValueOf(answer, u"//@deviceStatus"), u"0");
    EXPECT_EQ(ValueOf(answer, u"//CommandResponse/@value"), u"0");
    const Bytes request = ParseHex("FFx20 82 9E 11 01 02 03 03 00 0E");
    // One command from the child leads to two identical requests on the line. The first answer
    // carries code 33 (hexadecimal 21) and must not reach the child, which sees only the result of
    // the repetition.
    EXPECT_EQ(serialMultiplexer->TakeFrames(),
              (std::vector<Bytes>{request, ParseHex("FFx5 86 9E 11 01 02 03 03 02 21 00 29"), request,
                                  ParseHex("FFx5 86 9E 11 01 02 03 03 0B 00 00 41 40 00 00 27 41 20 00 00 46")}));

    serialMultiplexer->Disconnect();
    // The command is still accepted, because the broken line only shows when the request is sent.
    // The abort then ends the child's connection, so the following command is refused at once.
    ASSERT_TRUE(child->SendCommand(u"t2", ReadMeasurements));
    frame->WaitForCall(u"child.OnAbort");
    EXPECT_FALSE(child->SendCommand(u"t3", ReadMeasurements));
    frame->ShutDownDtm(u"T1");
}

// The multiplexer is replaced twice. The DTM must reconnect each time, because its connection uses the long address of
// the old multiplexer.
TEST_F(SerialPath, ReconnectsThroughAReplacedMultiplexer)
{
    ConnectSerialLine();
    Event isConnected(Event::Reset::Manual);
    // The mode command shows that the DTM has got as far as enabling the forwarding. Replacing the
    // multiplexer earlier would not test an existing connection.
    plant.SetExchangeListener([&](const Multiplexer::ExchangeRecord& each) {
        if (each.command == WriteMuxMode) isConnected.Set();
    });
    GoOnline();
    ASSERT_TRUE(WaitForObjectPumpingMessages(isConnected, std::chrono::seconds(30)));
    plant.SetExchangeListener(nullptr);
    const auto replaceMultiplexer = [&](std::uint8_t number) {
        // A new multiplexer does not forward commands to instruments until the DTM enables this. The reset puts the
        // simulated multiplexer into the same state.
        plant.Exchange({}, ResetDevice, {});
        plant.SetIdentity({.manufacturer = 64, .type = 239, .id = {5, 6, number}});
    };
    // The first replacement happens before the child connects, and the DTM must recover without
    // the child noticing. The second one hits a connected child, which is told by an abort and has
    // to connect again.
    replaceMultiplexer(8);
    const ComPtr<ChildDtm> child = ConnectChild(u"child", u"Channel_005");
    replaceMultiplexer(9);
    ASSERT_TRUE(child->SendCommand(u"t1", ReadMeasurements));
    frame->WaitForCall(u"child.OnAbort");

    ASSERT_TRUE(child->Connect(u"c2"));
    frame->WaitForCall(u"child.OnConnectResponse2(c2");
    plant.TakeExchanges();
    ASSERT_TRUE(child->SendCommand(u"t2", ReadMeasurements));
    frame->WaitForCall(u"child.OnTransactionResponse(t2");
    // The list must match exactly, so after reconnecting, the DTM may send nothing but the child's
    // command to loop 4.
    EXPECT_EQ(TakeSentCommands(plant), (SentCommandList{{ReadMeasurements, "", 4}}));
    frame->ShutDownDtm(u"T1");
}

// At 1200 baud, the longest response of a multiplexer takes 2.4 seconds to transmit.
TEST_F(SerialPath, TransmitsALongResponseAtTheSpeedOfTheLine)
{
    for (std::uint8_t id = 0; id < 48; ++id)
        plant.AddInstrument({.loop = 5, .identity = {.manufacturer = 0xDE, .type = 0x11, .id = {9, 9, id}}});
    ConnectSerialLine(SerialMultiplexer::TransmissionSpeed::Baud1200);
    const ComPtr<ChildDtm> tool = MakeObject<ChildDtm>(frame->Log(), u"tool");
    // Connects directly to the communication DTM. The multiplexer DTM is not involved in this
    // test.
    tool->SetChannel(parent);
    ASSERT_TRUE(tool->Connect(u"c1"));
    frame->WaitForCall(u"tool.OnConnectResponse(C1"); // The parent converts invoke ids to uppercase.
    const auto start = std::chrono::steady_clock::now();
    ASSERT_TRUE(tool->SendCommand(u"t1", ReadInstrumentList, u"0000"));
    const Text answer = frame->WaitForCall(u"tool.OnTransactionResponse(T1").arguments[1];
    // A response with 5 preambles, a long address and 247 data bytes has 263 characters. At 11
    // bits each, they take about 2.41 seconds at 1200 baud.
    EXPECT_GE(std::chrono::steady_clock::now() - start, std::chrono::milliseconds(2400));
    const Text bytes = ValueOf(answer, u"//@byteArray");
    // Each byte is two hexadecimal digits. The response has 2 leading bytes and 49 entries of 5
    // bytes, 48 of them for the instruments added above.
    EXPECT_EQ(bytes.size(), 2 * (2 + 49 * 5u));
    // The last entry is the instrument added last: its id ends with 47, which is 2F. This shows
    // that the end of the long response arrived intact.
    EXPECT_TRUE(bytes.ends_with(u"DE1109092F"));
}
