// What a DTM says about itself: its version, and the device types that it serves.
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
    void SetDTMStatus(const IDTMStatus* status) { m_status = status; } // Needed for the version of FDT.

    // Release and build are there only for frames of FDT 1.2.1.
    void SetFdtVersion(const SchemaVersion& version);
    SchemaVersion GetFdtVersion() const;

    void SetVersionInformation(std::u16string_view name, std::u16string_view vendor, std::u16string_view version,
                               std::u16string_view date);
    void AddSchemaPath(std::u16string_view protocolId, std::u16string_view path); // Before those that are there.

    void AddDeviceType(const CDeviceType& deviceType); // A copy.
    std::size_t GetDeviceTypeCount() const;
    std::optional<CDeviceType> GetDeviceType(std::size_t index) const; // In place: changes go into this document.
    bool ContainsDeviceType(const CDeviceType& deviceType) const;      // One of the same id and name.

    Text GetXML() const; // Throws CBaseException 528 without a document.

private:
    FdtVersion FrameVersion() const;

    const IDTMStatus* m_status = nullptr;
};

std::unique_ptr<CDTMInformationDocument> CreateDTMInformationDocument();
