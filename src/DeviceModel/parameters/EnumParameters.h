// The enumerations and bit enumerations of all widths.
#pragma once

#include "DeviceModel/parameters/BitEnumParameter.h"
#include "DeviceModel/parameters/EnumParameter.h"
#include "DeviceModel/parameters/NumberValueWrappers.h"

template <typename Family, ValueType c_type, typename Wrapper>
class CEnumParameterOf final : public Family
{
public:
    CEnumParameterOf(Text name, IVirtualMemory& store, std::uint32_t id)
        : Family(c_type, std::move(name), store, id, std::make_unique<Wrapper>(store, id))
    {
    }

private:
    using Value = typename Wrapper::Value;

    std::uint32_t Parse(std::u16string_view text) const override { return ParseNumber<Value>(text); }
    void Store(std::uint32_t value) override
    {
        static_cast<Wrapper&>(this->GetValueWrapper()).Set(static_cast<Value>(value));
    }
};

using CEnum8Parameter = CEnumParameterOf<CEnumParameter, ValueType::EEnum8, CUInt8ValueWrapper>;
using CEnum16Parameter = CEnumParameterOf<CEnumParameter, ValueType::EEnum16, CUInt16ValueWrapper>;
using CEnum24Parameter = CEnumParameterOf<CEnumParameter, ValueType::EEnum24, CUInt24ValueWrapper>;
using CEnum32Parameter = CEnumParameterOf<CEnumParameter, ValueType::EEnum32, CUInt32ValueWrapper>;

using CBitEnum8Parameter = CEnumParameterOf<CBitEnumParameter, ValueType::EBitEnum8, CUInt8ValueWrapper>;
using CBitEnum16Parameter = CEnumParameterOf<CBitEnumParameter, ValueType::EBitEnum16, CUInt16ValueWrapper>;
using CBitEnum24Parameter = CEnumParameterOf<CBitEnumParameter, ValueType::EBitEnum24, CUInt24ValueWrapper>;
using CBitEnum32Parameter = CEnumParameterOf<CBitEnumParameter, ValueType::EBitEnum32, CUInt32ValueWrapper>;
