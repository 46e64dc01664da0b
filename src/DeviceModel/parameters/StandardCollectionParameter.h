// A parameter that groups other parameters of the same store. Each member of the group has a unique index.
#pragma once

#include "DeviceModel/parameters/ReferenceParameterBase.h"

#include <map>

class CStandardCollectionParameter final : public CReferenceParameterBase
{
public:
    CStandardCollectionParameter(Text name, IVirtualMemory& store, std::uint32_t id);

    // Throws std::runtime_error if the index is already in use.
    void AddMember(std::uint32_t index, std::uint32_t parameterId, Text labelKey, Text helpKey);
    std::uint32_t GetMemberCount() const { return static_cast<std::uint32_t>(m_members.size()); }

    // These functions throw std::runtime_error if the collection has no member with this index.
    std::uint32_t GetMemberID(std::uint32_t index) const;
    CParameterBase* GetMember(std::uint32_t index) const; // Returns null if the parameter is unknown.
    std::vector<std::uint8_t> GetMemberData(std::uint32_t index) const;

private:
    struct Member
    {
        std::uint32_t parameterId;
        Text labelKey;
        Text helpKey;
    };

    std::map<std::uint32_t, Member> m_members;
};
