#include "framework/data/SlaveAddressInfo.h"

#include "common/Conversions.h"
#include "framework/base/BaseException.h"
#include "framework/base/XMLLoader.h"

void CSlaveAddressInfo::SetSlaveAddress(std::int32_t address)
{
    Text text = CConversions::int_to_string(address);
    if (text == m_slaveAddress) return;
    m_slaveAddress = std::move(text);
    m_isDirty = true;
}

std::uint8_t CSlaveAddressInfo::GetSlaveAddress() const
try {
    return CConversions::to_uchar(m_slaveAddress);
} catch (...) {
    RethrowException(u"CSlaveAddressInfo::GetSlaveAddress");
}

void CSlaveAddressInfo::Parse(std::u16string_view xml)
try {
    m_slaveAddress.clear();
    m_accessRights = {};
    const XmlDocument document = GetXMLLoader().LoadFromString(xml, false);
    const XmlNode address = document.SelectOne(u"//BusInformation/SlaveAddress");
    if (!address) return;

    m_slaveAddress = ParseAddress(document, u"//BusInformation/SlaveAddress/@slaveAddress");
    m_accessRights = ParseAccessRights(address);
} catch (...) {
    RethrowException(u"CSlaveAddressInfo::Parse");
}

Text CSlaveAddressInfo::BuildXML() const
{
    return CBusInformation::BuildXML(u"<SlaveAddress slaveAddress='" + EscapeXml(m_slaveAddress) + u"' ",
                                     m_accessRights);
}

bool CSlaveAddressInfo::IsEqual(const CBusInformation& other) const
try {
    return m_slaveAddress == dynamic_cast<const CSlaveAddressInfo&>(other).m_slaveAddress;
} catch (...) {
    LogException({});
    return false;
}

std::unique_ptr<CBusInformation> CSlaveAddressInfo::Clone() const
{
    auto clone = std::make_unique<CSlaveAddressInfo>(*this);
    clone->m_isDirty = true;
    return clone;
}
