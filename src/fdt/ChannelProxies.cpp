// Proxies for the interfaces that the channels of a DTM implement, and for the callbacks of the DTMs below them.
#include "fdt/IChannelConfiguration.h"
#include "fdt/IChannelDictionary.h"
#include "fdt/IEditableChannelDictionary.h"
#include "fdt/IFdtChannel.h"
#include "fdt/IFdtChannelScan.h"
#include "fdt/IFdtChannelSubTopology.h"
#include "fdt/IFdtChannelSubTopology2.h"
#include "fdt/IFdtCommunication.h"
#include "fdt/IFdtCommunicationEvents.h"
#include "fdt/IFdtCommunicationEvents2.h"
#include "fdt/IFdtFunctionBlockData.h"

#include "platform/Proxy.h"

namespace {

class ChannelDictionaryProxy final : public Proxy<IChannelDictionary>
{
    using Proxy::Proxy;
    HRESULT GetItem(const VARIANT* a, IFdtChannel** b) override { return Call(&Interface::GetItem, a, b); }
    HRESULT GetCount(std::int32_t* a) override { return Call(&Interface::GetCount, a); }
};

class EditableChannelDictionaryProxy final : public Proxy<IEditableChannelDictionary>
{
    using Proxy::Proxy;
    HRESULT Add(BSTR a, IUnknown* b) override { return Call(&Interface::Add, a, b); }
    HRESULT Slot8() override { return Call(&Interface::Slot8); }
};

class ChannelConfigurationProxy final : public Proxy<IChannelConfiguration>
{
    using Proxy::Proxy;
    HRESULT SetParameterXML(BSTR a) override { return Call(&Interface::SetParameterXML, a); }
    HRESULT GetParameterXML(BSTR* a) override { return Call(&Interface::GetParameterXML, a); }
    HRESULT IsChannelProtected(VARIANT_BOOL* a) override { return Call(&Interface::IsChannelProtected, a); }
    HRESULT GetChannelFeatures(std::uint32_t* a) override { return Call(&Interface::GetChannelFeatures, a); }
    HRESULT GetChannelId(BSTR* a) override { return Call(&Interface::GetChannelId, a); }
    HRESULT SetChannelId(BSTR a) override { return Call(&Interface::SetChannelId, a); }
    HRESULT GetChannelTag(BSTR* a) override { return Call(&Interface::GetChannelTag, a); }
    HRESULT SetChannelTag(BSTR a) override { return Call(&Interface::SetChannelTag, a); }
    HRESULT GetSupportedProtocolsXML(BSTR* a) override { return Call(&Interface::GetSupportedProtocolsXML, a); }
    HRESULT AddSupportedProtocol(BSTR a, BSTR b) override { return Call(&Interface::AddSupportedProtocol, a, b); }
    HRESULT Slot17(BSTR a) override { return Call(&Interface::Slot17, a); }
    HRESULT Slot18(BSTR a) override { return Call(&Interface::Slot18, a); }
};

class FdtChannelProxy final : public Proxy<IFdtChannel>
{
    using Proxy::Proxy;
    HRESULT GetChannelPath(BSTR* a) override { return Call(&Interface::GetChannelPath, a); }
    HRESULT GetChannelParameters(BSTR a, BSTR b, BSTR* c) override
    {
        return Call(&Interface::GetChannelParameters, a, b, c);
    }
    HRESULT SetChannelParameters(BSTR a, BSTR b, BSTR c, VARIANT_BOOL* d) override
    {
        return Call(&Interface::SetChannelParameters, a, b, c, d);
    }
};

class FdtChannelSubTopologyProxy final : public Proxy<IFdtChannelSubTopology>
{
    using Proxy::Proxy;
    HRESULT ScanRequest(BSTR a, VARIANT_BOOL* b) override { return Call(&Interface::ScanRequest, a, b); }
    HRESULT ValidateAddChild(BSTR a, VARIANT_BOOL* b) override { return Call(&Interface::ValidateAddChild, a, b); }
    HRESULT ValidateRemoveChild(BSTR a, VARIANT_BOOL* b) override
    {
        return Call(&Interface::ValidateRemoveChild, a, b);
    }
    HRESULT OnAddChild(BSTR a) override { return Call(&Interface::OnAddChild, a); }
    HRESULT OnRemoveChild(BSTR a) override { return Call(&Interface::OnRemoveChild, a); }
};

class FdtChannelSubTopology2Proxy final : public Proxy<IFdtChannelSubTopology2>
{
    using Proxy::Proxy;
    HRESULT SetChildrenAddresses(BSTR a, BSTR* b) override { return Call(&Interface::SetChildrenAddresses, a, b); }
};

class FdtChannelScanProxy final : public Proxy<IFdtChannelScan>
{
    using Proxy::Proxy;
    HRESULT ScanRequest(BSTR a, BSTR b, VARIANT_BOOL* c) override { return Call(&Interface::ScanRequest, a, b, c); }
    HRESULT CancelAction(BSTR a, VARIANT_BOOL* b) override { return Call(&Interface::CancelAction, a, b); }
};

class FdtFunctionBlockDataProxy final : public Proxy<IFdtFunctionBlockData>
{
    using Proxy::Proxy;
    HRESULT Slot7(BSTR a, VARIANT_BOOL* b) override { return Call(&Interface::Slot7, a, b); }
    HRESULT Slot8(BSTR a, BSTR* b) override { return Call(&Interface::Slot8, a, b); }
};

class FdtCommunicationProxy final : public Proxy<IFdtCommunication>
{
    using Proxy::Proxy;
    HRESULT Abort(BSTR a) override { return Call(&Interface::Abort, a); }
    HRESULT ConnectRequest(IFdtCommunicationEvents* a, BSTR b, BSTR c, BSTR d, VARIANT_BOOL* e) override
    {
        return Call(&Interface::ConnectRequest, a, b, c, d, e);
    }
    HRESULT DisconnectRequest(BSTR a, BSTR b, VARIANT_BOOL* c) override
    {
        return Call(&Interface::DisconnectRequest, a, b, c);
    }
    HRESULT TransactionRequest(BSTR a, BSTR b, VARIANT_BOOL* c) override
    {
        return Call(&Interface::TransactionRequest, a, b, c);
    }
    HRESULT GetSupportedProtocols(BSTR* a) override { return Call(&Interface::GetSupportedProtocols, a); }
    HRESULT SequenceBegin(BSTR a, VARIANT_BOOL* b) override { return Call(&Interface::SequenceBegin, a, b); }
    HRESULT SequenceStart(BSTR a, VARIANT_BOOL* b) override { return Call(&Interface::SequenceStart, a, b); }
    HRESULT SequenceEnd(BSTR a, VARIANT_BOOL* b) override { return Call(&Interface::SequenceEnd, a, b); }
};

class FdtCommunicationEventsProxy final : public Proxy<IFdtCommunicationEvents>
{
    using Proxy::Proxy;
    HRESULT OnAbort(BSTR a) override { return Call(&Interface::OnAbort, a); }
    HRESULT OnConnectResponse(BSTR a, BSTR b) override { return Call(&Interface::OnConnectResponse, a, b); }
    HRESULT OnDisconnectResponse(BSTR a, BSTR b) override { return Call(&Interface::OnDisconnectResponse, a, b); }
    HRESULT OnTransactionResponse(BSTR a, BSTR b) override { return Call(&Interface::OnTransactionResponse, a, b); }
};

class FdtCommunicationEvents2Proxy final : public Proxy<IFdtCommunicationEvents2>
{
    using Proxy::Proxy;
    HRESULT OnConnectResponse2(BSTR a, BSTR b, BSTR c) override
    {
        return Call(&Interface::OnConnectResponse2, a, b, c);
    }
};

const ProxyRegistration<ChannelDictionaryProxy, EditableChannelDictionaryProxy, ChannelConfigurationProxy,
                        FdtChannelProxy, FdtChannelSubTopologyProxy, FdtChannelSubTopology2Proxy, FdtChannelScanProxy,
                        FdtFunctionBlockDataProxy, FdtCommunicationProxy, FdtCommunicationEventsProxy,
                        FdtCommunicationEvents2Proxy>
    proxies;

} // namespace
