#include "framework/communication/CommunicationError.h"

#include "framework/base/XMLLoader.h"
#include "framework/base/XMLUtilities.h"

Text BuildCommunicationErrorXML(FdtCommunicationError error, std::u16string_view tag, std::u16string_view errorCode,
                                std::u16string_view descriptor)
{
    const XmlDocument document =
        GetXMLLoader().LoadFromString(u"<?xml version='1.0' ?>\n"
                                      u"<FDT xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>\n"
                                      u"\t<fdt:CommunicationError communicationError='' tag=''/>\n"
                                      u"</FDT>",
                                      false);
    XmlNode element = document.SelectOne(u"//fdt:CommunicationError");
    element.SetAttribute(u"communicationError", CommunicationErrorToText(error));
    element.SetAttribute(u"tag", tag);
    if (!errorCode.empty()) element.SetAttribute(u"errorCode", errorCode);
    if (!descriptor.empty()) element.SetAttribute(u"descriptor", descriptor);
    return document.ToXml();
}

bool IsCommunicationErrorXML(std::u16string_view xml)
{
    return CXMLUtilities::HasNode(GetXMLLoader().LoadFromString(xml, false), u"//fdt:CommunicationError");
}
