// A collection of references to other parameters of the same store. Each member has an index.
#pragma once

#include "DeviceModel/parameters/ReferenceParameter.h"

#include <map>

class CStandardCollectionParameter final : public CReferenceParameter
{
public:
    CStandardCollectionParameter(Text name, IVirtualMemory& store, std::uint32_t id);

    // `label` and `help` are keys in the language file. Throws std::runtime_error if the index is already in use.
    void AddMember(std::uint32_t index, std::uint32_t parameterId, Text label, Text help);
    std::uint32_t GetMemberCount() const { return static_cast<std::uint32_t>(m_members.size()); }

    // Throw std::runtime_error if the collection has no member with this index. GetMember returns null if the member's
    // parameter does not exist in the store.
    std::uint32_t GetMemberID(std::uint32_t index) const;
    CParameterBase* GetMember(std::uint32_t index) const;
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
