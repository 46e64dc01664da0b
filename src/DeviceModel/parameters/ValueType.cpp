#include "DeviceModel/parameters/ValueType.h"

#include <algorithm>
#include <iterator>

namespace {
template <typename Code>
struct Name
{
    Code code;
    std::u16string_view text;
};

constexpr Name<ValueType> c_valueTypes[] = {
    {ValueType::EUInt8, u"EUInt8"},
    {ValueType::EUInt16, u"EUInt16"},
    {ValueType::EUInt24, u"EUInt24"},
    {ValueType::EUInt32, u"EUInt32"},
    {ValueType::EUInt40, u"EUInt40"},
    {ValueType::EUInt48, u"EUInt48"},
    {ValueType::EUInt56, u"EUInt56"},
    {ValueType::EUInt64, u"EUInt64"},
    {ValueType::EInt8, u"EInt8"},
    {ValueType::EInt16, u"EInt16"},
    {ValueType::EInt24, u"EInt24"},
    {ValueType::EInt32, u"EInt32"},
    {ValueType::EInt40, u"EInt40"},
    {ValueType::EInt48, u"EInt48"},
    {ValueType::EInt56, u"EInt56"},
    {ValueType::EInt64, u"EInt64"},
    {ValueType::EIndex8, u"EIndex8"},
    {ValueType::EIndex16, u"EIndex16"},
    {ValueType::EIndex24, u"EIndex24"},
    {ValueType::EIndex32, u"EIndex32"},
    {ValueType::EFloat, u"EFloat"},
    {ValueType::EDouble, u"EDouble"},
    {ValueType::EEnum8, u"EEnum8"},
    {ValueType::EEnum16, u"EEnum16"},
    {ValueType::EEnum24, u"EEnum24"},
    {ValueType::EEnum32, u"EEnum32"},
    {ValueType::EBitEnum8, u"EBitEnum8"},
    {ValueType::EBitEnum16, u"EBitEnum16"},
    {ValueType::EBitEnum24, u"EBitEnum24"},
    {ValueType::EBitEnum32, u"EBitEnum32"},
    {ValueType::EPackedAscii, u"EPackedAscii"},
    {ValueType::EAscii, u"EAscii"},
    {ValueType::EBitString, u"EBitString"},
    {ValueType::EDate, u"EDate"},
    {ValueType::ETime, u"ETime"},
    {ValueType::EFFOctet, u"EFFOctet"},
    {ValueType::EFFVisible, u"EFFVisible"},
    {ValueType::EFFTimeValue, u"EFFTimeValue"},
    {ValueType::EFFDateAndTime, u"EFFDateAndTime"},
    {ValueType::EFFDuration, u"EFFDuration"},
    {ValueType::EFFValueArray, u"EFFValueArray"},
    {ValueType::EBoolean, u"EBoolean"},
};

constexpr Name<ParameterKind> c_parameterKinds[] = {
    {ParameterKind::EPrimitive, u"EPrimitive"},
    {ParameterKind::EReferenceArray, u"EReferenceArray"},
    {ParameterKind::EValueStruct, u"EValueStruct"},
    {ParameterKind::EReferenceStruct, u"EReferenceStruct"},
};

template <typename Code, std::size_t c_count>
Text NameOf(Code code, const Name<Code> (&names)[c_count], std::u16string_view unknown)
{
    const auto found = std::ranges::find(names, code, &Name<Code>::code);
    return Text(found == std::end(names) ? unknown : found->text);
}
} // namespace

Text ValueTypeName(ValueType type) { return NameOf(type, c_valueTypes, u"EUnknownValueType"); }
Text ParameterTypeName(ParameterKind kind) { return NameOf(kind, c_parameterKinds, u"EUnspecifiedParameterType"); }
