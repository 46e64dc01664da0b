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
    // Call this function before SetFdtVersion() and GetFdtVersion(). They use `status` to find out which FDT version
    // the frame application supports.
    void SetDTMStatus(const IDTMStatus* status) { m_dtmStatus = status; }

    // For FDT 1.2 frame applications, SetFdtVersion() and GetFdtVersion() only use the major and minor version.
    void SetFdtVersion(const SchemaVersion& version);
    SchemaVersion GetFdtVersion() const;

    void SetVersionInformation(std::u16string_view name, std::u16string_view vendor, std::u16string_view version,
                               std::u16string_view date);

    // Adds the path of a protocol's XML schemas.
    void AddSchemaPath(std::u16string_view protocolId, std::u16string_view path);

    void AddDeviceType(const CDeviceType& deviceType); // Adds a copy.
    std::size_t GetDeviceTypeCount() const;

    // Returns nullopt if `index` is out of range. The returned device type remains part of this document, so changing
    // the device type also changes the document.
    std::optional<CDeviceType> GetDeviceType(std::size_t index) const;

    // Device types are the same if their id and name match.
    bool ContainsDeviceType(const CDeviceType& deviceType) const;

    Text GetXML() const; // Throws CBaseException (NotInitialized) if there is no document.

private:
    FdtVersion GetFrameFdtVersion() const;

    const IDTMStatus* m_dtmStatus = nullptr;
};

std::unique_ptr<CDTMInformationDocument> CreateDTMInformationDocument();
