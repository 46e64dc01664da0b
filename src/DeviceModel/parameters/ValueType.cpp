#include "DeviceModel/parameters/ValueType.h"

#include <algorithm>
#include <iterator>

namespace {
struct Type
{
    ValueType code;
    std::u16string_view name;
    ValueFamily family;
};

constexpr Type c_valueTypes[] = {
    {ValueType::EUInt8, u"EUInt8", ValueFamily::Unsigned},
    {ValueType::EUInt16, u"EUInt16", ValueFamily::Unsigned},
    {ValueType::EUInt24, u"EUInt24", ValueFamily::Unsigned},
    {ValueType::EUInt32, u"EUInt32", ValueFamily::Unsigned},
    {ValueType::EUInt40, u"EUInt40", ValueFamily::Other},
    {ValueType::EUInt48, u"EUInt48", ValueFamily::Other},
    {ValueType::EUInt56, u"EUInt56", ValueFamily::Other},
    {ValueType::EUInt64, u"EUInt64", ValueFamily::Other},
    {ValueType::EInt8, u"EInt8", ValueFamily::Signed},
    {ValueType::EInt16, u"EInt16", ValueFamily::Signed},
    {ValueType::EInt24, u"EInt24", ValueFamily::Signed},
    {ValueType::EInt32, u"EInt32", ValueFamily::Signed},
    {ValueType::EInt40, u"EInt40", ValueFamily::Other},
    {ValueType::EInt48, u"EInt48", ValueFamily::Other},
    {ValueType::EInt56, u"EInt56", ValueFamily::Other},
    {ValueType::EInt64, u"EInt64", ValueFamily::Other},
    {ValueType::EIndex8, u"EIndex8", ValueFamily::Index},
    {ValueType::EIndex16, u"EIndex16", ValueFamily::Index},
    {ValueType::EIndex24, u"EIndex24", ValueFamily::Index},
    {ValueType::EIndex32, u"EIndex32", ValueFamily::Index},
    {ValueType::EFloat, u"EFloat", ValueFamily::Real},
    {ValueType::EDouble, u"EDouble", ValueFamily::Real},
    {ValueType::EEnum8, u"EEnum8", ValueFamily::Enumeration},
    {ValueType::EEnum16, u"EEnum16", ValueFamily::Enumeration},
    {ValueType::EEnum24, u"EEnum24", ValueFamily::Enumeration},
    {ValueType::EEnum32, u"EEnum32", ValueFamily::Enumeration},
    {ValueType::EBitEnum8, u"EBitEnum8", ValueFamily::BitEnumeration},
    {ValueType::EBitEnum16, u"EBitEnum16", ValueFamily::BitEnumeration},
    {ValueType::EBitEnum24, u"EBitEnum24", ValueFamily::BitEnumeration},
    {ValueType::EBitEnum32, u"EBitEnum32", ValueFamily::BitEnumeration},
    {ValueType::EPackedAscii, u"EPackedAscii", ValueFamily::String},
    {ValueType::EAscii, u"EAscii", ValueFamily::String},
    {ValueType::EBitString, u"EBitString", ValueFamily::String},
    {ValueType::EDate, u"EDate", ValueFamily::Date},
    {ValueType::ETime, u"ETime", ValueFamily::Time},
    {ValueType::EFFOctet, u"EFFOctet", ValueFamily::Fieldbus},
    {ValueType::EFFVisible, u"EFFVisible", ValueFamily::Fieldbus},
    {ValueType::EFFTimeValue, u"EFFTimeValue", ValueFamily::Fieldbus},
    {ValueType::EFFDateAndTime, u"EFFDateAndTime", ValueFamily::Fieldbus},
    {ValueType::EFFDuration, u"EFFDuration", ValueFamily::Fieldbus},
    {ValueType::EFFValueArray, u"EFFValueArray", ValueFamily::Other},
    {ValueType::EBoolean, u"EBoolean", ValueFamily::Other},
};

constexpr struct Kind
{
    ParameterKind code;
    std::u16string_view name;
} c_parameterKinds[] = {
    {ParameterKind::EPrimitive, u"EPrimitive"},
    {ParameterKind::EReferenceArray, u"EReferenceArray"},
    {ParameterKind::EValueStruct, u"EValueStruct"},
    {ParameterKind::EReferenceStruct, u"EReferenceStruct"},
};

template <typename Row, std::size_t c_count, typename Code>
const Row* Find(const Row (&rows)[c_count], Code code)
{
    const auto found = std::ranges::find(rows, code, &Row::code);
    return found == std::end(rows) ? nullptr : found;
}
} // namespace

ValueFamily GetValueFamily(ValueType type)
{
    const Type* const row = Find(c_valueTypes, type);
    return row ? row->family : ValueFamily::Other;
}

Text ValueTypeName(ValueType type)
{
    const Type* const row = Find(c_valueTypes, type);
    return Text(row ? row->name : u"EUnknownValueType");
}

Text ParameterTypeName(ParameterKind kind)
{
    const Kind* const row = Find(c_parameterKinds, kind);
    return Text(row ? row->name : u"EUnspecifiedParameterType");
}
