/*
 * Loads the XML once and takes both numbers from the same document with one conversion helper, so
 * the getters return the numbers of the last text that was parsed successfully.
 */
#include "DeviceModel/commands/CommandIdentifierHelper.h"

#include "common/Conversions.h"
#include "framework/base/XMLLoader.h"
#include "framework/base/XMLUtilities.h"

void CCommandIdentifierHelper::ParseCommandIdentifier(std::u16string_view xml)
{
    const XmlDocument document = GetXMLLoader().LoadFromString(xml, true);
    const auto read = [&](std::u16string_view path) {
        return CConversions::to_uchar(CXMLUtilities::GetNodeValue(document, path, true));
    };
    m_command = read(u"CommandIdentifier/@commandNumber");
    m_transaction = read(u"CommandIdentifier/@commandTransaction");
}
