// What kinds of parameters and of values there are. Documents and user interfaces know their names.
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

// What kind of value a type is, whatever its size. Who treats types differently asks for this, not for their numbers.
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
    Fieldbus, // No parameter of a HART device has one.
    Other,    // Has no control, and no place in a parameter table.
};

enum class ParameterKind : std::int32_t
{
    EPrimitive = 1, // Has a value.
    EReferenceArray,
    EValueStruct,
    EReferenceStruct, // A collection of other parameters.
    EIndexArray,      // Has no name in documents.
};

ValueFamily FamilyOf(ValueType type);
Text ValueTypeName(ValueType type);
Text ParameterTypeName(ParameterKind kind);
