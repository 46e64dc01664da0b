// A UDP socket for one client. The client's callback receives the datagrams. It is called by the message loop of the
// thread that created the socket.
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
    // Opens the socket on any free port of `localAddress`, or of all local addresses if `localAddress` is empty.
    // Returns false on failure.
    bool Create(std::u16string_view localAddress);
    void Close();
    bool IsOpen() const { return m_receiveWatch != nullptr; }

    void SetCallback(ComPtr<IEthernetCommsCallback> callback) { m_callback = std::move(callback); }

    // Sends a datagram to UDP port 8115 of `host`. If `broadcast` is true, sends it to all hosts in the local network
    // instead. If the send buffer of the socket is full, the datagram is lost. Any other error closes the socket.
    void SendDatagram(std::span<const std::uint8_t> bytes, bool broadcast, std::u16string_view host);

private:
    void OnReceive();
    void DeliverDatagram(const Variant& bytes);

    Descriptor m_socket;
    std::unique_ptr<DescriptorWatch> m_receiveWatch;

    // Queues received datagrams until the client's callback is called. Closing the socket discards the queue.
    std::unique_ptr<MessageReceiver> m_deliveryQueue;

    // The hosts to which the client has sent datagrams. Datagrams from other hosts are ignored. After a broadcast, the
    // set contains INADDR_BROADCAST, and datagrams from all hosts are accepted.
    std::set<in_addr_t> m_acceptedSenders;

    ComPtr<IEthernetCommsCallback> m_callback;
};
