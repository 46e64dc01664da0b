#include "core/HartXMLBuilderEx.h"

#include "framework/base/XMLUtilities.h"

Text CHartXMLBuilderEx::BuildConnectRequest(std::u16string_view tag, std::uint8_t shortAddress,
                                            std::u16string_view systemTag, const HartLongAddress& address) const
{
    const Text longAddress = FormatXmlAttribute(u"manufacturerId", address.manufacturerId) +
                             FormatXmlAttribute(u"deviceTypeId", address.deviceTypeId) +
                             FormatXmlAttribute(u"address1", address.deviceId[0]) +
                             FormatXmlAttribute(u"address2", address.deviceId[1]) +
                             FormatXmlAttribute(u"address3", address.deviceId[2]);
    return BuildDocument(
        BuildElement(u"ConnectRequest",
                     FormatXmlAttribute(u"fdt:tag", tag) + FormatXmlAttribute(u"longFrameRequired", u"1") +
                         BuildSystemTagAttribute(systemTag),
                     BuildElement(u"LongAddress", longAddress) +
                         BuildElement(u"ShortAddress", FormatXmlAttribute(u"shortAddress", shortAddress))));
}
