#include "core/HartXMLBuilderEx.h"

#include "framework/base/XMLUtilities.h"

Text CHartXMLBuilderEx::BuildConnectRequest(std::u16string_view tag, std::uint8_t shortAddress,
                                            std::u16string_view systemTag, const HartLongAddress& address) const
{
    const Text longAddress =
        XmlAttribute(u"manufacturerId", address.manufacturerId) + XmlAttribute(u"deviceTypeId", address.deviceTypeId) +
        XmlAttribute(u"address1", address.deviceId[0]) + XmlAttribute(u"address2", address.deviceId[1]) +
        XmlAttribute(u"address3", address.deviceId[2]);
    return Document(Element(
        u"ConnectRequest",
        XmlAttribute(u"fdt:tag", tag) + XmlAttribute(u"longFrameRequired", u"1") + SystemTag(systemTag),
        Element(u"LongAddress", longAddress) + Element(u"ShortAddress", XmlAttribute(u"shortAddress", shortAddress))));
}
