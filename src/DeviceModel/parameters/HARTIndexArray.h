// An array whose elements refer to other parameters in the same store, or to members of collections.
#pragma once

#include "DeviceModel/parameters/IndexReference.h"
#include "DeviceModel/parameters/ReferenceParameterBase.h"

#include <optional>

// Refers to the parameter `parameterId`. If that parameter is a collection, `memberIndex` can select one of its
// members. Otherwise, `memberIndex` must be empty.
struct ArrayElement
{
    std::uint32_t index;
    std::uint32_t parameterId;
    IndexReference memberIndex;
    Text labelKey; // A key in the language file.
    Text helpKey;  // A key in the language file.
};

class CHARTIndexArray final : public CReferenceParameterBase
{
public:
    CHARTIndexArray(Text name, IVirtualMemory& store, std::uint32_t id);

    // Throws std::runtime_error if the index is already in use, unless the old element is a placeholder with the
    // parameter id 0.
    void AddElement(ArrayElement element);
    std::uint32_t GetElementCount() const { return static_cast<std::uint32_t>(m_elements.size()); }
    const std::vector<ArrayElement>& GetElements() const { return m_elements; }
    std::optional<ArrayElement> FindElement(std::uint32_t index) const;

    // Returns the parameter or collection member that the element refers to. Throws an exception if it does not exist,
    // but returns null if a collection member refers to an unknown parameter.
    CParameterBase* GetParameterAtIndex(std::uint32_t index) const;

    // The size of one element in bytes. AddElement initializes it from the first element that has a value.
    std::uint32_t GetTransmitSize() const override { return m_elementSize; }
    void SetTransmitSize(std::uint32_t elementSize) { m_elementSize = elementSize; }

private:
    std::vector<ArrayElement> m_elements;
    std::uint32_t m_elementSize = 0;
};
