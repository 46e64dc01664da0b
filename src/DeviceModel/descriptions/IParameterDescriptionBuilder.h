// Writes the ControlData document of a parameter: all that a control needs to show and edit it. Any thread may ask;
// nothing throws. After a failure, and for a parameter without a value, the document is an empty one.
#pragma once

#include "platform/Xml.h"

#include <cstdint>

class CPrimitiveParameter;
class IVirtualMemory;

// The kind of control that a parameter needs.
enum class DescriptionType : std::int32_t
{
    Number,
    String,
    Choice,
    Bits,
    Other,   // Or there is no such parameter.
    NoValue, // Or nobody can tell.
    DateOrTime,
};

class IParameterDescriptionBuilder
{
public:
    virtual ~IParameterDescriptionBuilder() = default;

    virtual Text GetParameterDescription(const IVirtualMemory& store, std::uint32_t parameter, bool isEnabled) = 0;

    // In the online store an older value counts as not available.
    virtual void SetMaxValueAge(std::uint32_t seconds) = 0;
};

// One that can describe types of values of its own.
class ICustomParameterDescriptionBuilder : public IParameterDescriptionBuilder
{
public:
    using IParameterDescriptionBuilder::GetParameterDescription;
    virtual Text GetParameterDescription(const IVirtualMemory& store, std::uint32_t parameter,
                                         DescriptionType& type) = 0;

    // For values that are neither numbers nor texts, choices, bits, dates or times.
    virtual void AddCustomAttributes(const XmlNode& controlData, CPrimitiveParameter& parameter) = 0;
    virtual DescriptionType GetCustomDescriptionType(const CPrimitiveParameter& parameter) const = 0;
};
