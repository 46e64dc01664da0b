// The COM object through which one client sends UDP datagrams to HART devices and receives their responses.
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
    HRESULT Send(VARIANT data, VARIANT_BOOL broadcast) override; // May return S_OK even if the datagram was not sent.
    HRESULT RegisterCallback(IUnknown* callback) override;

    // On failure, the socket stays closed until the next Send(), which uses the old address.
    HRESULT BindLocalAddress(BSTR address, VARIANT_BOOL* result) override;
    HRESULT Terminate(VARIANT_BOOL* result) override; // Closes the socket. The next Send() reopens it.

protected:
    void FinishConstruction() override;

private:
    void EnsureSocket();

    CUdpAsySk m_socket;
    Text m_destination;
    Text m_localAddress;
};
