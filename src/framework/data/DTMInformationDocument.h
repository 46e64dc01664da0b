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
    // Must be called before SetFdtVersion and GetFdtVersion, which depend on the FDT version of the frame.
    void SetDTMStatus(const IDTMStatus* status) { m_status = status; }

    // If the frame uses FDT 1.2, only the major and minor version are written and read.
    void SetFdtVersion(const SchemaVersion& version);
    SchemaVersion GetFdtVersion() const;

    void SetVersionInformation(std::u16string_view name, std::u16string_view vendor, std::u16string_view version,
                               std::u16string_view date);

    // Adds the path of the XML schemas for a protocol. The new path precedes all existing paths.
    void AddSchemaPath(std::u16string_view protocolId, std::u16string_view path);

    void AddDeviceType(const CDeviceType& deviceType); // Adds a copy.
    std::size_t GetDeviceTypeCount() const;

    // Returns nullopt if `index` is out of range. The returned object is not a copy: if you change the object, you also
    // change this document.
    std::optional<CDeviceType> GetDeviceType(std::size_t index) const;

    bool ContainsDeviceType(const CDeviceType& deviceType) const; // Compares only the id and the name.

    Text GetXML() const; // Throws CBaseException (NotInitialized) if there is no document.

private:
    FdtVersion GetFrameFdtVersion() const;

    const IDTMStatus* m_status = nullptr;
};

std::unique_ptr<CDTMInformationDocument> CreateDTMInformationDocument();
