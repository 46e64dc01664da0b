// Sends datagrams to devices on an IP network, and passes their responses to the client.
#pragma once

#include "comm/udp/UdpAsySk.h"
#include "fdt/IEthernetComm.h"
#include "fdt/IEthernetComms.h"
#include "fdt/IEthernetConfig.h"
#include "fdt/IEthernetTerminate.h"
#include "platform/ComObject.h"

class CEthernetComm final : public ComObject<IEthernetComm, IEthernetComms, IEthernetConfig, IEthernetTerminate>
{
public:
    HRESULT SetDestination(BSTR host) override;
    HRESULT Send(VARIANT data, VARIANT_BOOL broadcast) override; // S_OK does not mean that the datagram was sent.
    HRESULT RegisterCallback(IUnknown* callback) override;

    // On failure, the socket is closed. The next Send opens it again with the previous address.
    HRESULT BindLocalAddress(BSTR address, VARIANT_BOOL* result) override;
    HRESULT Terminate(VARIANT_BOOL* result) override; // Closes the socket until the next Send.

protected:
    void Start() override;

private:
    void EnsureSocket();

    CUdpAsySk m_socket;
    Text m_destination;
    Text m_localAddress;
};
