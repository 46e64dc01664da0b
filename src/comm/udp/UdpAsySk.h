// The UDP socket of one client. Datagrams come from the message loop of the thread that made it.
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
    // A socket on any free port of that address, or of all addresses of this machine if the text is empty.
    bool Create(std::u16string_view localAddress);
    void Close();
    bool IsOpen() const { return m_watch != nullptr; }

    void SetCallback(ComPtr<IEthernetCommsCallback> callback) { m_callback = std::move(callback); }

    // To UDP port 8115 of the host, or of every host around. What finds no room in the socket is dropped; any other
    // failure closes it.
    void SendDatagram(std::span<const std::uint8_t> bytes, bool broadcast, std::u16string_view host);

private:
    void OnReceive();
    void DeliverDatagram(const Variant& bytes);

    Descriptor m_socket;
    std::unique_ptr<DescriptorWatch> m_watch;
    std::unique_ptr<MessageReceiver> m_deliveries; // What waits in it goes with the socket.
    std::set<in_addr_t> m_partners; // Who may send here: all hosts sent to. With INADDR_BROADCAST anyone.
    ComPtr<IEthernetCommsCallback> m_callback;
};
