// Numeric parameters whose value selects an element of a CHARTIndexArray.
#pragma once

#include "DeviceModel/parameters/IIndexParameter.h"
#include "DeviceModel/parameters/NumberParameters.h"

// Extends an unsigned number parameter with the id of the array that its value indexes. Passing
// c_type to Number replaces the plain number type, while range and storage stay those of Number.
template <typename Number, ValueType c_type>
class CIndexParameter final : public Number, public IIndexParameter
{
public:
    CIndexParameter(Text name, IVirtualMemory& store, std::uint32_t id) : Number(std::move(name), store, id, c_type) {}

    void SetIndexArrayId(std::uint32_t id) override { m_indexArrayId = id; }
    std::uint32_t GetIndexArrayId() const override { return m_indexArrayId; }

private:
    // Stays 0 until SetIndexArrayId() is called. The id is only stored, so the array need not
    // exist yet.
    std::uint32_t m_indexArrayId = 0;
};

using CIndex8Parameter = CIndexParameter<CUInt8Parameter, ValueType::EIndex8>;
using CIndex16Parameter = CIndexParameter<CUInt16Parameter, ValueType::EIndex16>;
using CIndex24Parameter = CIndexParameter<CUInt24Parameter, ValueType::EIndex24>;
using CIndex32Parameter = CIndexParameter<CUInt32Parameter, ValueType::EIndex32>;
