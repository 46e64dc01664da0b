// A UDP socket for one client. The thread that creates the socket must run a message loop, which passes received
// datagrams to the client's callback.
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
    // Opens the socket on `localAddress`, or on all local addresses if `localAddress` is empty. Returns false on
    // failure.
    bool Create(std::u16string_view localAddress);
    void Close();
    bool IsOpen() const { return m_receiveWatch != nullptr; }

    void SetCallback(ComPtr<IEthernetCommsCallback> callback) { m_callback = std::move(callback); }

    // Sends a datagram to UDP port 8115 on `host`, or on every host in the local network if `broadcast` is true. May
    // close the socket on failure, so check IsOpen() afterwards.
    void SendDatagram(std::span<const std::uint8_t> bytes, bool broadcast, std::u16string_view host);

private:
    void OnReceive();
    void DeliverDatagram(const Variant& bytes);

    Descriptor m_socket;
    std::unique_ptr<DescriptorWatch> m_receiveWatch;

    // Holds received datagrams until they are passed to the client's callback. Close() discards them.
    std::unique_ptr<MessageReceiver> m_deliveryQueue;

    // Datagrams from other hosts are ignored. After a broadcast, the set contains INADDR_BROADCAST, which means any
    // host.
    std::set<in_addr_t> m_acceptedSenders;

    ComPtr<IEthernetCommsCallback> m_callback;
};
