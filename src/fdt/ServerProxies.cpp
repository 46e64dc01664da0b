// Proxies that let a communication server and its clients call each other from different threads.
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
    HRESULT OpenPort(std::int32_t port, BSTR baudRate, BSTR parity, BSTR dataBits, BSTR stopBits,
                     VARIANT_BOOL* result) override
    {
        return Call(&Interface::OpenPort, port, baudRate, parity, dataBits, stopBits, result);
    }
    HRESULT SendFrame(VARIANT frame, VARIANT_BOOL preSequence) override
    {
        return Call(&Interface::SendFrame, frame, preSequence);
    }
    HRESULT RegisterCallback(IUnknown* callback) override { return Call(&Interface::RegisterCallback, callback); }
};

class SerialCommsCallbackProxy final : public Proxy<ISerialCommsCallback>
{
    using Proxy::Proxy;
    HRESULT OnError(std::int32_t code) override { return Call(&Interface::OnError, code); }
    HRESULT OnResponse(VARIANT frame) override { return Call(&Interface::OnResponse, frame); }
};

class EthernetCommsProxy final : public Proxy<IEthernetComms>
{
    using Proxy::Proxy;
    HRESULT SetDestination(BSTR host) override { return Call(&Interface::SetDestination, host); }
    HRESULT Send(VARIANT data, VARIANT_BOOL broadcast) override { return Call(&Interface::Send, data, broadcast); }
    HRESULT RegisterCallback(IUnknown* callback) override { return Call(&Interface::RegisterCallback, callback); }
};

class EthernetCommsCallbackProxy final : public Proxy<IEthernetCommsCallback>
{
    using Proxy::Proxy;
    HRESULT Reserved7() override { return Call(&Interface::Reserved7); }
    HRESULT OnDataReceived(VARIANT data) override { return Call(&Interface::OnDataReceived, data); }
};

class EthernetConfigProxy final : public Proxy<IEthernetConfig>
{
    using Proxy::Proxy;
    HRESULT BindLocalAddress(BSTR address, VARIANT_BOOL* result) override
    {
        return Call(&Interface::BindLocalAddress, address, result);
    }
};

class EthernetTerminateProxy final : public Proxy<IEthernetTerminate>
{
    using Proxy::Proxy;
    HRESULT Terminate(VARIANT_BOOL* result) override { return Call(&Interface::Terminate, result); }
};

const ProxyRegistration<SerialCommsProxy, SerialCommsCallbackProxy, Proxy<IEthernetComm>, EthernetCommsProxy,
                        EthernetCommsCallbackProxy, EthernetConfigProxy, EthernetTerminateProxy>
    proxies;

} // namespace
