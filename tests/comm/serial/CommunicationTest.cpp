#include "comm/serial/Serial.h"
#include "fdt/ISerialComms.h"
#include "fdt/ISerialCommsCallback.h"
#include "peers/multiplexer/SerialLine.h"
#include "platform/Apartment.h"
#include "platform/ClassRegistry.h"
#include "platform/ComObject.h"
#include "platform/InterfaceTable.h"
#include "platform/Library.h"
#include "platform/MessageLoop.h"
#include "platform/Settings.h"
#include "platform/Thread.h"

#include <gtest/gtest.h>

#include <chrono>
#include <deque>

namespace {

using namespace std::chrono_literals;

constexpr auto c_timeout = 10s;

const Bytes c_identityRequest = ParseHex("FFx5 02 80 00 00 82");
const Bytes c_identityResponse = ParseHex("FFx5 06 80 00 0E 00 00 FE 11 05 05 05 01 01 01 00 01 02 03 63");
const Bytes c_burst = ParseHex("FFx5 01 80 01 07 00 00 27 41 20 00 00 C1");

struct Reply
{
    std::int32_t error; // 0 if a frame was received.
    Bytes frame;
    friend bool operator==(const Reply&, const Reply&) = default;
};

void PrintTo(const Reply& reply, std::ostream* out)
{
    *out << "error " << reply.error << ", frame " << testing::PrintToString(reply.frame);
}

const Reply c_failedExchange{2, {}};

class Client final : public ComObject<ISerialCommsCallback>
{
public:
    HRESULT OnError(std::int32_t code) override { return Add({code, {}}); }
    HRESULT OnResponse(VARIANT frame) override { return Add({0, VariantToBytes(frame)}); }

    // Waits for the next reply. Returns error -1 on timeout.
    Reply WaitForReply()
    {
        while (replies.empty() && WaitForObjectPumpingMessages(m_hasReply, c_timeout))
            ;
        if (replies.empty()) return {-1, {}};
        const Reply reply = replies.front();
        replies.pop_front();
        return reply;
    }

    std::deque<Reply> replies;
    std::function<void()> onReply = [] {};

private:
    HRESULT Add(const Reply& reply)
    {
        replies.push_back(reply);
        m_hasReply.Set();
        onReply();
        return S_OK;
    }

    Event m_hasReply{Event::Reset::Automatic};
};

// A callback that owns a connection to the serial server. Any thread may release the callback, and thereby close the
// connection.
class CallbackWithConnection final : public ComObject<ISerialCommsCallback, IAgileObject>
{
public:
    explicit CallbackWithConnection(ComPtr<ISerialComms> connection) : m_connection(std::move(connection)) {}
    HRESULT OnError(std::int32_t) override { return S_OK; }
    HRESULT OnResponse(VARIANT) override { return S_OK; }

private:
    ComPtr<ISerialComms> m_connection;
};

std::filesystem::path ServerFolder() { return std::filesystem::canonical(FolderOfThisLibrary() / "../lib"); }

// Waits until the serial server's library is no longer in use. Returns false on timeout.
bool WaitUntilUnused()
{
    using Function = HRESULT();
    auto* const canUnload = reinterpret_cast<Function*>(LoadFunction(ServerFolder() / "Sarnoth.so", "DllCanUnloadNow"));
    const auto end = std::chrono::steady_clock::now() + c_timeout;
    while (canUnload() != S_OK && std::chrono::steady_clock::now() < end)
        MessageLoop::DispatchPendingMessages();
    return canUnload() == S_OK;
}

// Tests the serial server, which sends HART frames for its clients. The port COM7 is a pseudo-terminal, through which
// each test simulates a device.
class SerialServer : public testing::Test
{
protected:
    SerialServer()
    {
        EXPECT_EQ(RegisterLibrary(u"Sarnoth.so", ServerFolder()), S_OK);
        SetPortDevice(line.Port().u16string());
    }

    static void SetPortDevice(std::u16string_view device) { Settings::Set(u"Serial ports", u"COM7", device); }

    static ComPtr<ISerialComms> CreateServer()
    {
        return ClassRegistry::Create(u"Sarnoth.Communication").As<ISerialComms>();
    }

    static bool Open(const ComPtr<ISerialComms>& server, const char16_t* baudRate = u"1200", std::int32_t port = 7)
    {
        VARIANT_BOOL isOpen = VARIANT_FALSE;
        EXPECT_EQ(
            server->OpenPort(port, Bstr(baudRate).Get(), Bstr(u"o").Get(), Bstr(u"8").Get(), Bstr(u"1").Get(), &isOpen),
            S_OK);
        return isOpen == VARIANT_TRUE;
    }

    static ComPtr<ISerialComms> CreateConnectedServer(const ComPtr<Client>& client)
    {
        ComPtr<ISerialComms> server = CreateServer();
        EXPECT_TRUE(Open(server));
        EXPECT_EQ(server->RegisterCallback(client->Identity()), S_OK);
        return server;
    }

    // Simulates the device on a separate thread. For each pair, waits for the expected request and sends the response.
    void SimulateDevice(const std::vector<std::pair<Bytes, Bytes>>& script)
    {
        device = Thread([this, script] {
            for (const auto& [request, reply] : script) {
                EXPECT_EQ(line.Receive(request.size()), request);
                line.Send(reply);
            }
        });
    }

    ApartmentScope apartment;
    SerialLine line;
    ComPtr<Client> client = MakeObject<Client>();
    Thread device;
};

} // namespace

// Before command 0, the server can send a pre-sequence, which makes the multiplexer forward commands to its
// instruments. Bursts are messages that devices send unprompted.
TEST_F(SerialServer, SendsThePreSequenceAndSkipsBursts)
{
    const auto server = CreateConnectedServer(client);
    Bytes burstAndIdentity = c_burst;
    burstAndIdentity.insert(burstAndIdentity.end(), c_identityResponse.begin(), c_identityResponse.end());
    SimulateDevice(
        {{c_identityRequest, c_identityResponse},
         {ParseHex("FFx20 82 91 05 01 02 03 F7 01 01 E1"), ParseHex("FFx5 86 91 05 01 02 03 F7 03 00 00 01 E7")},
         {c_identityRequest, burstAndIdentity}});

    EXPECT_EQ(server->SendFrame(Variant(c_identityRequest), VARIANT_TRUE), S_OK);
    EXPECT_EQ(client->WaitForReply(), (Reply{0, c_identityResponse}));
    device.Join();
    MessageLoop::DispatchPendingMessages();
    EXPECT_TRUE(client->replies.empty());
}

TEST_F(SerialServer, ReportsAFailureIfThePreSequenceFails)
{
    const Bytes enableForwarding = ParseHex("FFx20 82 91 05 01 02 03 F7 01 01 E1");
    const std::vector<std::pair<Bytes, Bytes>> cases[] = {
        // The response is too short to contain the address of the multiplexer.
        {{c_identityRequest, ParseHex("FFx5 06 80 00 02 00 00 84")}},
        // The multiplexer responds that it is busy.
        {{c_identityRequest, ParseHex("FFx5 06 80 00 0E 20 00 FE 11 05 05 05 01 01 01 00 01 02 03 43")}},
        // The multiplexer rejects command 247, which would make it forward commands to the instruments.
        {{c_identityRequest, c_identityResponse},
         {enableForwarding, ParseHex("FFx5 86 91 05 01 02 03 F7 02 07 00 E0")}},
    };
    const auto server = CreateConnectedServer(client);
    for (const auto& script : cases) {
        SimulateDevice(script);
        server->SendFrame(Variant(c_identityRequest), VARIANT_TRUE);
        EXPECT_EQ(client->WaitForReply(), c_failedExchange);
        device.Join();
        EXPECT_EQ(line.ReceiveAvailable(), Bytes());
    }

    // The multiplexer's response contains error code 7, but its data byte says that forwarding is on. The server must
    // therefore still send the client's command 0.
    SimulateDevice({{c_identityRequest, c_identityResponse},
                    {enableForwarding, ParseHex("FFx5 86 91 05 01 02 03 F7 03 07 00 01 E0")},
                    {c_identityRequest, c_identityResponse}});
    server->SendFrame(Variant(c_identityRequest), VARIANT_TRUE);
    EXPECT_EQ(client->WaitForReply(), (Reply{0, c_identityResponse}));
}

TEST_F(SerialServer, ReportsFailedExchanges)
{
    const auto server = CreateConnectedServer(client);

    // The first frame is shorter than its byte count says. The second frame is too long.
    server->SendFrame(Variant(ParseHex("FF FF 02 80 00 05 01")), VARIANT_FALSE);
    server->SendFrame(Variant(ParseHex("FFx600 02 80 00 00 82")), VARIANT_FALSE);
    server->SendFrame(Variant(u"02 80 00 00 82"), VARIANT_FALSE); // Ignored, because it is not a byte array.
    EXPECT_EQ(client->WaitForReply(), c_failedExchange);
    EXPECT_EQ(client->WaitForReply(), c_failedExchange);
    EXPECT_EQ(line.ReceiveAvailable(), Bytes());

    Bytes bursts;
    for (int i = 0; i < 10; ++i)
        bursts.insert(bursts.end(), c_burst.begin(), c_burst.end());
    const auto begin = std::chrono::steady_clock::now();
    for (const Bytes& reply : {ParseHex("FFx5 06 80 00 00 86"), bursts}) {
        SimulateDevice({{c_identityRequest, reply}});
        server->SendFrame(Variant(c_identityRequest), 1); // 1 is not VARIANT_TRUE, so it counts as VARIANT_FALSE.
        EXPECT_EQ(client->WaitForReply(), c_failedExchange);
    }
    EXPECT_LT(std::chrono::steady_clock::now() - begin, 2s); // The server did not wait for more bytes.
    EXPECT_TRUE(client->replies.empty());
}

TEST_F(SerialServer, ReportsAFailureWhenTheDeviceDoesNotRespond)
{
    const auto server = CreateConnectedServer(client);
    SimulateDevice({{c_identityRequest, {}}, {c_identityRequest, c_identityResponse}});
    const auto begin = std::chrono::steady_clock::now();
    server->SendFrame(Variant(c_identityRequest), VARIANT_FALSE);
    server->SendFrame(Variant(c_identityRequest), VARIANT_FALSE);
    EXPECT_EQ(client->WaitForReply(), c_failedExchange);
    EXPECT_GE(std::chrono::steady_clock::now() - begin, 2s);
    EXPECT_EQ(client->WaitForReply(), (Reply{0, c_identityResponse})); // The server has sent the second request, too.
    device.Join();

    // A response that arrives too late must not become the response to the next request.
    const Bytes request = ParseHex("FF FF 02 80 03 00 81"), response = ParseHex("FF FF 06 80 03 02 00 00 87");
    line.Send(c_identityResponse);
    SimulateDevice({{request, response}});
    server->SendFrame(Variant(request), VARIANT_FALSE);
    EXPECT_EQ(client->WaitForReply(), (Reply{0, response}));
}

TEST_F(SerialServer, ServesTheClientsOfAPortInTurn)
{
    const ComPtr<Client> other = MakeObject<Client>();
    const auto server = CreateConnectedServer(client);
    const auto second = CreateServer();
    // COM7 is already open at 1200 baud. `second` can share the port, but it can change neither the baud rate nor the
    // port, however often it tries.
    EXPECT_FALSE(Open(second, u"9600"));
    EXPECT_FALSE(Open(second, u"9600"));
    EXPECT_FALSE(Open(second, u"1200", 8));
    EXPECT_TRUE(Open(second));
    EXPECT_EQ(second->RegisterCallback(other->Identity()), S_OK);

    const Bytes first = ParseHex("FF FF 02 80 03 00 81"), next = ParseHex("FF FF 02 80 0D 00 8F");
    const Bytes firstResponse = ParseHex("FF FF 06 80 03 02 00 00 87"),
                nextResponse = ParseHex("FF FF 06 80 0D 02 00 00 89");
    // VARIANT_TRUE makes the server send other frames first, but only before command 0. This is command 3, so the
    // server must send only the client's frame.
    server->SendFrame(Variant(first), VARIANT_TRUE);
    second->SendFrame(Variant(next), VARIANT_FALSE);

    EXPECT_EQ(line.Receive(first.size()), first);
    EXPECT_EQ(line.ReceiveAvailable(), Bytes());
    line.Send(firstResponse);
    SimulateDevice({{next, nextResponse}});
    EXPECT_EQ(client->WaitForReply(), (Reply{0, firstResponse}));
    EXPECT_EQ(other->WaitForReply(), (Reply{0, nextResponse}));
}

TEST_F(SerialServer, KeepsRequestsUntilThePortIsOpen)
{
    const auto server = CreateServer();
    EXPECT_EQ(server->SendFrame(Variant(c_identityRequest), VARIANT_FALSE), E_FAIL);
    EXPECT_EQ(server->RegisterCallback(client->Identity()), E_FAIL);
    EXPECT_EQ(server->OpenPort(7, nullptr, nullptr, nullptr, nullptr, nullptr), E_POINTER);

    SetPortDevice(u"/nowhere");
    EXPECT_FALSE(Open(server));
    EXPECT_EQ(server->RegisterCallback(nullptr), E_POINTER);
    EXPECT_EQ(server->RegisterCallback(client->Identity()), S_OK);
    EXPECT_EQ(server->SendFrame(Variant(c_identityRequest), VARIANT_FALSE), S_OK);

    SetPortDevice(line.Port().u16string());
    SimulateDevice({{c_identityRequest, c_identityResponse}});
    EXPECT_TRUE(Open(CreateServer()));
    EXPECT_EQ(client->WaitForReply(), (Reply{0, c_identityResponse}));
}

TEST_F(SerialServer, InvalidSettingsBlockThePortUntilItsLastClientIsReleased)
{
    auto first = CreateServer();
    EXPECT_FALSE(Open(first, u"fast"));
    EXPECT_FALSE(Open(CreateServer()));
    first = nullptr;
    EXPECT_TRUE(Open(CreateServer()));
}

TEST_F(SerialServer, MayBeReleasedInItsOwnCallback)
{
    auto server = CreateConnectedServer(client);
    client->onReply = [&] {
        server = nullptr;
        EXPECT_FALSE(Open(CreateServer())); // The port stays in use until the callback returns.
    };
    SimulateDevice({{c_identityRequest, c_identityResponse}});
    server->SendFrame(Variant(c_identityRequest), VARIANT_FALSE);
    EXPECT_EQ(client->WaitForReply().error, 0);
    EXPECT_FALSE(server);

    EXPECT_TRUE(WaitUntilUnused());
    EXPECT_TRUE(Open(CreateServer()));
}

// The server's worker thread cannot end before the callback returns, so a release during the callback must not wait for
// this thread.
TEST_F(SerialServer, ReleasingTheLastClientDuringACallbackCausesNoDeadlock)
{
    auto server = CreateConnectedServer(client);
    Event isReady(Event::Reset::Manual);
    Event isOver(Event::Reset::Manual);
    std::uint32_t cookie = 0;
    const Thread other([&] {
        const ApartmentScope scope;
        auto otherServer = CreateServer();
        EXPECT_TRUE(Open(otherServer));
        const auto otherClient = MakeObject<Client>();
        otherClient->onReply = [&] { otherServer = nullptr; };
        cookie = InterfaceTable::Register<ISerialCommsCallback>(otherClient.Get());
        isReady.Set();
        WaitForObjectPumpingMessages(isOver);
        InterfaceTable::Revoke(cookie);
    });
    ASSERT_TRUE(isReady.Wait(c_timeout));
    client->onReply = [&] {
        server = nullptr;
        InterfaceTable::Get<ISerialCommsCallback>(cookie)->OnError(1);
    };
    SimulateDevice({{c_identityRequest, c_identityResponse}});
    server->SendFrame(Variant(c_identityRequest), VARIANT_FALSE);
    EXPECT_EQ(client->WaitForReply().error, 0);
    isOver.Set();
}

TEST_F(SerialServer, ServesCallsWhileItIsBeingReleased)
{
    auto server = CreateConnectedServer(client);
    const std::uint32_t cookie = InterfaceTable::Register<ISerialCommsCallback>(client.Get());
    device = Thread([&] {
        const ApartmentScope scope;
        line.Receive(c_identityRequest.size());
        // The test's thread must handle this call while it is releasing the server.
        InterfaceTable::Get<ISerialCommsCallback>(cookie)->OnError(99);
        line.Send(c_identityResponse);
    });
    server->SendFrame(Variant(c_identityRequest), VARIANT_FALSE);
    server = nullptr;
    EXPECT_EQ(client->replies, (std::deque<Reply>{{99, {}}}));
    EXPECT_TRUE(WaitUntilUnused());
    EXPECT_TRUE(Open(CreateServer())); // Proves that releasing the server closed the port.
    InterfaceTable::Revoke(cookie);
}

// The device announces a response of 255 bytes, but stops sending after two bytes.
TEST_F(SerialServer, IsReleasedQuicklyIfTheDeviceStopsSending)
{
    auto server = CreateConnectedServer(client);
    SimulateDevice({{c_identityRequest, ParseHex("FFx5 06 80 00 FF 00 00")}});
    for (int i = 0; i < 20; ++i)
        server->SendFrame(Variant(c_identityRequest), VARIANT_FALSE);
    device.Join();
    const auto begin = std::chrono::steady_clock::now();
    server = nullptr;
    EXPECT_LT(std::chrono::steady_clock::now() - begin, 4s);
}

TEST_F(SerialServer, SendsAllQueuedRequestsBeforeItIsReleased)
{
    auto server = CreateConnectedServer(client);
    // The first request is invalid. The server must still send the valid ones, even though it is being released.
    server->SendFrame(Variant(ParseHex("FF FF 02 80 00 05 01")), VARIANT_FALSE);
    for (int i = 0; i < 2; ++i)
        server->SendFrame(Variant(c_identityRequest), VARIANT_FALSE);
    SimulateDevice({{c_identityRequest, c_identityResponse}, {c_identityRequest, c_identityResponse}});
    server = nullptr;
}

TEST_F(SerialServer, ReopensThePortAfterTheModemWasUnplugged)
{
    const auto server = CreateConnectedServer(client);
    line.Disconnect();
    EXPECT_FALSE(Open(CreateServer()));
    EXPECT_FALSE(Open(server));
    server->SendFrame(Variant(c_identityRequest), VARIANT_FALSE);
    EXPECT_EQ(client->WaitForReply(), c_failedExchange);

    // The second modem replaces the first one between two requests.
    for (int i = 0; i < 2; ++i) {
        SerialLine modem;
        SetPortDevice(modem.Port().u16string());
        device = Thread([&] {
            EXPECT_EQ(modem.Receive(c_identityRequest.size()), c_identityRequest);
            modem.Send(c_identityResponse);
        });
        server->SendFrame(Variant(c_identityRequest), VARIANT_FALSE);
        EXPECT_EQ(client->WaitForReply(), (Reply{0, c_identityResponse}));
        EXPECT_TRUE(Open(CreateServer()));
        device.Join();
    }
}

TEST_F(SerialServer, ReleasesACallbackThatIsAlsoAClient)
{
    for (const bool isReplaced : {true, false}) {
        auto owned = CreateServer();
        EXPECT_TRUE(Open(owned));
        auto server = CreateServer();
        EXPECT_TRUE(Open(server));
        EXPECT_EQ(server->RegisterCallback(MakeObject<CallbackWithConnection>(std::move(owned))->Identity()), S_OK);
        if (isReplaced) {
            EXPECT_EQ(server->RegisterCallback(client->Identity()), S_OK);
        }
        server = nullptr;
        EXPECT_TRUE(WaitUntilUnused());
    }
}
