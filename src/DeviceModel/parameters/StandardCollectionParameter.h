// Parameters of the store by an index.
#pragma once

#include "DeviceModel/parameters/ReferenceParameter.h"

#include <map>

class CStandardCollectionParameter final : public CReferenceParameter
{
public:
    CStandardCollectionParameter(Text name, IVirtualMemory& store, std::uint32_t id);

    // The texts are keys of the language file. A taken index throws, as does one that is missing below.
    void AddMember(std::uint32_t index, std::uint32_t parameterId, Text label, Text help);
    std::uint32_t GetMemberCount() const { return static_cast<std::uint32_t>(m_members.size()); }

    std::uint32_t GetMemberID(std::uint32_t index) const;
    CParameterBase* GetMember(std::uint32_t index) const; // Null if the store does not have it.
    std::vector<std::uint8_t> GetMemberData(std::uint32_t index) const;

private:
    struct Member
    {
        std::uint32_t parameterId;
        Text label;
        Text help;
    };

    std::map<std::uint32_t, Member> m_members;
};
