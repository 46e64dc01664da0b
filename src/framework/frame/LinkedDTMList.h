// The DTMs that are connected to a channel. Call Refresh() to update the list.
#pragma once

#include "framework/frame/LinkedDTM.h"

#include <vector>

class CLinkedDTMList
{
public:
    void SetContainerServices(IContainerServices& frameServices) { m_frameServices = &frameServices; }

    std::size_t GetCount() const { return m_entries.size(); }
    CLinkedDTM& GetAt(std::size_t index); // Throws CBaseException (InvalidIndex) if `index` is too large.
    void Clear() { m_entries.clear(); }

    // Supports only HART and PROFIBUS. For any other protocol, throws CBaseException if the channel has DTMs. Skips
    // DTMs that cannot be read.
    void Refresh(std::u16string_view parentSystemTag, std::u16string_view channelPath, std::u16string_view protocolId);

private:
    IContainerServices* m_frameServices = nullptr;
    std::vector<std::unique_ptr<CLinkedDTM>> m_entries;
};

// Returns null if the protocol is neither HART nor PROFIBUS. `protocolId` is case-insensitive.
std::unique_ptr<CBusInformation> CreateBusInformation(std::u16string_view protocolId);
