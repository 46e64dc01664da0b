/*
 * Implements the three getters that return constructor values. Each rejects a null output pointer,
 * and the strings are allocated anew for every call.
 */
#include "peers/satellites/MinimalChannel.h"

HRESULT MinimalChannel::GetChannelPath(BSTR* channelPath)
{
    if (!channelPath) return E_POINTER;
    *channelPath = AllocateBstr(m_path);
    return S_OK;
}

HRESULT MinimalChannel::GetChannelFeatures(std::uint32_t* features)
{
    if (!features) return E_POINTER;
    *features = m_features;
    return S_OK;
}

HRESULT MinimalChannel::GetSupportedProtocolsXML(BSTR* protocols)
{
    if (!protocols) return E_POINTER;
    *protocols = AllocateBstr(m_protocols);
    return S_OK;
}
