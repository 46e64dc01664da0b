// A kind of device, as an element <fdt:DtmDeviceType> describes it: what a DTM serves, and what the frame makes a new
// DTM from. The object is a view of that element. Copies show the same one: a change through one is seen by all, but
// only the one that made it counts as modified.
//
// Without an element every operation throws CBaseException 528.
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

// Where to find a document that comes with the device, such as its manual.
struct DtmDocumentLink
{
    DtmDocumentKind kind = DtmDocumentKind::File;
    Text label;
    Text location;
    Text parameters; // Of a program.
};

class CDeviceType final : public IPersistence
{
public:
    CDeviceType() = default; // No element yet.
    CDeviceType(std::u16string_view xml, const IDTMStatus* status);

    // Shows an element of a larger document, which must know the prefix "fdt" for selections.
    void Attach(XmlNode element, const IDTMStatus* status);
    bool HasNode() const { return static_cast<bool>(m_node); }
    XmlNode GetNode() const; // A copy.
    bool IsEqual(const CDeviceType& other) const;

    void ReadFromXML(std::u16string_view xml) override; // Finds the element anywhere in the document.
    Text WriteToXML() const override;
    bool IsDirty() const override { return m_isModified; }
    void ResetDirty() override { m_isModified = false; }

    // Texts that are missing are empty, except for the name. Numbers must be there.
    Text GetVerInfo_Name() const;
    Text GetVerInfo_Vendor() const;
    Text GetVerInfo_Version() const;
    Text GetVerInfo_Date(bool localShortDate = false) const; // As written, or as the user's locale has it.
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
    void SetDtmDevTypeIDVersion(std::int32_t version); // A negative one can be written, but not read.

    Text GetDeviceTypeInformation() const;
    Text GetDeviceTypeInformationPath() const;
    void SetDeviceTypeInformationFromString(std::u16string_view text);
    void SetDeviceTypeInformationFromFile(const std::filesystem::path& file); // Newer frames also get its path.

    // Protocols, as documents for others. Throw CBaseException 536 if there is none. A protocol that does not say
    // whether it is supported or required is required, and says so from then on.
    Text ExtractSupportedProtocols() const;
    Text ExtractRequiredProtocols();
    bool HasProtocol(std::u16string_view protocolId) const; // In any case.
    void AddBusCategory(std::u16string_view protocolId, std::u16string_view name, BusCategoryCommunication type);

    // Pictures; the path is empty if there is none. A single icon serves every state if it names none itself.
    Text GetDeviceIcon(DeviceGraphicState state) const;
    Text GetDeviceBitmap(DeviceGraphicState state) const;
    void AddDeviceIcon(DeviceGraphicState state, std::u16string_view path); // Replaces one for no state.
    void AddDeviceBitmap(DeviceGraphicState state, std::u16string_view path);

    // Language 0 is any.
    std::optional<DtmDocumentLink> GetDtmDocument(DocumentClassification classification,
                                                  std::uint32_t languageId) const;
    void AddDtmDocument(DocumentClassification classification, std::uint32_t languageId,
                        const DtmDocumentLink& document);

    Text GetCurrentDataSetFormat() const;
    void AddCurrentDataSetFormat(std::u16string_view id, std::u16string_view description);
    void AddSupportedDataSetFormat(std::u16string_view id, LevelOfSupport level, std::u16string_view description);

private:
    XmlNode Node(const SourceLocation& location) const; // Throws if there is none.
    Text GetAttribute(std::u16string_view name, const SourceLocation& location) const;
    void SetAttribute(std::u16string_view name, std::u16string_view value, const SourceLocation& location);
    Text Tag() const;

    XmlNode m_node;
    const IDTMStatus* m_status = nullptr;
    ModifiedFlag m_isModified = true;
};
