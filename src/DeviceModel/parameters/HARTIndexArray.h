// An array whose elements refer to other parameters in the same store. An element refers either directly to a parameter
// or to a member of a collection. The index of the member is either fixed or read from another parameter.
#pragma once

#include "DeviceModel/parameters/IndexReference.h"
#include "DeviceModel/parameters/ReferenceParameter.h"

#include <optional>

// An element refers to the parameter `parameterId`. If this parameter is a collection, `reference` can select one of
// its members. Otherwise `reference` must be empty.
struct ArrayElement
{
    std::uint32_t index;
    std::uint32_t parameterId;
    IndexReference memberIndex;
    Text label; // A key in the language file.
    Text help;  // A key in the language file.
};

class CHARTIndexArray final : public CReferenceParameter
{
public:
    CHARTIndexArray(Text name, IVirtualMemory& store, std::uint32_t id);

    // Throws std::runtime_error if the array already has an element with this index. Exception: an element that refers
    // to parameter 0 is only a placeholder, so the new element replaces it.
    void AddElement(ArrayElement element);
    std::uint32_t GetElementCount() const { return static_cast<std::uint32_t>(m_elements.size()); }
    const std::vector<ArrayElement>& GetElements() const { return m_elements; }
    std::optional<ArrayElement> FindElement(std::uint32_t index) const;

    // Returns the parameter that the element refers to. Throws an exception if the array has no such element, or if the
    // element refers to an unknown parameter or an unknown member of a collection. Returns null if the member exists
    // but its parameter does not.
    CParameterBase* GetParameterAtIndex(std::uint32_t index) const;

    // The size in bytes. Unless SetTransmitSize is called, this is the size of the first element that has a value.
    std::uint32_t GetTransmitSize() const override { return m_transmitSize; }
    void SetTransmitSize(std::uint32_t size) { m_transmitSize = size; }

private:
    std::vector<ArrayElement> m_elements;
    std::uint32_t m_transmitSize = 0;
};
