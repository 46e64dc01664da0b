#include "fdt/IEthernetComm.h"
#include "fdt/IEthernetComms.h"
#include "fdt/IEthernetCommsCallback.h"
#include "fdt/IEthernetConfig.h"
#include "fdt/IEthernetTerminate.h"
#include "platform/Apartment.h"
#include "platform/ClassRegistry.h"
#include "platform/ComObject.h"
#include "platform/Descriptor.h"
#include "platform/Event.h"
#include "platform/Library.h"
#include "platform/MessageLoop.h"

#include <gtest/gtest.h>

#include <chrono>
#include <deque>
#include <functional>
#include <stdexcept>

#include <arpa/inet.h>
#include <net/if.h>
#include <poll.h>
#include <sys/socket.h>

namespace {

using Bytes = std::vector<std::uint8_t>;

const Bytes c_nothing = {0xDE, 0xAD}; // Never sent by a test.

// A host of the test network. The program sends its datagrams to port 8115 of the host's address.
class Host
{
public:
    explicit Host(const char* address) : m_socket(socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0))
    {
        sockaddr_in own{};
        own.sin_family = AF_INET;
        own.sin_port = htons(8115);
        inet_pton(AF_INET, address, &own.sin_addr);
        if (bind(m_socket.Get(), reinterpret_cast<const sockaddr*>(&own), sizeof own) != 0)
            throw std::runtime_error("port 8115 is not free");
    }

    // Waits for a datagram and stores the address of its sender in `program`. Returns c_nothing after a timeout.
    Bytes Receive(sockaddr_in& program)
    {
        pollfd waiting{m_socket.Get(), POLLIN, 0};
        if (poll(&waiting, 1, 10'000) != 1) return c_nothing;
        Bytes bytes(1024);
        socklen_t length = sizeof program;
        bytes.resize(static_cast<std::size_t>(
            recvfrom(m_socket.Get(), bytes.data(), bytes.size(), 0, reinterpret_cast<sockaddr*>(&program), &length)));
        return bytes;
    }

    void Send(const Bytes& bytes, const sockaddr_in& program)
    {
        EXPECT_EQ(sendto(m_socket.Get(), bytes.data(), bytes.size(), 0, reinterpret_cast<const sockaddr*>(&program),
                         sizeof program),
                  static_cast<ssize_t>(bytes.size()));
    }

private:
    Descriptor m_socket;
};

class Client final : public ComObject<IEthernetCommsCallback>
{
public:
    HRESULT OnDataReceived(VARIANT data) override
    {
        datagrams.push_back(VariantToBytes(data));
        m_hasData.Set();
        inCallback();
        return S_OK;
    }

    // Waits for the next datagram. Returns c_nothing after a timeout.
    Bytes Next()
    {
        while (datagrams.empty() && WaitForObjectPumpingMessages(m_hasData, std::chrono::seconds(10))) {
        }
        if (datagrams.empty()) return c_nothing;
        const Bytes datagram = datagrams.front();
        datagrams.pop_front();
        return datagram;
    }

    std::deque<Bytes> datagrams;
    std::function<void()> inCallback = [] {};

private:
    Event m_hasData{Event::Reset::Automatic};
};

class UdpServer : public testing::Test
{
protected:
    void SetUp() override
    {
        const std::unique_ptr<struct if_nameindex, decltype(&if_freenameindex)> interfaces(if_nameindex(),
                                                                                           if_freenameindex);
        ASSERT_EQ(interfaces.get()[1].if_index, 0u) << "The tests broadcast: run them with own_network.";

        const std::filesystem::path folder = std::filesystem::canonical(FolderOfThisLibrary() / "../lib");
        ASSERT_EQ(RegisterLibrary(u"Folvane.so", folder), S_OK);
        server = ClassRegistry::Create(u"Folvane.EthernetComm").As<IEthernetComms>();
        ASSERT_EQ(server->RegisterCallback(client->Identity()), S_OK);
    }

    void Send(const char16_t* destination, const Bytes& bytes, VARIANT_BOOL broadcast = VARIANT_FALSE)
    {
        EXPECT_EQ(server->SetDestination(Bstr(destination).Get()), S_OK);
        EXPECT_EQ(server->Send(Variant(bytes), broadcast), S_OK);
    }

    ApartmentScope apartment;
    ComPtr<Client> client = MakeObject<Client>();
    ComPtr<IEthernetComms> server;
    sockaddr_in program{}; // The address of the server's socket.
};

} // namespace

TEST_F(UdpServer, ExchangesDatagramsOnlyWithItsPartners)
{
    Host peer("127.0.0.2"), stranger("127.0.0.3"), other("127.0.0.4"), everyone("255.255.255.255");
    Send(u"127.0.0.2", {1, 2, 3}, 1); // Only VARIANT_TRUE broadcasts.
    EXPECT_EQ(peer.Receive(program), (Bytes{1, 2, 3}));
    peer.Send({4, 5}, program);
    EXPECT_TRUE(client->datagrams.empty()); // This thread has not dispatched any messages yet.
    EXPECT_EQ(client->Next(), (Bytes{4, 5}));

    testing::internal::CaptureStderr();
    stranger.Send({6}, program);
    stranger.Send(Bytes(513), program);
    peer.Send({}, program);
    peer.Send(Bytes(513), program);
    peer.Send(Bytes(512, 7), program);
    EXPECT_EQ(client->Next(), Bytes(512, 7));
    const std::string log = testing::internal::GetCapturedStderr();
    EXPECT_NE(log.find("512 bytes"), std::string::npos);
    EXPECT_EQ(log.find("512 bytes"), log.rfind("512 bytes"));

    Send(u"127.0.0.4", {8}); // The first partner has not responded yet.
    stranger.Send({6}, program);
    peer.Send({9}, program);
    EXPECT_EQ(client->Next(), Bytes{9});
    other.Send({10}, program);
    EXPECT_EQ(client->Next(), Bytes{10});

    Send(u"127.0.0.2", {8}, VARIANT_TRUE);
    EXPECT_EQ(everyone.Receive(program), Bytes{8});
    Send(u"127.0.0.2", {8}); // The other hosts may still respond.
    stranger.Send({6}, program);
    EXPECT_EQ(client->Next(), Bytes{6});
}

TEST_F(UdpServer, AcceptsAllSendersAfterASubnetBroadcast)
{
    Host peer("127.0.0.2"), stranger("127.0.0.3");
    Send(u"127.0.0.2", {1});
    peer.Receive(program);
    Send(u"127.255.255.255", {2});
    stranger.Send({3}, program);
    EXPECT_EQ(client->Next(), Bytes{3});
}

TEST_F(UdpServer, ReopensItsSocketForTheNextDatagram)
{
    Host peer("127.0.0.2");
    const auto terminate = server.As<IEthernetTerminate>();
    VARIANT_BOOL result = VARIANT_FALSE;
    EXPECT_EQ(terminate->Terminate(nullptr), E_POINTER);

    const std::function<void()> ways[] = {
        [&] { EXPECT_EQ(terminate->Terminate(&result), S_OK); }, [&] { Send(u"", {1}); },
        [&] { Send(u"no.such.host.invalid", {1}); },
        [&] { Send(u"127.0.0.2", Bytes(70'000)); }, // Longer than any datagram.
    };
    for (const auto& close : ways) {
        Send(u"127.0.0.2", {1});
        EXPECT_EQ(peer.Receive(program), Bytes{1});
        close();
        peer.Send({2}, program);

        Send(u"127.0.0.2", {3});
        EXPECT_EQ(peer.Receive(program), Bytes{3});
        peer.Send({4}, program);
        EXPECT_EQ(client->Next(), Bytes{4});
    }
    EXPECT_EQ(result, VARIANT_TRUE);
}

TEST_F(UdpServer, BindsToALocalAddress)
{
    Host peer("127.0.0.2");
    const auto config = server.As<IEthernetConfig>();
    struct
    {
        const char16_t* address;
        HRESULT answer;
        const char* sender; // The sender of the next datagram.
    } const cases[] = {
        {u"127.0.0.5", S_OK, "127.0.0.5"},   {u"127.0.0.5", S_OK, "127.0.0.5"},
        {u"192.0.2.1", E_FAIL, "127.0.0.5"}, // Not an address of this machine.
        {u"nonsense", E_FAIL, "127.0.0.5"},  {u"", S_OK, "127.0.0.1"},
    };
    for (const auto& c : cases) {
        VARIANT_BOOL result = VARIANT_FALSE;
        EXPECT_EQ(config->BindLocalAddress(Bstr(c.address).Get(), &result), c.answer);
        EXPECT_EQ(result, ToVariantBool(c.answer == S_OK));
        Send(u"127.0.0.2", {1});
        EXPECT_EQ(peer.Receive(program), Bytes{1});
        EXPECT_STREQ(inet_ntoa(program.sin_addr), c.sender);
    }
    EXPECT_EQ(config->BindLocalAddress(nullptr, nullptr), E_POINTER);
}

TEST_F(UdpServer, MayBeClosedAndReleasedInACallback)
{
    Host peer("127.0.0.2");
    const std::function<void()> ways[] = {
        [&] {
            VARIANT_BOOL result = VARIANT_FALSE;
            server.As<IEthernetTerminate>()->Terminate(&result);
        },
        [&] { server = nullptr; },
    };
    for (const auto& close : ways) {
        client->inCallback = close;
        Send(u"127.0.0.2", {1});
        peer.Receive(program);
        peer.Send({2}, program);
        peer.Send({3}, program);
        EXPECT_EQ(client->Next(), Bytes{2});
        MessageLoop::DispatchPendingMessages();
        EXPECT_TRUE(client->datagrams.empty());
    }
}

TEST_F(UdpServer, ReceivesWhileItsClientWaitsInACallback)
{
    Host peer("127.0.0.2");
    Send(u"127.0.0.2", {1});
    peer.Receive(program);
    Event isOver(Event::Reset::Manual);
    client->inCallback = [&, isFirst = true]() mutable {
        if (!std::exchange(isFirst, false)) return;
        EXPECT_EQ(client->Next(), Bytes{2});
        peer.Send({3}, program);
        EXPECT_EQ(client->Next(), Bytes{3});
        isOver.Set();
    };
    peer.Send({2}, program);
    EXPECT_TRUE(WaitForObjectPumpingMessages(isOver, std::chrono::seconds(20)));
}

TEST_F(UdpServer, AcceptsOnlyBytesAndCallbacks)
{
    EXPECT_EQ(server->Send(Variant(u"text"), VARIANT_FALSE), E_FAIL);
    EXPECT_EQ(server->RegisterCallback(nullptr), E_POINTER);
    EXPECT_EQ(server->RegisterCallback(server.Get()), E_FAIL);
    EXPECT_TRUE(server.As<IEthernetComm>());

    const ComPtr<Client> second = MakeObject<Client>();
    EXPECT_EQ(server->RegisterCallback(second->Identity()), S_OK);
    Host peer("127.0.0.2");
    Send(u"127.0.0.2", {1});
    peer.Receive(program);
    peer.Send({2}, program);
    EXPECT_EQ(second->Next(), Bytes{2});
    EXPECT_TRUE(client->datagrams.empty());
}
