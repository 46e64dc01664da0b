// An array whose elements refer to other parameters in the same store.
#pragma once

#include "DeviceModel/parameters/IndexReference.h"
#include "DeviceModel/parameters/ReferenceParameterBase.h"

#include <optional>

// An element of a CHARTIndexArray. Refers to a parameter, or to one member of a collection.
struct ArrayElement
{
    std::uint32_t index;
    std::uint32_t parameterId;
    IndexReference memberIndex; // Selects a collection member. Must be empty if `parameterId` is not a collection.
    Text labelKey;
    Text helpKey;
};

class CHARTIndexArray final : public CReferenceParameterBase
{
public:
    CHARTIndexArray(Text name, IVirtualMemory& store, std::uint32_t id);

    // Throws std::runtime_error if the array already has an element with the same index, unless the existing element is
    // a placeholder (parameter id 0).
    void AddElement(ArrayElement element);
    std::uint32_t GetElementCount() const { return static_cast<std::uint32_t>(m_elements.size()); }
    const std::vector<ArrayElement>& GetElements() const { return m_elements; }
    std::optional<ArrayElement> FindElement(std::uint32_t index) const;

    // Returns the parameter or collection member that the array element with this index refers to. Returns null if the
    // collection member is not in the store. Throws an exception if the array element does not exist or its reference
    // is invalid.
    CParameterBase* GetParameterAtIndex(std::uint32_t index) const;

    // The size of one element in bytes.
    std::uint32_t GetTransmitSize() const override { return m_elementSize; }
    void SetTransmitSize(std::uint32_t elementSize) { m_elementSize = elementSize; }

private:
    std::vector<ArrayElement> m_elements;
    std::uint32_t m_elementSize = 0;
};
