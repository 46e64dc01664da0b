// Describes a parameter for the user interfaces. The description is a ControlData XML document, which contains
// everything that a control needs to show and edit the parameter: label, value, unit, range, choices and so on.
//
// If the parameter does not exist, or after an error, the document is empty. Thread-safe. No function throws.
#pragma once

#include "platform/Xml.h"

#include <cstdint>

class CPrimitiveParameter;
class IVirtualMemory;

// The type of control that a parameter needs.
enum class DescriptionType : std::int32_t
{
    Number,
    String,
    Choice,
    Bits,
    Other,   // A device-specific value type. Also returned if the parameter does not exist.
    NoValue, // The parameter has no value of its own, or its type is not known.
    DateOrTime,
};

class IParameterDescriptionBuilder
{
public:
    virtual ~IParameterDescriptionBuilder() = default;

    virtual Text GetParameterDescription(const IVirtualMemory& store, std::uint32_t parameter, bool isEnabled) = 0;

    // If a device value is older than `seconds`, it is described as not available.
    virtual void SetMaxValueAge(std::uint32_t seconds) = 0;
};

// Also supports device-specific value types. Derived classes describe such types by overriding AddCustomAttributes and
// GetCustomDescriptionType.
class ICustomParameterDescriptionBuilder : public IParameterDescriptionBuilder
{
public:
    using IParameterDescriptionBuilder::GetParameterDescription;
    virtual Text GetParameterDescription(const IVirtualMemory& store, std::uint32_t parameter,
                                         DescriptionType& type) = 0;

    // Called for parameters with a device-specific value type.
    virtual void AddCustomAttributes(const XmlNode& controlData, CPrimitiveParameter& parameter) = 0;
    virtual DescriptionType GetCustomDescriptionType(const CPrimitiveParameter& parameter) const = 0;
};
