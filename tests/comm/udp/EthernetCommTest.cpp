/*
 * Tests the UDP server through its COM interfaces, with simulated hosts on loopback addresses as
 * its peers. A datagram goes from the server to a Host, whose Receive() notes the server's
 * address; only then can the hosts answer. Answers reach Client::OnDataReceived() while the test
 * thread dispatches messages, and wait there in a queue. To show that a datagram is ignored, the
 * tests send an acceptable one after it and check that this one comes out of the queue first.
 */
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

const Bytes c_noDatagram = {0xDE, 0xAD}; // Returned if no datagram arrives. The tests never send these bytes.

// A simulated host with its own IP address. It listens on port 8115, because the server sends all datagrams there.
class Host
{
public:
    explicit Host(const char* address) : m_socket(socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0))
    {
        sockaddr_in ownAddress{};
        ownAddress.sin_family = AF_INET;
        ownAddress.sin_port = htons(8115);
        inet_pton(AF_INET, address, &ownAddress.sin_addr);
        if (bind(m_socket.Get(), reinterpret_cast<const sockaddr*>(&ownAddress), sizeof ownAddress) != 0)
            throw std::runtime_error("port 8115 is not free");
    }

    // Waits for a datagram and stores the address of its sender in `serverAddress`. Returns c_noDatagram on timeout.
    Bytes Receive(sockaddr_in& serverAddress)
    {
        pollfd waiting{m_socket.Get(), POLLIN, 0};
        if (poll(&waiting, 1, 10'000) != 1) return c_noDatagram;
        Bytes bytes(1024);
        socklen_t length = sizeof serverAddress;
        bytes.resize(static_cast<std::size_t>(recvfrom(m_socket.Get(), bytes.data(), bytes.size(), 0,
                                                       reinterpret_cast<sockaddr*>(&serverAddress), &length)));
        return bytes;
    }

    // Needs an address that Receive() has stored earlier. An empty datagram is valid: sendto()
    // then returns 0, which equals its size.
    void Send(const Bytes& bytes, const sockaddr_in& serverAddress)
    {
        EXPECT_EQ(sendto(m_socket.Get(), bytes.data(), bytes.size(), 0,
                         reinterpret_cast<const sockaddr*>(&serverAddress), sizeof serverAddress),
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
        // The datagram must be in the queue before the event is set and before onDatagram runs,
        // because onDatagram may itself call WaitForDatagram() or release the server.
        datagrams.push_back(VariantToBytes(data));
        m_hasData.Set();
        onDatagram();
        return S_OK;
    }

    // Waits for the next datagram. Returns c_noDatagram on timeout.
    Bytes WaitForDatagram()
    {
        // The queue decides, not the event. Two datagrams delivered in a row may leave the event
        // set just once, and it may still be set for a datagram that has already been taken, so
        // the loop checks the queue again after each wait.
        while (datagrams.empty() && WaitForObjectPumpingMessages(m_hasData, std::chrono::seconds(10))) {
        }
        if (datagrams.empty()) return c_noDatagram;
        const Bytes datagram = datagrams.front();
        datagrams.pop_front();
        return datagram;
    }

    std::deque<Bytes> datagrams;
    // Does nothing by default; calling an empty std::function would throw.
    std::function<void()> onDatagram = [] {};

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
        // The list ends with an entry whose index is 0. If that is the second entry, there is just
        // one network interface, and the broadcasts cannot reach a real network. A failure here
        // also skips the test body.
        ASSERT_EQ(interfaces.get()[1].if_index, 0u) << "The tests broadcast: run them with own_network.";

        const std::filesystem::path folder = std::filesystem::canonical(FolderOfThisLibrary() / "../lib");
        ASSERT_EQ(RegisterLibrary(u"Folvane.so", folder), S_OK);
        server = ClassRegistry::Create(u"Folvane.EthernetComm").As<IEthernetComms>();
        ASSERT_EQ(server->RegisterCallback(client->Identity()), S_OK);
    }

    // S_OK does not mean that a datagram has left: the server also returns it for an empty
    // destination or for 70,000 bytes, which ReopensAClosedSocketForTheNextDatagram relies on.
    void Send(const char16_t* destination, const Bytes& bytes, VARIANT_BOOL broadcast = VARIANT_FALSE)
    {
        EXPECT_EQ(server->SetDestination(Bstr(destination).Get()), S_OK);
        EXPECT_EQ(server->Send(Variant(bytes), broadcast), S_OK);
    }

    // Declared first, so that it is destroyed last, after the pointers to the COM objects have
    // been released.
    ApartmentScope apartment;
    ComPtr<Client> client = MakeObject<Client>();
    ComPtr<IEthernetComms> server;
    sockaddr_in serverAddress{}; // Set by Host::Receive().
};

} // namespace

TEST_F(UdpServer, AcceptsDatagramsOnlyFromHostsThatItHasSentTo)
{
    Host peer("127.0.0.2"), stranger("127.0.0.3"), other("127.0.0.4"), broadcastReceiver("255.255.255.255");
    Send(u"127.0.0.2", {1, 2, 3}, 1); // 1 is not VARIANT_TRUE, so this is not a broadcast.
    EXPECT_EQ(peer.Receive(serverAddress), (Bytes{1, 2, 3}));
    peer.Send({4, 5}, serverAddress);
    EXPECT_TRUE(client->datagrams.empty()); // Still empty, because this thread has not dispatched messages yet.
    EXPECT_EQ(client->WaitForDatagram(), (Bytes{4, 5}));

    testing::internal::CaptureStderr();
    stranger.Send({6}, serverAddress);
    stranger.Send(Bytes(513), serverAddress);
    peer.Send({}, serverAddress);
    peer.Send(Bytes(513), serverAddress);
    // 512 bytes is the largest size accepted. Its arrival shows that the four datagrams before it
    // were dropped, including the empty one from `peer`.
    peer.Send(Bytes(512, 7), serverAddress);
    EXPECT_EQ(client->WaitForDatagram(), Bytes(512, 7));
    const std::string log = testing::internal::GetCapturedStderr();
    EXPECT_NE(log.find("512 bytes"), std::string::npos);
    // The first and the last match are the same, so the limit is logged once, although two
    // datagrams of 513 bytes were sent, one of them by a host that is not accepted.
    EXPECT_EQ(log.find("512 bytes"), log.rfind("512 bytes"));

    // After sending to another host, the server must still accept datagrams from `peer`.
    Send(u"127.0.0.4", {8});
    stranger.Send({6}, serverAddress);
    peer.Send({9}, serverAddress);
    EXPECT_EQ(client->WaitForDatagram(), Bytes{9});
    other.Send({10}, serverAddress);
    EXPECT_EQ(client->WaitForDatagram(), Bytes{10});

    Send(u"127.0.0.2", {8}, VARIANT_TRUE);
    EXPECT_EQ(broadcastReceiver.Receive(serverAddress), Bytes{8});
    // The broadcast allows any host to respond. Sending to a single host afterwards must not change this.
    Send(u"127.0.0.2", {8});
    stranger.Send({6}, serverAddress);
    EXPECT_EQ(client->WaitForDatagram(), Bytes{6});
}

TEST_F(UdpServer, AcceptsAllSendersAfterASubnetBroadcast)
{
    Host peer("127.0.0.2"), stranger("127.0.0.3");
    Send(u"127.0.0.2", {1});
    peer.Receive(serverAddress);
    Send(u"127.255.255.255", {2});
    stranger.Send({3}, serverAddress);
    EXPECT_EQ(client->WaitForDatagram(), Bytes{3});
}

TEST_F(UdpServer, ReopensAClosedSocketForTheNextDatagram)
{
    Host peer("127.0.0.2"), stranger("127.0.0.3");
    const auto terminate = server.As<IEthernetTerminate>();
    VARIANT_BOOL result = VARIANT_FALSE;
    EXPECT_EQ(terminate->Terminate(nullptr), E_POINTER);

    // Besides Terminate(), a failed Send() closes the socket too: no destination, a name that
    // cannot be resolved, or too many bytes.
    const std::function<void()> waysToClose[] = {
        [&] { EXPECT_EQ(terminate->Terminate(&result), S_OK); }, [&] { Send(u"", {1}); },
        [&] { Send(u"no.such.host.invalid", {1}); },
        [&] { Send(u"127.0.0.2", Bytes(70'000)); }, // Too long for a datagram.
    };
    for (const auto& close : waysToClose) {
        // Makes `stranger` an accepted sender before the socket is closed, so that the check below
        // shows that closing forgets it.
        Send(u"127.0.0.3", {1});
        Send(u"127.0.0.2", {1});
        EXPECT_EQ(peer.Receive(serverAddress), Bytes{1});
        close();
        // Goes to the closed socket and must be lost. If it were delivered later, {2} would come
        // out of the queue before {4}.
        peer.Send({2}, serverAddress);

        Send(u"127.0.0.2", {3});
        // The new socket may have another port, so the server's address has to be read again
        // before the hosts answer.
        EXPECT_EQ(peer.Receive(serverAddress), Bytes{3});
        stranger.Send({5}, serverAddress); // Ignored, because the server has not sent to this host since it was closed.
        peer.Send({4}, serverAddress);
        EXPECT_EQ(client->WaitForDatagram(), Bytes{4});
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
        HRESULT expectedResult;
        const char* sender; // The source address of the server's next datagram.
    } const cases[] = {
        {u"127.0.0.5", S_OK, "127.0.0.5"},   {u"127.0.0.5", S_OK, "127.0.0.5"},
        {u"192.0.2.1", E_FAIL, "127.0.0.5"}, // Not an address of this machine.
        {u"nonsense", E_FAIL, "127.0.0.5"},  {u"", S_OK, "127.0.0.1"},
    };
    for (const auto& c : cases) {
        VARIANT_BOOL result = VARIANT_FALSE;
        EXPECT_EQ(config->BindLocalAddress(Bstr(c.address).Get(), &result), c.expectedResult);
        EXPECT_EQ(result, ToVariantBool(c.expectedResult == S_OK));
        Send(u"127.0.0.2", {1});
        EXPECT_EQ(peer.Receive(serverAddress), Bytes{1});
        EXPECT_STREQ(inet_ntoa(serverAddress.sin_addr), c.sender);
    }
    EXPECT_EQ(config->BindLocalAddress(nullptr, nullptr), E_POINTER);
}

TEST_F(UdpServer, MayBeClosedOrReleasedInACallback)
{
    Host peer("127.0.0.2");
    const std::function<void()> waysToClose[] = {
        [&] {
            VARIANT_BOOL result = VARIANT_FALSE;
            server.As<IEthernetTerminate>()->Terminate(&result);
        },
        [&] { server = nullptr; },
    };
    // Releasing the server has to come last, because nothing can be sent after it. In the second
    // round, Send() first reopens the socket that Terminate() closed.
    for (const auto& close : waysToClose) {
        client->onDatagram = close;
        Send(u"127.0.0.2", {1});
        peer.Receive(serverAddress);
        peer.Send({2}, serverAddress);
        // Sent before the callback runs, so it may already be waiting when {2} closes the server.
        // It must not be delivered after that.
        peer.Send({3}, serverAddress);
        EXPECT_EQ(client->WaitForDatagram(), Bytes{2});
        MessageLoop::DispatchPendingMessages();
        EXPECT_TRUE(client->datagrams.empty());
    }
}

TEST_F(UdpServer, ReceivesWhileItsClientWaitsInACallback)
{
    Host peer("127.0.0.2");
    Send(u"127.0.0.2", {1});
    peer.Receive(serverAddress);
    Event isOver(Event::Reset::Manual);
    client->onDatagram = [&, isFirst = true]() mutable {
        // The callback for {3} runs inside the wait of the first one and enters this same
        // function. It has to return at once, or it would wait for a datagram that nobody sends.
        if (!std::exchange(isFirst, false)) return;
        // Returns without waiting, since OnDataReceived() has queued {2} already. The wait for {3}
        // is the one that needs messages to be dispatched inside a callback.
        EXPECT_EQ(client->WaitForDatagram(), Bytes{2});
        peer.Send({3}, serverAddress);
        EXPECT_EQ(client->WaitForDatagram(), Bytes{3});
        isOver.Set();
    };
    peer.Send({2}, serverAddress);
    EXPECT_TRUE(WaitForObjectPumpingMessages(isOver, std::chrono::seconds(20)));
}

TEST_F(UdpServer, RejectsInvalidDataAndInvalidCallbacks)
{
    EXPECT_EQ(server->Send(Variant(u"text"), VARIANT_FALSE), E_FAIL);
    EXPECT_EQ(server->RegisterCallback(nullptr), E_POINTER);
    // The server is a valid COM object but not a callback, hence E_FAIL instead of E_POINTER.
    EXPECT_EQ(server->RegisterCallback(server.Get()), E_FAIL);
    EXPECT_TRUE(server.As<IEthernetComm>());

    const ComPtr<Client> second = MakeObject<Client>();
    // A second registration replaces the first: the answer must reach `second` alone.
    EXPECT_EQ(server->RegisterCallback(second->Identity()), S_OK);
    Host peer("127.0.0.2");
    Send(u"127.0.0.2", {1});
    peer.Receive(serverAddress);
    peer.Send({2}, serverAddress);
    EXPECT_EQ(second->WaitForDatagram(), Bytes{2});
    EXPECT_TRUE(client->datagrams.empty());
}
