#include "framework/data/BusInformation.h"

#include "common/Conversions.h"
#include "framework/base/BaseException.h"
#include "framework/base/XMLLoader.h"
#include "framework/base/XMLUtilities.h"

void CBusInformation::ReadFromXML(std::u16string_view xml)
try {
    Parse(xml);
    m_isDirty = false;
} catch (...) {
    RethrowException(u"CBusInformation::ReadFromXML");
}

XmlNode CBusInformation::GetNode() const
try {
    return GetXMLLoader().LoadFromString(BuildXML(), false).RootElement();
} catch (...) {
    RethrowException(u"CBusInformation::GetNode");
}

CBusInformation::AccessRights CBusInformation::ParseAccessRights(const XmlNode& address)
{
    return {CXMLUtilities::GetNodeValue(address, u"@fdt:readAccess"),
            CXMLUtilities::GetNodeValue(address, u"@fdt:writeAccess")};
}

Text CBusInformation::ParseAddress(const XmlDocument& document, std::u16string_view path)
{
    Text address = CXMLUtilities::GetNodeValue(document, path, true);
    if (!address.empty()) CConversions::to_ulong(address);
    return address;
}

Text CBusInformation::BuildXML(std::u16string_view addressStartTag, const AccessRights& access)
{
    Text xml =
        u"<BusInformation xmlns='x-schema:DTMParameterSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml' >\n";
    xml += addressStartTag;
    if (!access.readAccess.empty()) xml += u"fdt:readAccess='" + EscapeXml(access.readAccess) + u"' ";
    if (!access.writeAccess.empty()) xml += u"fdt:writeAccess='" + EscapeXml(access.writeAccess) + u"' ";
    return xml + u"/>\n</BusInformation>";
}
