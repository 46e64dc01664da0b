#include "comm/udp/UdpAsySk.h"

#include "platform/DebugOutput.h"

#include <array>
#include <cerrno>
#include <optional>

#include <arpa/inet.h>
#include <netdb.h>
#include <sys/socket.h>

namespace {

constexpr in_port_t c_devicePort = 8115;
constexpr std::size_t c_maximumDatagramSize = 512;

Descriptor CreateSocket() { return Descriptor(socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0)); }

sockaddr_in MakeAddress(in_addr_t host, in_port_t port)
{
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = host;
    address.sin_port = htons(port);
    return address;
}

const sockaddr* ToSockaddr(const sockaddr_in& address) { return reinterpret_cast<const sockaddr*>(&address); }

std::optional<in_addr_t> ResolveHost(std::u16string_view host)
{
    if (host.empty()) return std::nullopt;
    addrinfo wanted{};
    wanted.ai_family = AF_INET;
    wanted.ai_socktype = SOCK_DGRAM;
    addrinfo* found = nullptr;
    if (getaddrinfo(ToUtf8(host).c_str(), nullptr, &wanted, &found) != 0) return std::nullopt;
    const std::unique_ptr<addrinfo, decltype(&freeaddrinfo)> owner(found, freeaddrinfo);
    return reinterpret_cast<const sockaddr_in*>(found->ai_addr)->sin_addr.s_addr;
}

// Only the kernel knows the broadcast addresses of all networks. Connecting to a broadcast address fails with EACCES,
// because the new socket does not have the SO_BROADCAST option.
bool IsBroadcast(const sockaddr_in& address)
{
    return connect(CreateSocket().Get(), ToSockaddr(address), sizeof address) != 0 && errno == EACCES;
}

} // namespace

bool CUdpAsySk::Create(std::u16string_view localAddress)
{
    Close();
    sockaddr_in local = MakeAddress(INADDR_ANY, 0);
    if (!localAddress.empty() && inet_pton(AF_INET, ToUtf8(localAddress).c_str(), &local.sin_addr) != 1) return false;

    Descriptor socket = CreateSocket();
    const int on = 1;
    if (bind(socket.Get(), ToSockaddr(local), sizeof local) != 0) return false;
    if (setsockopt(socket.Get(), SOL_SOCKET, SO_BROADCAST, &on, sizeof on) != 0) return false;

    m_socket = std::move(socket);
    m_deliveryQueue = std::make_unique<MessageReceiver>();
    m_receiveWatch = std::make_unique<DescriptorWatch>(m_socket.Get(), [this] { OnReceive(); });
    // A UDP socket is ready to send as soon as it is open, so log OnSend here instead of waiting for an event.
    WriteDebugOutput(u"CUdpAsySk::OnSend\n");
    return true;
}

void CUdpAsySk::Close()
{
    m_receiveWatch = nullptr; // Stop watching m_socket before closing it.
    m_deliveryQueue = nullptr;
    m_socket = Descriptor();
    m_acceptedSenders.clear();
}

void CUdpAsySk::SendDatagram(std::span<const std::uint8_t> bytes, bool broadcast, std::u16string_view host)
{
    if (!IsOpen()) return;
    const std::optional<in_addr_t> destination = broadcast ? INADDR_BROADCAST : ResolveHost(host);
    if (!destination) return Close();

    const sockaddr_in address = MakeAddress(*destination, c_devicePort);
    if (sendto(m_socket.Get(), bytes.data(), bytes.size(), 0, ToSockaddr(address), sizeof address) < 0) {
        if (errno != EAGAIN) Close();
        return;
    }
    m_acceptedSenders.insert(IsBroadcast(address) ? INADDR_BROADCAST : *destination);
}

void CUdpAsySk::OnReceive()
{
    WriteDebugOutput(u"CUdpAsySk::OnReceive\n");

    std::array<std::uint8_t, c_maximumDatagramSize> buffer;
    sockaddr_in sender{};
    socklen_t senderLength = sizeof sender;
    const ssize_t length = recvfrom(m_socket.Get(), buffer.data(), buffer.size(), MSG_TRUNC,
                                    reinterpret_cast<sockaddr*>(&sender), &senderLength);
    if (length <= 0) return; // Error, or an empty datagram.
    if (!m_acceptedSenders.contains(INADDR_BROADCAST) && !m_acceptedSenders.contains(sender.sin_addr.s_addr)) return;
    if (static_cast<std::size_t>(length) > buffer.size())
        return WriteDebugOutput(u"Dropped a datagram of more than 512 bytes\n");

    // Do not call the client's callback directly from here. The callback may run a message loop, and no more datagrams
    // could be received until the callback returned.
    m_deliveryQueue->Post(
        [this, bytes = Variant(std::span(buffer).first(static_cast<std::size_t>(length)))] { DeliverDatagram(bytes); });
}

void CUdpAsySk::DeliverDatagram(const Variant& bytes)
{
    // Hold a reference, because OnDataReceived() may replace m_callback or release this object.
    const ComPtr<IEthernetCommsCallback> callback = m_callback;
    if (callback) callback->OnDataReceived(bytes);
}
