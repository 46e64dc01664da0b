#include "DeviceModel/parameters/StandardCollectionParameter.h"

#include "DeviceModel/LanguageError.h"
#include "DeviceModel/parameters/IVirtualMemory.h"

CStandardCollectionParameter::CStandardCollectionParameter(Text name, IVirtualMemory& store, std::uint32_t id)
    : CReferenceParameterBase(ParameterKind::EReferenceStruct, std::move(name), store, id)
{
}

void CStandardCollectionParameter::AddMember(std::uint32_t index, std::uint32_t parameterId, Text labelKey,
                                             Text helpKey)
{
    const bool added =
        m_members.try_emplace(index, Member{parameterId, std::move(labelKey), std::move(helpKey)}).second;
    if (!added) ThrowLocalizedError(u"COLLECTION_DUPLICATE_PARAMETER");
}

std::uint32_t CStandardCollectionParameter::GetMemberID(std::uint32_t index) const
{
    const auto found = m_members.find(index);
    if (found == m_members.end()) ThrowLocalizedError(u"COLLECTION_PARAMETER_NOT_FOUND");
    return found->second.parameterId;
}

CParameterBase* CStandardCollectionParameter::GetMember(std::uint32_t index) const
{
    return GetStore().GetParameter(GetMemberID(index));
}

std::vector<std::uint8_t> CStandardCollectionParameter::GetMemberData(std::uint32_t index) const
{
    const CParameterBase* const member = GetMember(index);
    if (!member || member->GetParameterKind() != ParameterKind::EPrimitive)
        ThrowLocalizedError(u"DATATYPE_NOT_SUPPORTED");
    return member->GetData();
}
