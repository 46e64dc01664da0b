// Proxies for the interfaces of the communication servers, and for the callbacks of their clients.
#include "fdt/IEthernetComm.h"
#include "fdt/IEthernetComms.h"
#include "fdt/IEthernetCommsCallback.h"
#include "fdt/IEthernetConfig.h"
#include "fdt/IEthernetTerminate.h"
#include "fdt/ISerialComms.h"
#include "fdt/ISerialCommsCallback.h"

#include "platform/Proxy.h"

namespace {

class SerialCommsProxy final : public Proxy<ISerialComms>
{
    using Proxy::Proxy;
    HRESULT OpenPort(std::int32_t a, BSTR b, BSTR c, BSTR d, BSTR e, VARIANT_BOOL* f) override
    {
        return Call(&Interface::OpenPort, a, b, c, d, e, f);
    }
    HRESULT SendFrame(VARIANT a, VARIANT_BOOL b) override { return Call(&Interface::SendFrame, a, b); }
    HRESULT RegisterCallback(IUnknown* a) override { return Call(&Interface::RegisterCallback, a); }
};

class SerialCommsCallbackProxy final : public Proxy<ISerialCommsCallback>
{
    using Proxy::Proxy;
    HRESULT OnError(std::int32_t a) override { return Call(&Interface::OnError, a); }
    HRESULT OnResponse(VARIANT a) override { return Call(&Interface::OnResponse, a); }
};

class EthernetCommsProxy final : public Proxy<IEthernetComms>
{
    using Proxy::Proxy;
    HRESULT SetDestination(BSTR a) override { return Call(&Interface::SetDestination, a); }
    HRESULT Send(VARIANT a, VARIANT_BOOL b) override { return Call(&Interface::Send, a, b); }
    HRESULT RegisterCallback(IUnknown* a) override { return Call(&Interface::RegisterCallback, a); }
};

class EthernetCommsCallbackProxy final : public Proxy<IEthernetCommsCallback>
{
    using Proxy::Proxy;
    HRESULT Slot7() override { return Call(&Interface::Slot7); }
    HRESULT OnDataReceived(VARIANT a) override { return Call(&Interface::OnDataReceived, a); }
};

class EthernetConfigProxy final : public Proxy<IEthernetConfig>
{
    using Proxy::Proxy;
    HRESULT BindLocalAddress(BSTR a, VARIANT_BOOL* b) override { return Call(&Interface::BindLocalAddress, a, b); }
};

class EthernetTerminateProxy final : public Proxy<IEthernetTerminate>
{
    using Proxy::Proxy;
    HRESULT Terminate(VARIANT_BOOL* a) override { return Call(&Interface::Terminate, a); }
};

const ProxyRegistration<SerialCommsProxy, SerialCommsCallbackProxy, Proxy<IEthernetComm>, EthernetCommsProxy,
                        EthernetCommsCallbackProxy, EthernetConfigProxy, EthernetTerminateProxy>
    proxies;

} // namespace
