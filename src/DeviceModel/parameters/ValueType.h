// Enumerations for the kinds of parameters and the data types of their values.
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
    EFFOctet = 100, // "FF" stands for Foundation Fieldbus.
    EFFVisible,
    EFFTimeValue,
    EFFDateAndTime,
    EFFDuration,
    EFFValueArray,
    EBoolean = 110,
};

// The kind of a value, regardless of its size: EInt8 and EInt32 are both Signed.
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
    Other,    // Not shown in the user interfaces.
};

enum class ParameterKind : std::int32_t
{
    EPrimitive = 1, // Has a value.
    EReferenceArray,
    EValueStruct,
    EReferenceStruct, // A collection of references to other parameters.
    EIndexArray,
};

ValueFamily GetValueFamily(ValueType type);

// Do not change the names that these functions return, because the user interfaces rely on them.
Text ValueTypeName(ValueType type);
Text ParameterTypeName(ParameterKind kind); // Returns "EUnspecifiedParameterType" for EIndexArray.
