// A UDP socket that passes received datagrams to a callback. The creating thread must run a message loop.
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
    // Returns false on failure. An empty `localAddress` means all local addresses.
    bool Create(std::u16string_view localAddress);
    void Close();
    bool IsOpen() const { return m_receiveWatch != nullptr; }

    void SetCallback(ComPtr<IEthernetCommsCallback> callback) { m_callback = std::move(callback); }

    // If `broadcast` is true, sends to all hosts on the local network. May close the socket on failure.
    void SendDatagram(std::span<const std::uint8_t> bytes, bool broadcast, std::u16string_view host);

private:
    void OnReceive();
    void DeliverDatagram(const Variant& bytes);

    Descriptor m_socket;
    std::unique_ptr<DescriptorWatch> m_receiveWatch;

    // Holds received datagrams until they are passed to the client's callback. Close() discards them.
    std::unique_ptr<MessageReceiver> m_deliveryQueue;

    // Only datagrams from these hosts are accepted. INADDR_BROADCAST means any host.
    std::set<in_addr_t> m_acceptedSenders;

    ComPtr<IEthernetCommsCallback> m_callback;
};
