// Describes a DTM to the frame application: the DTM's version and the device types that it supports.
#pragma once

#include "framework/base/SchemaVersion.h"
#include "framework/data/DTMDocument.h"
#include "framework/data/DeviceType.h"

#include <cstddef>
#include <memory>
#include <optional>

class CDTMInformationDocument final : public CDTMDocument
{
public:
    // Must be called before SetFdtVersion() and GetFdtVersion().
    void SetDTMStatus(const IDTMStatus* status) { m_dtmStatus = status; }

    // If the frame application uses FDT 1.2, SetFdtVersion() stores only the major and minor version, and
    // GetFdtVersion() returns 0 for the release and build numbers.
    void SetFdtVersion(const SchemaVersion& version);
    SchemaVersion GetFdtVersion() const;

    void SetVersionInformation(std::u16string_view name, std::u16string_view vendor, std::u16string_view version,
                               std::u16string_view date);

    void AddSchemaPath(std::u16string_view protocolId, std::u16string_view path);
    void AddDeviceType(const CDeviceType& deviceType); // Adds a copy.
    std::size_t GetDeviceTypeCount() const;

    // Changing the returned device type also changes this document.
    std::optional<CDeviceType> GetDeviceType(std::size_t index) const;

    // Compares only the id and the name.
    bool ContainsDeviceType(const CDeviceType& deviceType) const;

    Text GetXML() const; // Throws CBaseException (NotInitialized) if there is no document.

private:
    FdtVersion GetFrameFdtVersion() const;

    const IDTMStatus* m_dtmStatus = nullptr;
};

std::unique_ptr<CDTMInformationDocument> CreateDTMInformationDocument();
