/*
 * Maps array indexes to parameters of the store. AddElement() appends to a list that FindElement()
 * searches from the newest entry back. GetParameterAtIndex() builds on that search and can go one
 * level deeper, into a collection member whose number may come from another parameter's current
 * value.
 */
#include "DeviceModel/parameters/HARTIndexArray.h"

#include "DeviceModel/LanguageError.h"
#include "DeviceModel/parameters/IVirtualMemory.h"
#include "DeviceModel/parameters/StandardCollectionParameter.h"
#include "framework/base/BaseException.h"

#include <algorithm>
#include <ranges>

CHARTIndexArray::CHARTIndexArray(Text name, IVirtualMemory& store, std::uint32_t id)
    : CReferenceParameterBase(ParameterKind::EIndexArray, std::move(name), store, id)
{
}

void CHARTIndexArray::AddElement(ArrayElement element)
{
    // A placeholder is not removed when its real element arrives. After adding index 3 with
    // parameter 0 and then index 3 with parameter 40, the list holds both, and FindElement(3)
    // returns the one for 40.
    const auto existing = FindElement(element.index);
    if (existing && existing->parameterId != 0) ThrowLocalizedError(u"COLLECTION_DUPLICATE_PARAMETER");

    const CParameterBase* const parameter = GetStore().GetParameter(element.parameterId);
    // The first element whose parameter is found sets the element size. A nonzero size from
    // SetTransmitSize() is kept.
    if (parameter && m_elementSize == 0) m_elementSize = parameter->GetTransmitSize();
    m_elements.push_back(std::move(element));
}

std::optional<ArrayElement> CHARTIndexArray::FindElement(std::uint32_t index) const
{
    const auto latestFirst = std::views::reverse(m_elements);
    const auto found = std::ranges::find(latestFirst, index, &ArrayElement::index);
    return found == latestFirst.end() ? std::nullopt : std::optional(*found);
}

CParameterBase* CHARTIndexArray::GetParameterAtIndex(std::uint32_t index) const
{
    const auto element = FindElement(index);
    CParameterBase* const parameter = element ? GetStore().GetParameter(element->parameterId) : nullptr;
    if (parameter) {
        const std::int32_t member = ResolveIndexValue(GetStore(), element->memberIndex);
        if (member == c_noIndex) return parameter;
        const auto* const collection = dynamic_cast<const CStandardCollectionParameter*>(parameter);
        if (collection) return collection->GetMember(static_cast<std::uint32_t>(member));
    }
    // Reached if the element or its parameter is missing, or if a member index is given for a
    // parameter that is not a collection.
    throw CBaseException(u"CHARTIndexArray::GetParameterAtIndex", GetLanguageText(u"COLLECTION_PARAMETER_NOT_FOUND"));
}
