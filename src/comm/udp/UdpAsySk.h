// The UDP socket of one client. Received datagrams are delivered by the message loop of the thread that created the
// socket.
#pragma once

#include "fdt/IEthernetCommsCallback.h"
#include "platform/ComPtr.h"
#include "platform/Descriptor.h"
#include "platform/DescriptorWatch.h"
#include "platform/MessageReceiver.h"
#include "platform/Variant.h"

#include <cstdint>
#include <memory>
#include <set>
#include <span>
#include <string_view>
#include <utility>

#include <netinet/in.h>

class CUdpAsySk
{
public:
    // Opens the socket on any free port of the local address, or of all local addresses if the string is empty. Returns
    // false on failure.
    bool Create(std::u16string_view localAddress);
    void Close();
    bool IsOpen() const { return m_watch != nullptr; }

    void SetCallback(ComPtr<IEthernetCommsCallback> callback) { m_callback = std::move(callback); }

    // Sends a datagram to UDP port 8115 of `host`, or of all hosts in the local network if `broadcast` is true. If the
    // socket's send buffer is full, the datagram is dropped. Any other failure closes the socket.
    void SendDatagram(std::span<const std::uint8_t> bytes, bool broadcast, std::u16string_view host);

private:
    void OnReceive();
    void DeliverDatagram(const Variant& bytes);

    Descriptor m_socket;
    std::unique_ptr<DescriptorWatch> m_watch;

    // Delivers the received datagrams. Closing the socket discards datagrams that have not been delivered yet.
    std::unique_ptr<MessageReceiver> m_deliveries;

    // The hosts to which the client has sent datagrams. Datagrams from other hosts are ignored, unless the set contains
    // INADDR_BROADCAST.
    std::set<in_addr_t> m_acceptedSenders;

    ComPtr<IEthernetCommsCallback> m_callback;
};
