// Describes parameters for the user interfaces. Thread-safe, and never throws.
#pragma once

#include "platform/Xml.h"

#include <cstdint>

class CPrimitiveParameter;
class IVirtualMemory;

enum class ParameterControlType : std::int32_t
{
    Number,
    String,
    Choice,
    Bits,
    Other,   // Unknown parameters, arrays of references to other parameters, and device-specific types.
    NoValue, // For collections, which have no value of their own.
    DateOrTime,
};

class IParameterDescriptionBuilder
{
public:
    virtual ~IParameterDescriptionBuilder() = default;

    // Returns a ControlData XML document that describes the parameter. If an error occurs, the document is empty.
    virtual Text GetParameterDescription(const IVirtualMemory& store, std::uint32_t parameterId, bool isEnabled) = 0;

    // In the online store, values that the device sent more than `seconds` ago are shown as unavailable.
    virtual void SetMaxValueAge(std::uint32_t seconds) = 0;
};

// To describe device-specific value types, derive a class and override AddCustomAttributes and
// GetCustomDescriptionType.
class ICustomParameterDescriptionBuilder : public IParameterDescriptionBuilder
{
public:
    using IParameterDescriptionBuilder::GetParameterDescription;
    virtual Text GetParameterDescription(const IVirtualMemory& store, std::uint32_t parameterId,
                                         ParameterControlType& type) = 0;

    virtual void AddCustomAttributes(const XmlNode& controlData, CPrimitiveParameter& parameter) = 0;
    virtual ParameterControlType GetCustomDescriptionType(const CPrimitiveParameter& parameter) const = 0;
};
