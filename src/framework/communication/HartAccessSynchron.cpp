#include "framework/communication/HartAccessSynchron.h"

#include "framework/base/BaseException.h"
#include "framework/communication/CommunicationProvider.h"

void CHartAccessSynchron::SetCommProvider(CCommunicationProvider& provider)
{
    m_muxConnection = &provider;
    SetConnection(&provider);
}

CCommunicationProvider& CHartAccessSynchron::GetMuxConnection(const SourceLocation& here) const
{
    if (!m_muxConnection) throw CBaseException(here, BaseErrorCode::NotInitialized);
    return *m_muxConnection;
}

void CHartAccessSynchron::SetConnectData(std::u16string_view tag, std::uint8_t shortAddress,
                                         std::u16string_view systemTag, const SchemaVersion& version)
{
    SetAddress(tag, shortAddress);
    m_systemTag = systemTag;
    m_requestedFdtVersion = version;
}

void CHartAccessSynchron::SetAddress(std::u16string_view tag, std::uint8_t shortAddress)
{
    const std::lock_guard lock(m_mutex);
    m_tag = tag;
    m_shortAddress = shortAddress;
}

void CHartAccessSynchron::Connect(std::u16string_view tag, std::uint8_t shortAddress, std::u16string_view systemTag,
                                  const SchemaVersion& version)
{
    SetConnectData(tag, shortAddress, systemTag, version);
    ConnectWithStoredData();
}

void CHartAccessSynchron::ConnectWithStoredData()
{
    try {
        CHartAccess::Connect(m_requestedFdtVersion);
    } catch (...) {
        m_requestedFdtVersion = GetSchemaVersion();
        throw;
    }
    m_requestedFdtVersion = GetSchemaVersion();
    ++m_connectCount;
}

bool CHartAccessSynchron::ObtainOwnership(std::chrono::milliseconds timeout)
{
    return GetMuxConnection(u"CHartAccessSynchron::ObtainOwnership").WaitForOwnership(timeout);
}

void CHartAccessSynchron::ReleaseOwnership()
{
    GetMuxConnection(u"CHartAccessSynchron::ReleaseOwnership").ReleaseOwnership();
}

bool CHartAccessSynchron::IsConnected() const
{
    return GetMuxConnection(u"CHartAccessSynchron::IsConnected").IsOnline();
}

Text CHartAccessSynchron::BuildConnectRequest(const SchemaVersion& version) const
{
    CHartXMLBuilder builder;
    builder.SetSchemaVersion(version);
    const std::lock_guard lock(m_mutex);
    return builder.BuildConnectRequest(m_tag, m_shortAddress, m_systemTag);
}
