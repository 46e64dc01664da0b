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

constexpr auto c_timeout = 10s; // For events that should arrive immediately.

const Bytes c_identify = ParseHex("FFx5 02 80 00 00 82");
const Bytes c_identity = ParseHex("FFx5 06 80 00 0E 00 00 FE 11 05 05 05 01 01 01 00 01 02 03 63");
const Bytes c_burst = ParseHex("FFx5 01 80 01 07 00 00 27 41 20 00 00 C1");

struct Reply
{
    std::int32_t error; // 0 if a frame was received.
    Bytes frame;
    friend bool operator==(const Reply&, const Reply&) = default;
};

void PrintTo(const Reply& answer, std::ostream* out)
{
    *out << "error " << answer.error << ", frame " << testing::PrintToString(answer.frame);
}

const Reply c_failure{2, {}};

class Client final : public ComObject<ISerialCommsCallback>
{
public:
    HRESULT OnError(std::int32_t code) override { return Add({code, {}}); }
    HRESULT OnResponse(VARIANT frame) override { return Add({0, VariantToBytes(frame)}); }

    // Waits for the next reply. Returns the error -1 after the timeout.
    Reply Next()
    {
        while (replies.empty() && WaitForObjectPumpingMessages(m_hasAnswer, c_timeout))
            ;
        if (replies.empty()) return {-1, {}};
        const Reply answer = replies.front();
        replies.pop_front();
        return answer;
    }

    std::deque<Reply> replies;
    std::function<void()> inCallback = [] {};

private:
    HRESULT Add(const Reply& answer)
    {
        replies.push_back(answer);
        m_hasAnswer.Set();
        inCallback();
        return S_OK;
    }

    Event m_hasAnswer{Event::Reset::Automatic};
};

// A callback that owns a port of its own. Any thread may release the callback, which then releases the port.
class PortOwner final : public ComObject<ISerialCommsCallback, IAgile>
{
public:
    explicit PortOwner(ComPtr<ISerialComms> port) : m_port(std::move(port)) {}
    HRESULT OnError(std::int32_t) override { return S_OK; }
    HRESULT OnResponse(VARIANT) override { return S_OK; }

private:
    ComPtr<ISerialComms> m_port;
};

std::filesystem::path ServerFolder() { return std::filesystem::canonical(FolderOfThisLibrary() / "../lib"); }

// Waits until the library is no longer in use. Returns false after the timeout.
bool CanUnload()
{
    using Function = HRESULT();
    auto* const canUnload = reinterpret_cast<Function*>(LoadFunction(ServerFolder() / "Sarnoth.so", "DllCanUnloadNow"));
    const auto end = std::chrono::steady_clock::now() + c_timeout;
    while (canUnload() != S_OK && std::chrono::steady_clock::now() < end)
        MessageLoop::DispatchPendingMessages();
    return canUnload() == S_OK;
}

// Tests the server with a pseudo-terminal as COM7.
class SerialServer : public testing::Test
{
protected:
    SerialServer()
    {
        EXPECT_EQ(RegisterLibrary(u"Sarnoth.so", ServerFolder()), S_OK);
        NamePort(line.Port().u16string());
    }

    static void NamePort(std::u16string_view device) { Settings::Set(u"Serial ports", u"COM7", device); }

    static ComPtr<ISerialComms> Create() { return ClassRegistry::Create(u"Sarnoth.Communication").As<ISerialComms>(); }

    static bool Open(const ComPtr<ISerialComms>& server, const char16_t* baudRate = u"1200")
    {
        VARIANT_BOOL isOpen = VARIANT_FALSE;
        EXPECT_EQ(
            server->OpenPort(7, Bstr(baudRate).Get(), Bstr(u"o").Get(), Bstr(u"8").Get(), Bstr(u"1").Get(), &isOpen),
            S_OK);
        return isOpen == VARIANT_TRUE;
    }

    static ComPtr<ISerialComms> Connect(const ComPtr<Client>& client)
    {
        ComPtr<ISerialComms> server = Create();
        EXPECT_TRUE(Open(server));
        EXPECT_EQ(server->RegisterCallback(client->Identity()), S_OK);
        return server;
    }

    // Plays the device on a thread of its own: for each pair, waits for the expected request and sends the response.
    void Play(const std::vector<std::pair<Bytes, Bytes>>& script)
    {
        device = Thread([this, script] {
            for (const auto& [request, answer] : script) {
                EXPECT_EQ(line.Receive(request.size()), request);
                line.Send(answer);
            }
        });
    }

    ApartmentScope apartment;
    SerialLine line;
    ComPtr<Client> client = MakeObject<Client>();
    Thread device;
};

} // namespace

TEST_F(SerialServer, SendsThePreSequenceAndSkipsBursts)
{
    const auto server = Connect(client);
    Bytes burstAndIdentity = c_burst;
    burstAndIdentity.insert(burstAndIdentity.end(), c_identity.begin(), c_identity.end());
    Play({{c_identify, c_identity},
          {ParseHex("FFx20 82 91 05 01 02 03 F7 01 01 E1"), ParseHex("FFx5 86 91 05 01 02 03 F7 03 00 00 01 E7")},
          {c_identify, burstAndIdentity}});

    EXPECT_EQ(server->SendFrame(Variant(c_identify), VARIANT_TRUE), S_OK);
    EXPECT_EQ(client->Next(), (Reply{0, c_identity}));
    device.Join();
    MessageLoop::DispatchPendingMessages();
    EXPECT_TRUE(client->replies.empty());
}

TEST_F(SerialServer, EndsTheExchangeIfThePreSequenceFails)
{
    const Bytes activate = ParseHex("FFx20 82 91 05 01 02 03 F7 01 01 E1");
    const std::vector<std::pair<Bytes, Bytes>> cases[] = {
        {{c_identify, ParseHex("FFx5 06 80 00 02 00 00 84")}}, // Too short for an address.
        {{c_identify, ParseHex("FFx5 06 80 00 0E 20 00 FE 11 05 05 05 01 01 01 00 01 02 03 43")}}, // Busy.
        {{c_identify, c_identity}, {activate, ParseHex("FFx5 86 91 05 01 02 03 F7 02 07 00 E0")}},
    };
    const auto server = Connect(client);
    for (const auto& script : cases) {
        Play(script);
        server->SendFrame(Variant(c_identify), VARIANT_TRUE);
        EXPECT_EQ(client->Next(), c_failure);
        device.Join();
        EXPECT_EQ(line.ReceiveAvailable(), Bytes());
    }

    // An error response with the data byte 1 counts as a success.
    Play({{c_identify, c_identity},
          {activate, ParseHex("FFx5 86 91 05 01 02 03 F7 03 07 00 01 E0")},
          {c_identify, c_identity}});
    server->SendFrame(Variant(c_identify), VARIANT_TRUE);
    EXPECT_EQ(client->Next(), (Reply{0, c_identity}));
}

TEST_F(SerialServer, ReportsFailedExchanges)
{
    const auto server = Connect(client);

    server->SendFrame(Variant(ParseHex("FF FF 02 80 00 05 01")),
                      VARIANT_FALSE); // The byte count is larger than the data.
    server->SendFrame(Variant(ParseHex("FFx600 02 80 00 00 82")), VARIANT_FALSE);
    server->SendFrame(Variant(u"02 80 00 00 82"), VARIANT_FALSE); // A text is ignored.
    EXPECT_EQ(client->Next(), c_failure);
    EXPECT_EQ(client->Next(), c_failure);
    EXPECT_EQ(line.ReceiveAvailable(), Bytes());

    Bytes bursts;
    for (int i = 0; i < 10; ++i)
        bursts.insert(bursts.end(), c_burst.begin(), c_burst.end());
    const auto begin = std::chrono::steady_clock::now();
    for (const Bytes& answer : {ParseHex("FFx5 06 80 00 00 86"), bursts}) {
        Play({{c_identify, answer}});
        server->SendFrame(Variant(c_identify), 1); // Only VARIANT_TRUE requests the pre-sequence.
        EXPECT_EQ(client->Next(), c_failure);
    }
    EXPECT_LT(std::chrono::steady_clock::now() - begin, 2s); // The server does not wait for more bytes.
    EXPECT_TRUE(client->replies.empty());
}

TEST_F(SerialServer, ReportsAFailureWhenTheDeviceDoesNotRespond)
{
    const auto server = Connect(client);
    const auto begin = std::chrono::steady_clock::now();
    server->SendFrame(Variant(c_identify), VARIANT_FALSE);
    EXPECT_EQ(client->Next(), c_failure);
    EXPECT_GE(std::chrono::steady_clock::now() - begin, 2s);
}

TEST_F(SerialServer, ServesTheClientsOfAPortInTurn)
{
    const ComPtr<Client> other = MakeObject<Client>();
    const auto server = Connect(client);
    const auto second = Create();
    EXPECT_FALSE(Open(second, u"9600"));
    EXPECT_TRUE(Open(second, u"9600")); // Now it only reports that the port is open.
    EXPECT_EQ(second->RegisterCallback(other->Identity()), S_OK);

    const Bytes first = ParseHex("FF FF 02 80 03 00 81"), next = ParseHex("FF FF 02 80 0D 00 8F");
    const Bytes firstAnswer = ParseHex("FF FF 06 80 03 02 00 00 87"),
                nextAnswer = ParseHex("FF FF 06 80 0D 02 00 00 89");
    server->SendFrame(Variant(first), VARIANT_TRUE); // Only command 0 has a pre-sequence.
    second->SendFrame(Variant(next), VARIANT_FALSE);

    EXPECT_EQ(line.Receive(first.size()), first);
    EXPECT_EQ(line.ReceiveAvailable(), Bytes());
    line.Send(firstAnswer);
    Play({{next, nextAnswer}});
    EXPECT_EQ(client->Next(), (Reply{0, firstAnswer}));
    EXPECT_EQ(other->Next(), (Reply{0, nextAnswer}));
}

TEST_F(SerialServer, KeepsRequestsUntilThePortIsOpen)
{
    const auto server = Create();
    EXPECT_EQ(server->SendFrame(Variant(c_identify), VARIANT_FALSE), E_FAIL);
    EXPECT_EQ(server->RegisterCallback(client->Identity()), E_FAIL);
    EXPECT_EQ(server->OpenPort(7, nullptr, nullptr, nullptr, nullptr, nullptr), E_POINTER);

    NamePort(u"/nowhere");
    EXPECT_FALSE(Open(server));
    EXPECT_EQ(server->RegisterCallback(nullptr), E_POINTER);
    EXPECT_EQ(server->RegisterCallback(client->Identity()), S_OK);
    EXPECT_EQ(server->SendFrame(Variant(c_identify), VARIANT_FALSE), S_OK);

    NamePort(line.Port().u16string());
    Play({{c_identify, c_identity}});
    EXPECT_TRUE(Open(Create()));
    EXPECT_EQ(client->Next(), (Reply{0, c_identity}));
}

TEST_F(SerialServer, APortWithInvalidSettingsIsBlockedUntilItsLastClientIsReleased)
{
    auto first = Create();
    EXPECT_FALSE(Open(first, u"fast"));
    EXPECT_FALSE(Open(Create()));
    first = nullptr;
    EXPECT_TRUE(Open(Create()));
}

TEST_F(SerialServer, MayBeReleasedInItsOwnCallback)
{
    auto server = Connect(client);
    client->inCallback = [&] {
        server = nullptr;
        EXPECT_FALSE(Open(Create())); // The port is in use until the callback returns.
    };
    Play({{c_identify, c_identity}});
    server->SendFrame(Variant(c_identify), VARIANT_FALSE);
    EXPECT_EQ(client->Next().error, 0);
    EXPECT_FALSE(server);

    EXPECT_TRUE(CanUnload());
    EXPECT_TRUE(Open(Create()));
}

// The worker waits for a callback, the callback waits for another thread, and this thread is about to close the port.
TEST_F(SerialServer, MayBeReleasedWhileACallbackWaitsForTheRelease)
{
    auto server = Connect(client);
    Event isReady(Event::Reset::Manual);
    Event isOver(Event::Reset::Manual);
    std::uint32_t cookie = 0;
    const Thread other([&] {
        const ApartmentScope scope;
        auto last = Create();
        EXPECT_TRUE(Open(last));
        const auto neighbour = MakeObject<Client>();
        neighbour->inCallback = [&] { last = nullptr; };
        cookie = InterfaceTable::Register<ISerialCommsCallback>(neighbour.Get());
        isReady.Set();
        WaitForObjectPumpingMessages(isOver);
        InterfaceTable::Revoke(cookie);
    });
    ASSERT_TRUE(isReady.Wait(c_timeout));
    client->inCallback = [&] {
        server = nullptr;
        InterfaceTable::Get<ISerialCommsCallback>(cookie)->OnError(1);
    };
    Play({{c_identify, c_identity}});
    server->SendFrame(Variant(c_identify), VARIANT_FALSE);
    EXPECT_EQ(client->Next().error, 0);
    isOver.Set();
}

TEST_F(SerialServer, ServesCallsWhileItsReleaseWaitsForTheDevice)
{
    auto server = Connect(client);
    const std::uint32_t cookie = InterfaceTable::Register<ISerialCommsCallback>(client.Get());
    device = Thread([&] {
        const ApartmentScope scope;
        line.Receive(c_identify.size());
        InterfaceTable::Get<ISerialCommsCallback>(cookie)->OnError(99); // The device responds only after this call.
        line.Send(c_identity);
    });
    server->SendFrame(Variant(c_identify), VARIANT_FALSE);
    server = nullptr;
    EXPECT_EQ(client->replies, (std::deque<Reply>{{99, {}}}));
    EXPECT_TRUE(CanUnload());
    EXPECT_TRUE(Open(Create())); // The port was closed before the release returned.
    InterfaceTable::Revoke(cookie);
}

// A corrupt byte count announces a long response, which never arrives.
TEST_F(SerialServer, ItsReleaseDoesNotWaitForASilentLine)
{
    auto server = Connect(client);
    Play({{c_identify, ParseHex("FFx5 06 80 00 FF 00 00")}});
    for (int i = 0; i < 20; ++i)
        server->SendFrame(Variant(c_identify), VARIANT_FALSE);
    device.Join();
    const auto begin = std::chrono::steady_clock::now();
    server = nullptr;
    EXPECT_LT(std::chrono::steady_clock::now() - begin, 4s);
}

TEST_F(SerialServer, SendsQueuedCommandsBeforeItIsReleased)
{
    auto server = Connect(client);
    // An invalid frame is not a fault of the line.
    server->SendFrame(Variant(ParseHex("FF FF 02 80 00 05 01")), VARIANT_FALSE);
    for (int i = 0; i < 2; ++i)
        server->SendFrame(Variant(c_identify), VARIANT_FALSE);
    Play({{c_identify, c_identity}, {c_identify, c_identity}});
    server = nullptr;
}

TEST_F(SerialServer, FindsAModemThatWasUnpluggedAndPluggedInAgain)
{
    const auto server = Connect(client);
    line.Disconnect();
    EXPECT_FALSE(Open(Create()));
    EXPECT_FALSE(Open(server));
    server->SendFrame(Variant(c_identify), VARIANT_FALSE);
    EXPECT_EQ(client->Next(), c_failure);

    SerialLine modem;
    NamePort(modem.Port().u16string());
    device = Thread([&] {
        EXPECT_EQ(modem.Receive(c_identify.size()), c_identify);
        modem.Send(c_identity);
    });
    server->SendFrame(Variant(c_identify), VARIANT_FALSE);
    EXPECT_EQ(client->Next(), (Reply{0, c_identity}));
    EXPECT_TRUE(Open(Create()));
    device.Join();
}

TEST_F(SerialServer, ReleasesACallbackThatOwnsAnotherPort)
{
    for (const bool isReplaced : {true, false}) {
        auto owned = Create();
        EXPECT_TRUE(Open(owned));
        auto server = Create();
        EXPECT_TRUE(Open(server));
        EXPECT_EQ(server->RegisterCallback(MakeObject<PortOwner>(std::move(owned))->Identity()), S_OK);
        if (isReplaced) {
            EXPECT_EQ(server->RegisterCallback(client->Identity()), S_OK);
        }
        server = nullptr;
        EXPECT_TRUE(CanUnload());
    }
}
