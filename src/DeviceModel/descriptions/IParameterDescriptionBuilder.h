// Creates the ControlData document of a parameter. It contains everything that a control needs to show and edit the
// parameter. If the parameter has no value, or after an error, the document is empty. Thread-safe. No function throws.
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
    Other,   // Also used if the parameter does not exist.
    NoValue, // Also used if the description builder cannot determine the type.
    DateOrTime,
};

class IParameterDescriptionBuilder
{
public:
    virtual ~IParameterDescriptionBuilder() = default;

    virtual Text GetParameterDescription(const IVirtualMemory& store, std::uint32_t parameter, bool isEnabled) = 0;

    // Values in the online store that are older than `seconds` are described as not available.
    virtual void SetMaxValueAge(std::uint32_t seconds) = 0;
};

// A description builder that can be extended with device-specific value types.
class ICustomParameterDescriptionBuilder : public IParameterDescriptionBuilder
{
public:
    using IParameterDescriptionBuilder::GetParameterDescription;
    virtual Text GetParameterDescription(const IVirtualMemory& store, std::uint32_t parameter,
                                         DescriptionType& type) = 0;

    // Called for parameters whose values are not numbers, strings, choices, bits, dates or times.
    virtual void AddCustomAttributes(const XmlNode& controlData, CPrimitiveParameter& parameter) = 0;
    virtual DescriptionType GetCustomDescriptionType(const CPrimitiveParameter& parameter) const = 0;
};
