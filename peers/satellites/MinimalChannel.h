// A read-only channel that returns the values passed to its constructor.
#pragma once

#include "fdt/IChannelConfiguration.h"
#include "fdt/IFdtChannel.h"
#include "platform/ComObject.h"

// Stands in for a channel where callers need only its path, features and protocols. Everything
// else in the two interfaces is refused, so a caller that needs more must get another class.
class MinimalChannel final : public ComObject<IFdtChannel, IChannelConfiguration>
{
public:
    // The three values are set here and no method changes them afterwards, so every call of a
    // getter gives the same answer.
    MinimalChannel(std::u16string_view path, std::uint32_t features, std::u16string_view protocols)
        : m_path(path),
          m_protocols(protocols),
          m_features(features)
    {
    }

private:
    HRESULT GetChannelPath(BSTR* channelPath) override;
    // The refusing methods return E_NOTIMPL without writing to their output parameters, so a
    // caller must check the result before it reads them.
    HRESULT GetChannelParameters(BSTR, BSTR, BSTR*) override { return E_NOTIMPL; }
    HRESULT SetChannelParameters(BSTR, BSTR, BSTR, VARIANT_BOOL*) override { return E_NOTIMPL; }

    HRESULT GetChannelFeatures(std::uint32_t* features) override;
    HRESULT GetSupportedProtocolsXML(BSTR* protocols) override;
    HRESULT SetParameterXML(BSTR) override { return E_NOTIMPL; }
    HRESULT GetParameterXML(BSTR*) override { return E_NOTIMPL; }
    HRESULT IsChannelProtected(VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT GetChannelId(BSTR*) override { return E_NOTIMPL; }
    HRESULT SetChannelId(BSTR) override { return E_NOTIMPL; }
    HRESULT GetChannelTag(BSTR*) override { return E_NOTIMPL; }
    HRESULT SetChannelTag(BSTR) override { return E_NOTIMPL; }
    HRESULT AddSupportedProtocol(BSTR, BSTR) override { return E_NOTIMPL; }

    Text m_path;
    Text m_protocols;
    std::uint32_t m_features;
};
