/*
 * Parses one HART communication document and reads single values from it by XPath. LoadXML() has
 * to succeed first, because the getters all go through GetNode(), which refuses to work without a
 * document. Required values throw when their node is absent, while the data bytes are optional.
 */
#include "framework/communication/HartXMLExtractor.h"

#include "framework/base/BaseException.h"
#include "framework/base/XMLLoader.h"
#include "framework/communication/HARTStatus.h"
#include "platform/Variant.h"

void CHartXMLExtractor::LoadXML(std::u16string_view xml)
try {
    // Never destroyed, because threads may still be reading documents while the program exits.
    static const CNamespaceManager& namespaces =
        *new CNamespaceManager({{u"fdt", u"x-schema:FDTDataTypesSchema.xml"},
                                {u"fdthart", u"x-schema:FDTHARTCommunicationSchema.xml"},
                                {u"dtminfo", u"x-schema:DTMInformationSchema.xml"},
                                {u"dt", u"urn:schemas-microsoft-com:datatypes"},
                                {u"hartident", u"x-schema:FDTHARTIdentSchema.xml"},
                                {u"ident", u"x-schema:DTMIdentSchema.xml"},
                                {u"appId", u"x-schema:FDTApplicationIdSchema.xml"}});
    // Assigned only after parsing has succeeded, so an exception leaves the previously loaded
    // document in place.
    m_document = GetXMLLoader().LoadFromString(xml, false, namespaces);
} catch (...) {
    RethrowException(u"CHartXMLExtractor::LoadXML");
}

XmlNode CHartXMLExtractor::GetNode(std::u16string_view path, bool mustExist) const
{
    if (!m_document) throw CBaseException(u"CHartXMLExtractor::GetNode", BaseErrorCode::NotInitialized);
    XmlNode node = m_document.SelectOne(path);
    if (!node && mustExist) throw CBaseException(u"CHartXMLExtractor::GetNode", BaseErrorCode::MissingAttribute, path);
    return node;
}

Text CHartXMLExtractor::GetByteArray() const
{
    const XmlNode bytes = GetNode(u"//@byteArray", false);
    return bytes ? bytes.InnerText() : Text();
}

std::uint8_t CHartXMLExtractor::GetByte(std::u16string_view path) const
{
    // The attribute text is converted as a whole number: "255" gives 255, while "256" does not fit
    // and throws.
    return VariantToByte(Variant(GetNode(path, true).InnerText()));
}

std::uint8_t CHartXMLExtractor::GetCommandNumber() const { return GetByte(u"//@commandNumber"); }

Text CHartXMLExtractor::GetCommunicationReference() const
{
    return GetNode(u"//@communicationReference", true).InnerText();
}

std::uint8_t CHartXMLExtractor::GetShortAddress() const { return GetByte(u"//@shortAddress"); }

HARTStatus CHartXMLExtractor::GetStatusBytes() const
{
    HARTStatus status;
    status.deviceStatus = GetByte(u"//Status/@deviceStatus");
    // A CommunicationStatus means that communication failed, even if the document also contains a CommandResponse.
    status.isCommandResponse = !GetNode(u"//Status/CommunicationStatus", false);
    // The node itself is not needed. The call only throws if the status contains neither of the
    // two elements.
    if (status.isCommandResponse) GetNode(u"//Status/CommandResponse", true);
    // The wildcard matches the value of either child element, so one path serves both kinds of
    // status.
    status.responseCode = GetByte(u"//Status/*/@value");
    return status;
}
