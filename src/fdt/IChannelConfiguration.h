// A DTM uses this interface to configure its own channels.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

// Lets a DTM set up one of its channels: id, tag and parameter XML can be written and read back,
// while protocols are added one by one and fetched together as XML.
struct IChannelConfiguration : IDispatch
{
    static constexpr GUID iid = u"1FDCA682-BC31-4637-8A27-A7A143D008E4"_guid;

    virtual HRESULT SetParameterXML(BSTR parameters) = 0;
    virtual HRESULT GetParameterXML(BSTR* parameters) = 0;
    virtual HRESULT IsChannelProtected(VARIANT_BOOL* isProtected) = 0;
    virtual HRESULT GetChannelFeatures(std::uint32_t* features) = 0; // CChannel::Feature flags.
    virtual HRESULT GetChannelId(BSTR* channelId) = 0;
    virtual HRESULT SetChannelId(BSTR channelId) = 0;
    virtual HRESULT GetChannelTag(BSTR* channelTag) = 0;
    virtual HRESULT SetChannelTag(BSTR channelTag) = 0;
    virtual HRESULT GetSupportedProtocolsXML(BSTR* protocols) = 0;
    virtual HRESULT AddSupportedProtocol(BSTR protocolId, BSTR protocolName) = 0;
    // Keeps vtable slot 17, counted from zero with IUnknown and IDispatch filling 0 to 6. Don't
    // remove it, or Reserved18() moves.
    virtual HRESULT Reserved17(BSTR) { return E_NOTIMPL; }
    virtual HRESULT Reserved18(BSTR) { return E_NOTIMPL; }

protected:
    ~IChannelConfiguration() = default;
};
