// Proxies that let a channel and its clients call each other from different threads.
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

// Turns each method call on an FDT channel interface into a call on a target object that belongs
// to another thread. Each class derives from Proxy for one interface, and each override passes
// Call a pointer to the same-named method of Interface together with the unchanged arguments, then
// returns the HRESULT that Call delivers. The classes have no fields of their own and check no
// argument, so a null pointer reaches Call as it is. Requests go out through the communication and
// scan classes, and communication responses return through the two event classes. The registration
// at the end has to name a class before it takes part.
class ChannelDictionaryProxy final : public Proxy<IChannelDictionary>
{
    using Proxy::Proxy;
    HRESULT GetItem(const VARIANT* key, IFdtChannel** channel) override
    {
        return Call(&Interface::GetItem, key, channel);
    }
    HRESULT GetCount(std::int32_t* count) override { return Call(&Interface::GetCount, count); }
};

class EditableChannelDictionaryProxy final : public Proxy<IEditableChannelDictionary>
{
    using Proxy::Proxy;
    // The entry goes in as IUnknown, but GetItem of IChannelDictionary hands out an IFdtChannel.
    // No conversion happens here, because the pointer is passed on exactly as it arrived.
    HRESULT Add(BSTR channelId, IUnknown* channel) override { return Call(&Interface::Add, channelId, channel); }
    // Has only its HRESULT to report, so the call is forwarded instead of being answered here with
    // a fixed code.
    HRESULT UnnamedMethod8() override { return Call(&Interface::UnnamedMethod8); }
};

// Getters take a BSTR* and setters a BSTR. Under COM's rules the caller frees a string that a
// getter returns, but keeps ownership of a string that it gives to a setter. The proxy neither
// copies nor frees either of them.
class ChannelConfigurationProxy final : public Proxy<IChannelConfiguration>
{
    using Proxy::Proxy;
    HRESULT SetParameterXML(BSTR parameters) override { return Call(&Interface::SetParameterXML, parameters); }
    HRESULT GetParameterXML(BSTR* parameters) override { return Call(&Interface::GetParameterXML, parameters); }
    HRESULT IsChannelProtected(VARIANT_BOOL* isProtected) override
    {
        return Call(&Interface::IsChannelProtected, isProtected);
    }
    // The answer is a 32-bit value, so the pointer must refer to four bytes. IsChannelProtected
    // writes a VARIANT_BOOL, which has only two.
    HRESULT GetChannelFeatures(std::uint32_t* features) override
    {
        return Call(&Interface::GetChannelFeatures, features);
    }
    HRESULT GetChannelId(BSTR* channelId) override { return Call(&Interface::GetChannelId, channelId); }
    HRESULT SetChannelId(BSTR channelId) override { return Call(&Interface::SetChannelId, channelId); }
    HRESULT GetChannelTag(BSTR* channelTag) override { return Call(&Interface::GetChannelTag, channelTag); }
    HRESULT SetChannelTag(BSTR channelTag) override { return Call(&Interface::SetChannelTag, channelTag); }
    HRESULT GetSupportedProtocolsXML(BSTR* protocols) override
    {
        return Call(&Interface::GetSupportedProtocolsXML, protocols);
    }
    HRESULT AddSupportedProtocol(BSTR protocolId, BSTR protocolName) override
    {
        return Call(&Interface::AddSupportedProtocol, protocolId, protocolName);
    }
    HRESULT Reserved17(BSTR argument) override { return Call(&Interface::Reserved17, argument); }
    HRESULT Reserved18(BSTR argument) override { return Call(&Interface::Reserved18, argument); }
};

class FdtChannelProxy final : public Proxy<IFdtChannel>
{
    using Proxy::Proxy;
    HRESULT GetChannelPath(BSTR* channelPath) override { return Call(&Interface::GetChannelPath, channelPath); }
    HRESULT GetChannelParameters(BSTR parameterPath, BSTR protocolId, BSTR* parameters) override
    {
        return Call(&Interface::GetChannelParameters, parameterPath, protocolId, parameters);
    }
    // Three strings of the same type stand in a row, so the compiler cannot notice if two of them
    // are swapped in the call below. The outcome has two parts: the HRESULT tells whether the call
    // worked, and result holds the target's answer. S_OK with VARIANT_FALSE (0) is a call that got
    // through but was answered with no.
    HRESULT SetChannelParameters(BSTR parameterPath, BSTR protocolId, BSTR parameters, VARIANT_BOOL* result) override
    {
        return Call(&Interface::SetChannelParameters, parameterPath, protocolId, parameters, result);
    }
};

class FdtChannelSubTopologyProxy final : public Proxy<IFdtChannelSubTopology>
{
    using Proxy::Proxy;
    HRESULT ScanRequest(BSTR scanId, VARIANT_BOOL* result) override
    {
        return Call(&Interface::ScanRequest, scanId, result);
    }
    // The two Validate methods have a result, while OnAddChild and OnRemoveChild have none. A
    // channel can therefore say no only during validation; the later notifications leave it just
    // the HRESULT.
    HRESULT ValidateAddChild(BSTR systemTag, VARIANT_BOOL* result) override
    {
        return Call(&Interface::ValidateAddChild, systemTag, result);
    }
    HRESULT ValidateRemoveChild(BSTR systemTag, VARIANT_BOOL* result) override
    {
        return Call(&Interface::ValidateRemoveChild, systemTag, result);
    }
    HRESULT OnAddChild(BSTR systemTag) override { return Call(&Interface::OnAddChild, systemTag); }
    HRESULT OnRemoveChild(BSTR systemTag) override { return Call(&Interface::OnRemoveChild, systemTag); }
};

class FdtChannelSubTopology2Proxy final : public Proxy<IFdtChannelSubTopology2>
{
    using Proxy::Proxy;
    // The changed list comes back as a separate string. The input list is passed by value and
    // stays with the caller, who must also free the returned list.
    HRESULT SetChildrenAddresses(BSTR deviceList, BSTR* newDeviceList) override
    {
        return Call(&Interface::SetChildrenAddresses, deviceList, newDeviceList);
    }
};

// Has a ScanRequest like IFdtChannelSubTopology, but with an additional request string. The two
// are methods of different interfaces, and Interface makes the member pointer refer to the right
// one.
class FdtChannelScanProxy final : public Proxy<IFdtChannelScan>
{
    using Proxy::Proxy;
    HRESULT ScanRequest(BSTR scanId, BSTR request, VARIANT_BOOL* result) override
    {
        return Call(&Interface::ScanRequest, scanId, request, result);
    }
    // The scan id is the only link to the scan that is to be cancelled, so the caller must pass
    // the same id that it gave to ScanRequest.
    HRESULT CancelAction(BSTR scanId, VARIANT_BOOL* result) override
    {
        return Call(&Interface::CancelAction, scanId, result);
    }
};

class FdtFunctionBlockDataProxy final : public Proxy<IFdtFunctionBlockData>
{
    using Proxy::Proxy;
    HRESULT UnnamedMethod7(BSTR argument, VARIANT_BOOL* result) override
    {
        return Call(&Interface::UnnamedMethod7, argument, result);
    }
    HRESULT GetFunctionBlockData(BSTR argument, BSTR* functionBlockData) override
    {
        return Call(&Interface::GetFunctionBlockData, argument, functionBlockData);
    }
};

class FdtCommunicationProxy final : public Proxy<IFdtCommunication>
{
    using Proxy::Proxy;
    HRESULT Abort(BSTR request) override { return Call(&Interface::Abort, request); }
    // The callback is an interface pointer that goes to Call like the other arguments; this class
    // does not wrap it or count a reference. There is no output string for a response, because
    // responses arrive through IFdtCommunicationEvents, whose proxy is registered below. The
    // invokeId appears in both directions and tells the caller which request a response belongs
    // to.
    HRESULT ConnectRequest(IFdtCommunicationEvents* callback, BSTR invokeId, BSTR protocolId, BSTR request,
                           VARIANT_BOOL* result) override
    {
        return Call(&Interface::ConnectRequest, callback, invokeId, protocolId, request, result);
    }
    HRESULT DisconnectRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* result) override
    {
        return Call(&Interface::DisconnectRequest, invokeId, request, result);
    }
    // Takes no callback, and neither does DisconnectRequest. Only ConnectRequest passes one, so
    // the receiver of later responses has to be known from the connection.
    HRESULT TransactionRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* result) override
    {
        return Call(&Interface::TransactionRequest, invokeId, request, result);
    }
    HRESULT GetSupportedProtocols(BSTR* protocols) override
    {
        return Call(&Interface::GetSupportedProtocols, protocols);
    }
    // The three sequence methods are forwarded one at a time. The proxy does not remember whether
    // a sequence is open, so calls in a wrong order reach the target unchanged.
    HRESULT SequenceBegin(BSTR argument, VARIANT_BOOL* result) override
    {
        return Call(&Interface::SequenceBegin, argument, result);
    }
    HRESULT SequenceStart(BSTR argument, VARIANT_BOOL* result) override
    {
        return Call(&Interface::SequenceStart, argument, result);
    }
    HRESULT SequenceEnd(BSTR argument, VARIANT_BOOL* result) override
    {
        return Call(&Interface::SequenceEnd, argument, result);
    }
};

class FdtCommunicationEventsProxy final : public Proxy<IFdtCommunicationEvents>
{
    using Proxy::Proxy;
    HRESULT OnAbort(BSTR communicationReference) override { return Call(&Interface::OnAbort, communicationReference); }
    HRESULT OnConnectResponse(BSTR invokeId, BSTR response) override
    {
        return Call(&Interface::OnConnectResponse, invokeId, response);
    }
    HRESULT OnDisconnectResponse(BSTR invokeId, BSTR response) override
    {
        return Call(&Interface::OnDisconnectResponse, invokeId, response);
    }
    HRESULT OnTransactionResponse(BSTR invokeId, BSTR response) override
    {
        return Call(&Interface::OnTransactionResponse, invokeId, response);
    }
};

// OnConnectResponse2 has the parent version between the id and the response, where
// OnConnectResponse has nothing. Both interfaces need their own proxy class, since a proxy
// forwards the methods of one interface only.
class FdtCommunicationEvents2Proxy final : public Proxy<IFdtCommunicationEvents2>
{
    using Proxy::Proxy;
    HRESULT OnConnectResponse2(BSTR invokeId, BSTR parentVersion, BSTR response) override
    {
        return Call(&Interface::OnConnectResponse2, invokeId, parentVersion, response);
    }
};

// A new proxy class must be added to this list as well. Without that it still compiles, but
// nothing uses it, because the unnamed namespace hides it from other source files.
const ProxyRegistration<ChannelDictionaryProxy, EditableChannelDictionaryProxy, ChannelConfigurationProxy,
                        FdtChannelProxy, FdtChannelSubTopologyProxy, FdtChannelSubTopology2Proxy, FdtChannelScanProxy,
                        FdtFunctionBlockDataProxy, FdtCommunicationProxy, FdtCommunicationEventsProxy,
                        FdtCommunicationEvents2Proxy>
    proxies;

} // namespace
