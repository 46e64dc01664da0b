#include "core/HartXMLBuilderEx.h"

Text CHartXMLBuilderEx::BuildConnectRequest(std::u16string_view tag, std::uint8_t shortAddress,
                                            std::u16string_view systemTag, const HartLongAddress& address) const
{
    const Text longAddress = Attribute(u"manufacturerId", address.manufacturerId) +
                             Attribute(u"deviceTypeId", address.deviceTypeId) +
                             Attribute(u"address1", address.deviceId[0]) + Attribute(u"address2", address.deviceId[1]) +
                             Attribute(u"address3", address.deviceId[2]);
    return Document(Element(
        u"ConnectRequest", Attribute(u"fdt:tag", tag) + Attribute(u"longFrameRequired", u"1") + SystemTag(systemTag),
        Element(u"LongAddress", longAddress) + Element(u"ShortAddress", Attribute(u"shortAddress", shortAddress))));
}
