#include "framework/communication/HartXMLBuilder.h"

#include "common/Conversions.h"
#include "framework/base/XMLUtilities.h"
#include "framework/communication/CommunicationError.h"
#include "framework/communication/HARTStatus.h"
#include "platform/Xml.h"

Text CHartXMLBuilder::BuildDocument(std::u16string_view content)
{
    return u"<FDT xmlns=\"x-schema:FDTHARTCommunicationSchema.xml\" xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\">" +
           Text(content) + u"</FDT>";
}

Text CHartXMLBuilder::BuildElement(std::u16string_view name, std::u16string_view attributes,
                                   std::u16string_view content)
{
    Text element = u"<" + Text(name) + Text(attributes);
    if (content.empty()) return element + u"/>";
    return element + u">" + Text(content) + u"</" + Text(name) + u">";
}

Text CHartXMLBuilder::BuildSystemTagAttribute(std::u16string_view systemTag) const
{
    return m_receiverVersion >= c_fdtVersion121 && !systemTag.empty() ? FormatXmlAttribute(u"fdt:systemTag", systemTag)
                                                                      : Text();
}

Text CHartXMLBuilder::BuildConnectRequest(std::u16string_view tag, std::uint8_t shortAddress,
                                          std::u16string_view systemTag) const
{
    return BuildDocument(
        BuildElement(u"ConnectRequest", FormatXmlAttribute(u"fdt:tag", tag) + BuildSystemTagAttribute(systemTag),
                     BuildElement(u"ShortAddress", FormatXmlAttribute(u"shortAddress", shortAddress))));
}

Text CHartXMLBuilder::BuildDisconnectRequest(std::u16string_view communicationReference) const
{
    return BuildDocument(
        BuildElement(u"DisconnectRequest", FormatXmlAttribute(u"communicationReference", communicationReference)));
}

Text CHartXMLBuilder::BuildDataExchangeRequest(std::uint8_t command, std::u16string_view communicationReference,
                                               std::u16string_view hexBytes) const
{
    const Text data =
        hexBytes.empty() ? Text() : BuildElement(u"fdt:CommunicationData", FormatXmlAttribute(u"byteArray", hexBytes));
    return BuildDocument(BuildElement(u"DataExchangeRequest",
                                      FormatXmlAttribute(u"commandNumber", command) +
                                          FormatXmlAttribute(u"communicationReference", communicationReference),
                                      data));
}

Text CHartXMLBuilder::BuildAbort(std::u16string_view communicationReference) const
{
    return BuildDocument(BuildElement(u"Abort", FormatXmlAttribute(u"communicationReference", communicationReference)));
}

Text CHartXMLBuilder::BuildConnectResponse(std::u16string_view tag, std::uint8_t preambles, bool isPrimaryMaster,
                                           std::u16string_view communicationReference, std::uint8_t shortAddress) const
{
    return BuildDocument(
        BuildElement(u"ConnectResponse",
                     FormatXmlAttribute(u"fdt:tag", tag) + FormatXmlAttribute(u"preambleCount", preambles) +
                         FormatXmlAttribute(u"primaryMaster", CConversions::bool_to_string(isPrimaryMaster)) +
                         FormatXmlAttribute(u"communicationReference", communicationReference),
                     BuildElement(u"ShortAddress", FormatXmlAttribute(u"shortAddress", shortAddress))));
}

Text CHartXMLBuilder::BuildDisconnectResponse(std::u16string_view communicationReference) const
{
    return BuildDocument(
        BuildElement(u"DisconnectResponse", FormatXmlAttribute(u"communicationReference", communicationReference)));
}

Text CHartXMLBuilder::BuildDataExchangeResponse(std::uint8_t command, std::u16string_view communicationReference,
                                                const HARTStatus& status, std::u16string_view hexBytes,
                                                bool isBurstFrame) const
{
    Text attributes = FormatXmlAttribute(u"commandNumber", command) +
                      FormatXmlAttribute(u"communicationReference", communicationReference);
    if (m_receiverVersion >= c_fdtVersion121)
        attributes += FormatXmlAttribute(u"burstFrame", CConversions::bool_to_string(isBurstFrame));

    const std::u16string_view kind = status.isCommandResponse ? u"CommandResponse" : u"CommunicationStatus";
    return BuildDocument(
        BuildElement(u"DataExchangeResponse", attributes,
                     BuildElement(u"fdt:CommunicationData", FormatXmlAttribute(u"byteArray", hexBytes)) +
                         BuildElement(u"Status", FormatXmlAttribute(u"deviceStatus", status.deviceStatus),
                                      BuildElement(kind, FormatXmlAttribute(u"value", status.responseCode)))));
}

Text CHartXMLBuilder::BuildCommunicationError(FdtCommunicationError error, std::u16string_view tag)
{
    return BuildCommunicationErrorXML(error, tag);
}
