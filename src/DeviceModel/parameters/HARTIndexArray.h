// An array of references to other parameters in the same store. Each element refers either to a parameter or to a
// member of a collection. The index of the member is either fixed or the value of another parameter.
#pragma once

#include "DeviceModel/parameters/IndexReference.h"
#include "DeviceModel/parameters/ReferenceParameter.h"

#include <optional>

struct ArrayElement
{
    std::uint32_t index;
    std::uint32_t parameterId; // The id of a collection, or of any parameter if `reference` is empty.
    IndexReference reference;  // Selects the member of the collection.
    Text label;                // A key in the language file.
    Text help;                 // A key in the language file.
};

class CHARTIndexArray final : public CReferenceParameter
{
public:
    CHARTIndexArray(Text name, IVirtualMemory& store, std::uint32_t id);

    // Throws std::runtime_error if the index is already in use, unless the existing element refers to parameter 0. In
    // this case, the new element replaces the existing element.
    void AddElement(ArrayElement element);
    std::uint32_t GetElementCount() const { return static_cast<std::uint32_t>(m_elements.size()); }
    const std::vector<ArrayElement>& GetElements() const { return m_elements; }
    std::optional<ArrayElement> FindElement(std::uint32_t index) const;

    // Returns the parameter that the element refers to. Throws CBaseException if the element or its parameter does not
    // exist. If the element refers to a member of a collection, see also CStandardCollectionParameter::GetMember.
    CParameterBase* GetParameterAtIndex(std::uint32_t index) const;

    // Returns the size of the first element that has a value, unless SetTransmitSize has set another size.
    std::uint32_t GetTransmitSize() const override { return m_transmitSize; }
    void SetTransmitSize(std::uint32_t size) { m_transmitSize = size; }

private:
    std::vector<ArrayElement> m_elements;
    std::uint32_t m_transmitSize = 0;
};
