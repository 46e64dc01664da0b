// A type of device that a DTM supports. The frame selects a device type when it creates a new DTM.
//
// The data is stored in an <fdt:DtmDeviceType> XML element, which all copies of a CDeviceType share. A change through
// one copy is visible in the others, but IsDirty returns true only for the copy that made the change.
//
// Functions that need the element throw CBaseException (NotInitialized) if there is none.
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
    Text programArguments; // The command-line arguments of a program.
};

class CDeviceType final : public IPersistence
{
public:
    CDeviceType() = default; // There is no element until Attach or ReadFromXML is called.
    CDeviceType(std::u16string_view xml, const IDTMStatus* status);

    // Uses `element` without copying it. Its document must have been loaded with GetFdtNamespaces, because this class
    // uses the prefix "fdt" in its XPath expressions.
    void Attach(XmlNode element, const IDTMStatus* status);
    bool HasNode() const { return static_cast<bool>(m_node); }
    XmlNode GetNode() const; // Returns a copy of the element.
    bool IsEqual(const CDeviceType& other) const;

    void ReadFromXML(std::u16string_view xml) override; // Uses the first <fdt:DtmDeviceType> in the document.
    Text WriteToXML() const override;
    bool IsDirty() const override { return m_isModified; }
    void ResetDirty() override { m_isModified = false; }

    // If an attribute is missing, GetVerInfo_Name and the getters that return a number throw an exception. All other
    // getters return an empty string.
    Text GetVerInfo_Name() const;
    Text GetVerInfo_Vendor() const;
    Text GetVerInfo_Version() const;

    // If `localShortDate` is true, returns the date in the short format of the user's locale.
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
    void SetDtmDevTypeIDVersion(std::int32_t version); // If negative, GetDtmDevTypeIDVersion throws.

    Text GetDeviceTypeInformation() const;
    Text GetDeviceTypeInformationPath() const;
    void SetDeviceTypeInformationFromString(std::u16string_view text);

    // Stores the content of the file and, unless the frame uses FDT 1.2, its path. If the file cannot be read, just
    // logs an error.
    void SetDeviceTypeInformationFromFile(const std::filesystem::path& file);

    // Returns an XML document that lists the protocols marked as supported. Throws CBaseException (NoProtocols) if
    // there are none.
    Text ExtractSupportedProtocols() const;

    // Does the same for the required protocols, but first marks all unmarked protocols as required.
    Text ExtractRequiredProtocols();

    bool HasProtocol(std::u16string_view protocolId) const; // Case-insensitive.
    void AddBusCategory(std::u16string_view protocolId, std::u16string_view name, BusCategoryCommunication type);

    // Both functions return the path of a picture of the device, or an empty string if there is no picture for `state`.
    // If there is only one icon and it has no state, it is used for all states.
    Text GetDeviceIcon(DeviceGraphicState state) const;
    Text GetDeviceBitmap(DeviceGraphicState state) const;

    // Adds an icon. If `state` is None, replaces the existing icon without a state.
    void AddDeviceIcon(DeviceGraphicState state, std::u16string_view path);

    void AddDeviceBitmap(DeviceGraphicState state, std::u16string_view path);

    // If `languageId` is 0, GetDtmDocument searches all languages, and AddDtmDocument does not store a language.
    // GetDtmDocument returns nullopt if it does not find a document.
    std::optional<DtmDocumentLink> GetDtmDocument(DocumentClassification classification,
                                                  std::uint32_t languageId) const;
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

    XmlNode m_node;
    const IDTMStatus* m_dtmStatus = nullptr;
    ModifiedFlag m_isModified = true;
};
