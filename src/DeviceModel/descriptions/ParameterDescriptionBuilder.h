// Describes parameters with a standard value type, such as numbers, strings and enumerations. Derived classes can add
// device-specific types.
#pragma once

#include "DeviceModel/descriptions/IParameterDescriptionBuilder.h"

#include <atomic>

class CParameterBase;

class CParameterDescriptionBuilder : public ICustomParameterDescriptionBuilder
{
public:
    Text GetParameterDescription(const IVirtualMemory& store, std::uint32_t parameterId, bool isEnabled) override;
    Text GetParameterDescription(const IVirtualMemory& store, std::uint32_t parameterId,
                                 ParameterControlType& type) override;
    void SetMaxValueAge(std::uint32_t seconds) override { m_maxValueAgeInSeconds = seconds; }

    void AddCustomAttributes(const XmlNode&, CPrimitiveParameter&) override {}
    ParameterControlType GetCustomDescriptionType(const CPrimitiveParameter&) const override
    {
        return ParameterControlType::Other;
    }

    // Writes a parameter's description to `controlData`. `store` is null for local variables of device methods.
    void FillControlData(const XmlNode& controlData, CParameterBase& parameter, const IVirtualMemory* store = nullptr);

private:
    Text CreateControlDataXml(const IVirtualMemory& store, CParameterBase& parameter, bool isEnabled);
    ParameterControlType DetermineDescriptionType(const IVirtualMemory& store, std::uint32_t id) const;
    void WriteValueAttributes(const XmlNode& controlData, CPrimitiveParameter& parameter, const IVirtualMemory* store);

    std::atomic<std::uint32_t> m_maxValueAgeInSeconds = 10;
};

// Returns the value that the user entered on `page`, which was shown by a device method. Throws ComError if `page` does
// not contain a value.
Text GetResponseValue(const XmlNode& page);
