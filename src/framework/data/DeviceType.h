// A device type that a DTM supports. Copies of a CDeviceType share their data, so changing one copy changes them all.
#pragma once

#include "framework/base/FdtEnumerations.h"
#include "framework/base/ModifiedFlag.h"
#include "framework/data/IPersistence.h"
#include "platform/Xml.h"

#include <filesystem>
#include <optional>

class IDTMStatus;
class SourceLocation;

enum class DtmDocumentKind : std::int32_t
{
    File,
    Url,
    Program
};

// A link to a document about the device, for example its manual.
struct DtmDocumentLink
{
    DtmDocumentKind kind = DtmDocumentKind::File;
    Text label;
    Text location;
    Text programArguments; // The command-line arguments if `kind` is Program.
};

class CDeviceType final : public IPersistence
{
public:
    // Call Attach() or ReadFromXML() before using the object.
    CDeviceType() = default;

    CDeviceType(std::u16string_view xml, const IDTMStatus* status);

    // Later changes to this object also change `element`. The document that contains `element` must have been loaded
    // with the namespaces from GetFdtNamespaces().
    void Attach(XmlNode element, const IDTMStatus* status);
    bool HasNode() const { return static_cast<bool>(m_node); }
    XmlNode GetNode() const; // Returns a copy of the element.
    bool IsEqual(const CDeviceType& other) const;

    void ReadFromXML(std::u16string_view xml) override;
    Text WriteToXML() const override;

    // Copies of this object share their data, but each copy has its own "modified" flag.
    bool IsDirty() const override { return m_isModified; }
    void ResetDirty() override { m_isModified = false; }

    // GetVerInfo_Name() and the numeric getters throw an exception if the value is missing.
    Text GetVerInfo_Name() const;
    Text GetVerInfo_Vendor() const;
    Text GetVerInfo_Version() const;
    Text GetVerInfo_Date(bool localShortDate = false) const;

    void SetVersionInfo(std::u16string_view name, std::u16string_view vendor, std::u16string_view version,
                        std::u16string_view date);

    std::uint32_t GetManufacturerId() const;
    std::uint32_t GetDeviceTypeId() const;
    void SetDeviceTypeId(std::uint32_t id);
    Text GetSubDeviceType() const;
    void SetSubDeviceType(std::u16string_view text);
    Text GetDtmDevTypeID() const;
    void SetDtmDevTypeID(std::u16string_view id);
    std::uint32_t GetDtmDevTypeIDVersion() const;

    // `version` must not be negative. A negative version is stored without an error, but GetDtmDevTypeIDVersion() then
    // throws an exception.
    void SetDtmDevTypeIDVersion(std::int32_t version);

    Text GetDeviceTypeInformation() const;
    Text GetDeviceTypeInformationPath() const;
    void SetDeviceTypeInformationFromString(std::u16string_view text);

    // If `file` cannot be read, logs an error and changes nothing.
    void SetDeviceTypeInformationFromFile(const std::filesystem::path& file);

    // These functions return an XML list of protocols, or throw CBaseException (NoProtocols) if there are none.
    // A protocol without a "required" or "supported" mark counts as required. ExtractRequiredProtocols() adds the
    // missing mark to this object.
    Text ExtractSupportedProtocols() const;
    Text ExtractRequiredProtocols();

    bool HasProtocol(std::u16string_view protocolId) const;
    void AddBusCategory(std::u16string_view protocolId, std::u16string_view name, BusCategoryCommunication type);

    // These functions return a path, or an empty string if there is no picture for `state`. If the only icon is for
    // DeviceGraphicState::None, GetDeviceIcon() returns that icon for every state.
    Text GetDeviceIcon(DeviceGraphicState state) const;
    Text GetDeviceBitmap(DeviceGraphicState state) const;

    void AddDeviceIcon(DeviceGraphicState state, std::u16string_view path);
    void AddDeviceBitmap(DeviceGraphicState state, std::u16string_view path);

    // Set `languageId` to 0 to search all languages.
    std::optional<DtmDocumentLink> GetDtmDocument(DocumentClassification classification,
                                                  std::uint32_t languageId) const;

    // Set `languageId` to 0 for a language-neutral document.
    void AddDtmDocument(DocumentClassification classification, std::uint32_t languageId,
                        const DtmDocumentLink& document);

    Text GetCurrentDataSetFormat() const;
    void AddCurrentDataSetFormat(std::u16string_view id, std::u16string_view description);
    void AddSupportedDataSetFormat(std::u16string_view id, LevelOfSupport level, std::u16string_view description);

private:
    XmlNode GetNodeOrThrow(const SourceLocation& location) const;
    Text GetAttribute(std::u16string_view name, const SourceLocation& location) const;
    void SetAttribute(std::u16string_view name, std::u16string_view value, const SourceLocation& location);
    Text GetDTMTag() const;

    XmlNode m_node; // Shared with all copies of this object.
    const IDTMStatus* m_dtmStatus = nullptr;
    ModifiedFlag m_isModified = true;
};
