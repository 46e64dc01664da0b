#include "core/HartXMLBuilderEx.h"

#include "framework/base/XMLUtilities.h"

Text CHartXMLBuilderEx::BuildConnectRequest(std::u16string_view tag, std::uint8_t shortAddress,
                                            std::u16string_view systemTag, const HartLongAddress& address) const
{
    const Text longAddress =
        XmlAttribute(u"manufacturerId", address.manufacturerId) + XmlAttribute(u"deviceTypeId", address.deviceTypeId) +
        XmlAttribute(u"address1", address.deviceId[0]) + XmlAttribute(u"address2", address.deviceId[1]) +
        XmlAttribute(u"address3", address.deviceId[2]);
    return BuildDocument(BuildElement(u"ConnectRequest",
                                      XmlAttribute(u"fdt:tag", tag) + XmlAttribute(u"longFrameRequired", u"1") +
                                          BuildSystemTagAttribute(systemTag),
                                      BuildElement(u"LongAddress", longAddress) +
                                          BuildElement(u"ShortAddress", XmlAttribute(u"shortAddress", shortAddress))));
}
