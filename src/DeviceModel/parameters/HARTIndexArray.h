// Elements by an index value. Each names a collection and the member that counts, most often through an index that is
// the value of another parameter.
#pragma once

#include "DeviceModel/parameters/IndexReference.h"
#include "DeviceModel/parameters/ReferenceParameter.h"

#include <optional>

struct ArrayElement
{
    std::uint32_t index;
    std::uint32_t parameterId; // A collection, or any parameter if the reference chooses nothing.
    IndexReference reference;
    Text label; // Both are keys of the language file.
    Text help;
};

class CHARTIndexArray final : public CReferenceParameter
{
public:
    CHARTIndexArray(Text name, IVirtualMemory& store, std::uint32_t id);

    // A taken index throws. An element for parameter 0 leaves its index free for another one, which then counts.
    void AddElement(ArrayElement element);
    std::uint32_t GetElementCount() const { return static_cast<std::uint32_t>(m_elements.size()); }
    const std::vector<ArrayElement>& GetElements() const { return m_elements; }
    std::optional<ArrayElement> FindElement(std::uint32_t index) const;

    // Throws CBaseException if there is no such element or parameter.
    CParameterBase* GetParameterAtIndex(std::uint32_t index) const;

    // That of the first element with a value, unless it is set.
    std::uint32_t GetTransmitSize() const override { return m_transmitSize; }
    void SetTransmitSize(std::uint32_t size) { m_transmitSize = size; }

private:
    std::vector<ArrayElement> m_elements;
    std::uint32_t m_transmitSize = 0;
};
