#include "framework/frame/LinkedDTMList.h"

#include "framework/base/BaseException.h"
#include "framework/communication/HartXMLBuilder.h"
#include "framework/data/MasterSlaveBusInfo.h"
#include "framework/data/SlaveAddressInfo.h"
#include "framework/frame/IContainerServices.h"

std::unique_ptr<CBusInformation> CreateBusInformation(std::u16string_view protocolId)
{
    constexpr std::u16string_view profibus = u"036D1499-387B-11D4-86E1-00E0987270B9";
    if (EqualsIgnoringCase(protocolId, profibus)) return std::make_unique<CMasterSlaveBusInfo>();
    if (EqualsIgnoringCase(protocolId, c_hartProtocolId)) return std::make_unique<CSlaveAddressInfo>();
    return nullptr;
}

CLinkedDTM& CLinkedDTMList::GetAt(std::size_t index)
{
    if (index >= m_entries.size()) throw CBaseException(u"CLinkedDTMList::GetAt", BaseErrorCode::InvalidIndex);
    return *m_entries[index];
}

void CLinkedDTMList::Refresh(std::u16string_view parentSystemTag, std::u16string_view channelPath,
                             std::u16string_view protocolId)
{
    constexpr auto here = u"CLinkedDTMList::Refresh";
    if (!m_frameServices) throw CBaseException(here, BaseErrorCode::NotInitialized);
    Clear();

    std::vector<Text> systemTags;
    m_frameServices->GetLinkedDTMs(parentSystemTag, channelPath, systemTags);
    for (const Text& tag : systemTags) {
        std::unique_ptr<CBusInformation> busInformation = CreateBusInformation(protocolId);
        if (!busInformation) throw CBaseException(here, BaseErrorCode::ProtocolNotSupported, protocolId);
        auto entry = std::make_unique<CLinkedDTM>();
        if (entry->Initialize(tag, std::move(busInformation), *m_frameServices)) m_entries.push_back(std::move(entry));
    }
}
