// The types of parameters and values. The type names are sent to the user interfaces, so they must not change.
#pragma once

#include "platform/Text.h"

#include <cstdint>

enum class ValueType : std::int32_t
{
    EUInt8 = 10,
    EUInt16,
    EUInt24,
    EUInt32,
    EUInt40,
    EUInt48,
    EUInt56,
    EUInt64,
    EInt8 = 18,
    EInt16,
    EInt24,
    EInt32,
    EInt40,
    EInt48,
    EInt56,
    EInt64,
    EIndex8 = 40,
    EIndex16,
    EIndex24,
    EIndex32,
    EFloat = 50,
    EDouble,
    EEnum8 = 60,
    EEnum16,
    EEnum24,
    EEnum32,
    EBitEnum8 = 70,
    EBitEnum16,
    EBitEnum24,
    EBitEnum32,
    EPackedAscii = 80,
    EAscii,
    EBitString,
    EDate = 90,
    ETime,
    EFFOctet = 100,
    EFFVisible,
    EFFTimeValue,
    EFFDateAndTime,
    EFFDuration,
    EFFValueArray,
    EBoolean = 110,
};

// The kind of a value, regardless of its size. To distinguish between kinds of values, use GetValueFamily instead of
// comparing the numbers of ValueType.
enum class ValueFamily
{
    Unsigned,
    Signed,
    Index,
    Real,
    Enumeration,
    BitEnumeration,
    String,
    Date,
    Time,
    Fieldbus, // Not used by HART devices.
    Other,    // Has no control in the user interfaces and is not allowed in a parameter table.
};

enum class ParameterKind : std::int32_t
{
    EPrimitive = 1, // Has a value.
    EReferenceArray,
    EValueStruct,
    EReferenceStruct, // A collection of other parameters.
    EIndexArray,      // ParameterTypeName has no name for this type.
};

ValueFamily GetValueFamily(ValueType type);
Text ValueTypeName(ValueType type);
Text ParameterTypeName(ParameterKind kind);
