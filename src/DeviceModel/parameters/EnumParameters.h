// The 8-, 16-, 24- and 32-bit enumerations and bit fields that CParameterFactory creates.
#pragma once

#include "DeviceModel/parameters/BitEnumParameter.h"
#include "DeviceModel/parameters/EnumParameter.h"
#include "DeviceModel/parameters/NumberValueWrappers.h"

// Adds the width-dependent steps, parsing and storing, to an enumeration or bit field, while Base
// decides which values are allowed. CEnumeratedParameter::SetFromEngineeringValue() calls
// ParseValue(), then IsAllowedValue(), then StoreValue(). The c_type and Wrapper arguments must
// describe the same width, as they do in the aliases below.
template <typename Base, ValueType c_type, typename Wrapper>
class CTypedEnumParameter final : public Base
{
public:
    CTypedEnumParameter(Text name, IVirtualMemory& store, std::uint32_t id)
        : Base(c_type, std::move(name), store, id, std::make_unique<Wrapper>(store, id))
    {
    }

private:
    using Value = typename Wrapper::Value;

    // If this throws, SetFromEngineeringValue() in CEnumeratedParameter reports
    // ENUMPARAMETER_INVALID_VALUE and stores nothing.
    std::uint32_t ParseValue(std::u16string_view text) const override { return ParseNumber<Value>(text); }
    void StoreValue(std::uint32_t value) override
    {
        // The cast holds because the constructor created the value wrapper as a Wrapper. Narrowing
        // to Value is not checked here, so a default value must already fit the parameter's width.
        static_cast<Wrapper&>(this->GetValueWrapper()).Set(static_cast<Value>(value));
    }
};

using CEnum8Parameter = CTypedEnumParameter<CEnumParameter, ValueType::EEnum8, CUInt8ValueWrapper>;
using CEnum16Parameter = CTypedEnumParameter<CEnumParameter, ValueType::EEnum16, CUInt16ValueWrapper>;
using CEnum24Parameter = CTypedEnumParameter<CEnumParameter, ValueType::EEnum24, CUInt24ValueWrapper>;
using CEnum32Parameter = CTypedEnumParameter<CEnumParameter, ValueType::EEnum32, CUInt32ValueWrapper>;

using CBitEnum8Parameter = CTypedEnumParameter<CBitEnumParameter, ValueType::EBitEnum8, CUInt8ValueWrapper>;
using CBitEnum16Parameter = CTypedEnumParameter<CBitEnumParameter, ValueType::EBitEnum16, CUInt16ValueWrapper>;
using CBitEnum24Parameter = CTypedEnumParameter<CBitEnumParameter, ValueType::EBitEnum24, CUInt24ValueWrapper>;
using CBitEnum32Parameter = CTypedEnumParameter<CBitEnumParameter, ValueType::EBitEnum32, CUInt32ValueWrapper>;
