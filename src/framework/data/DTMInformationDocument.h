// The document in which a DTM describes itself to the frame: its version and the device types that it supports.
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
    // Call this first. SetFdtVersion() and GetFdtVersion() use `status` to check which FDT version the frame supports.
    void SetDTMStatus(const IDTMStatus* status) { m_dtmStatus = status; }

    // For an FDT 1.2 frame, both functions ignore everything after the minor version.
    void SetFdtVersion(const SchemaVersion& version);
    SchemaVersion GetFdtVersion() const;

    void SetVersionInformation(std::u16string_view name, std::u16string_view vendor, std::u16string_view version,
                               std::u16string_view date);

    // Adds the path of a protocol's XML schemas.
    void AddSchemaPath(std::u16string_view protocolId, std::u16string_view path);

    void AddDeviceType(const CDeviceType& deviceType); // Adds a copy.
    std::size_t GetDeviceTypeCount() const;

    // Returns nullopt if `index` is out of range. If you change the returned object, this document changes, too.
    std::optional<CDeviceType> GetDeviceType(std::size_t index) const;

    bool ContainsDeviceType(const CDeviceType& deviceType) const; // Compares the id and the name.

    Text GetXML() const; // Throws CBaseException (NotInitialized) if there is no document.

private:
    FdtVersion GetFrameFdtVersion() const;

    const IDTMStatus* m_dtmStatus = nullptr;
};

std::unique_ptr<CDTMInformationDocument> CreateDTMInformationDocument();
