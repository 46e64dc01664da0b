// Describes parameters that have a standard value type. Derived classes can add other types.
#pragma once

#include "DeviceModel/descriptions/IParameterDescriptionBuilder.h"

#include <atomic>

class CParameterBase;

class CParameterDescriptionBuilder : public ICustomParameterDescriptionBuilder
{
public:
    Text GetParameterDescription(const IVirtualMemory& store, std::uint32_t parameter, bool isEnabled) override;
    Text GetParameterDescription(const IVirtualMemory& store, std::uint32_t parameter, DescriptionType& type) override;
    void SetMaxValueAge(std::uint32_t seconds) override { m_maxValueAge = seconds; }

    void AddCustomAttributes(const XmlNode&, CPrimitiveParameter&) override {}
    DescriptionType GetCustomDescriptionType(const CPrimitiveParameter&) const override
    {
        return DescriptionType::Other;
    }

    // Writes the description of a parameter to a ControlData element. `store` is null for a local variable of a method.
    void FillControlData(const XmlNode& controlData, CParameterBase& parameter, const IVirtualMemory* store = nullptr);

private:
    Text Describe(const IVirtualMemory& store, CParameterBase& parameter, bool isEnabled);
    DescriptionType FindDescriptionType(const IVirtualMemory& store, std::uint32_t id) const;
    void FillValue(const XmlNode& controlData, CPrimitiveParameter& parameter, const IVirtualMemory* store);

    std::atomic<std::uint32_t> m_maxValueAge = 10; // In seconds.
};

// Returns the value that the user has entered on a method's page. Throws ComError if the page does not contain a value.
Text GetResponseValue(const XmlNode& page);
