/*
 * Converts the bus data of a device between its MasterSlaveBus XML element and three fields:
 * address, master configuration and access rights. Parse() fills the fields, BuildXML() writes
 * them back, and both rely on CBusInformation for the shared parts.
 */
#include "framework/data/MasterSlaveBusInfo.h"

#include "framework/base/BaseException.h"
#include "framework/base/XMLLoader.h"
#include "framework/base/XMLUtilities.h"

void CMasterSlaveBusInfo::Parse(std::u16string_view xml)
try {
    // Without a BusInformation element the fields stay empty, which is not an error. If loading
    // throws, they are also empty, but m_isDirty keeps its old value.
    m_busAddress.clear();
    m_busMasterConfiguration.clear();
    m_accessRights = {};
    const XmlDocument document = GetXMLLoader().LoadFromString(xml, false);
    if (CXMLUtilities::HasNode(document, u"//BusInformation")) {
        m_busAddress = ParseAddress(document, u"//BusInformation/MasterSlaveBus/@busAddress");
        m_busMasterConfiguration =
            CXMLUtilities::GetNodeValue(document, u"//BusInformation/MasterSlaveBus/@busMasterConfigurationPart", true);
        m_accessRights = ParseAccessRights(document.SelectOne(u"//BusInformation/MasterSlaveBus"));
    }
    m_isDirty = true;
} catch (...) {
    RethrowException(u"CMasterSlaveBusInfo::Parse");
}

Text CMasterSlaveBusInfo::BuildXML() const
{
    // The fragment ends inside the start tag, so the base class has to complete the element.
    return CBusInformation::BuildXML(u"<MasterSlaveBus busAddress='" + EscapeXml(m_busAddress) +
                                         u"' busMasterConfigurationPart='" + EscapeXml(m_busMasterConfiguration) +
                                         u"' ",
                                     m_accessRights);
}

bool CMasterSlaveBusInfo::IsEqual(const CBusInformation& other) const
try {
    // The cast throws if `other` is a different kind of bus information; the handler logs that and
    // reports "not equal".
    const auto& bus = dynamic_cast<const CMasterSlaveBusInfo&>(other);
    // Access rights do not take part in the comparison.
    return m_busAddress == bus.m_busAddress && m_busMasterConfiguration == bus.m_busMasterConfiguration;
} catch (...) {
    LogException({});
    return false;
}

std::unique_ptr<CBusInformation> CMasterSlaveBusInfo::Clone() const
{
    auto clone = std::make_unique<CMasterSlaveBusInfo>(*this);
    clone->m_isDirty = true;
    return clone;
}
