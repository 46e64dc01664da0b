#include "core/MuxKX20AccessSynchron.h"

#include "core/HartXMLBuilderEx.h"
#include "core/MuxKX20CommProvider.h"
#include "framework/base/BaseException.h"

void CMuxKX20AccessSynchron::SetCommProvider(CMuxKX20CommProvider& provider)
{
    m_provider = &provider;
    SetConnection(&provider);
}

void CMuxKX20AccessSynchron::Connect(std::u16string_view tag, const HartLongAddress& address,
                                     std::u16string_view systemTag, const SchemaVersion& version)
{
    m_tag = tag;
    m_address = address;
    m_systemTag = systemTag;
    CHartAccess::Connect(version);
}

bool CMuxKX20AccessSynchron::IsConnected() const
{
    if (!m_provider) throw CBaseException(u"CMuxKX20AccessSynchron::IsConnected", BaseErrorCode::NotInitialized);
    return m_provider->IsConnected();
}

Text CMuxKX20AccessSynchron::BuildConnectRequest(const SchemaVersion& version) const
{
    CHartXMLBuilderEx builder;
    builder.SetSchemaVersion(version);
    return builder.BuildConnectRequest(m_tag, 0, m_systemTag, m_address);
}
