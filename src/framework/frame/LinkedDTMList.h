// The DTMs below this one.
#pragma once

#include "framework/frame/LinkedDTM.h"

#include <vector>

class CLinkedDTMList
{
public:
    void SetContainerServices(IContainerServices& container) { m_container = &container; }

    std::size_t GetCount() const { return m_entries.size(); }
    CLinkedDTM& GetAt(std::size_t index); // Throws CBaseException InvalidIndex.
    void Clear() { m_entries.clear(); }

    // Asks the frame and each DTM anew. One that cannot be read is left out. Throws CBaseException for a protocol
    // without addresses.
    void Refresh(std::u16string_view systemTag, std::u16string_view channelPath, std::u16string_view protocolId);

private:
    IContainerServices* m_container = nullptr;
    std::vector<std::unique_ptr<CLinkedDTM>> m_entries;
};

// The kind of address that a protocol uses: HART or PROFIBUS, in any case. Null for others.
std::unique_ptr<CBusInformation> CreateBusInformation(std::u16string_view protocolId);
