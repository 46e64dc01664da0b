#include "framework/data/DeviceType.h"

#include "common/Conversions.h"
#include "framework/IDTMStatus.h"
#include "framework/base/BaseException.h"
#include "framework/base/Logger.h"
#include "framework/base/XMLComparer.h"
#include "framework/base/XMLLoader.h"
#include "framework/base/XMLUtilities.h"
#include "platform/Files.h"

#include <algorithm>

namespace {
// The child elements of an <fdt:DtmDeviceType> element, in the order that the schema requires.
constexpr std::u16string_view c_childElements[] = {u"VersionInformation", u"SupportedLanguages", u"BusCategories",
                                                   u"DeviceIcon",         u"DtmDocuments",       u"DeviceBitmap",
                                                   u"ClassificationIds",  u"DataSetFormats"};

// The XML element and attribute names for one kind of DtmDocumentLink.
struct DocumentElement
{
    std::u16string_view name;
    std::u16string_view locationAttribute; // The attribute that stores DtmDocumentLink::location.
};

// Indexed by DtmDocumentKind.
constexpr DocumentElement c_documentElements[] = {
    {u"fdt:DocumentFile", u"file"}, {u"fdt:DocumentUrl", u"url"}, {u"fdt:DocumentExe", u"file"}};

XmlNode CreateFdtElement(std::u16string_view name)
{
    return XmlNode::CreateElement(Text(u"fdt:").append(name), c_fdtDataTypesNamespace);
}

XmlNode InsertAsFirstChild(const XmlNode& parent, const XmlNode& child)
{
    return parent.InsertBefore(child, parent.FirstChild());
}

// Inserts a child element at the position that the schema requires.
XmlNode AddChild(const XmlNode& deviceType, std::u16string_view name)
{
    XmlNode child = CreateFdtElement(name);
    CXMLUtilities::AddChildNodeAfter(deviceType, child,
                                     {std::begin(c_childElements), std::ranges::find(c_childElements, name)});
    return child;
}

XmlNode FindOrAddChild(const XmlNode& deviceType, std::u16string_view name)
{
    // Search only direct children, because device type variants can contain elements with the same name.
    if (XmlNode child = deviceType.SelectOne(Text(u"fdt:").append(name))) return child;
    return AddChild(deviceType, name);
}

XmlNode CreateCommunicationTypeEntry(BusCategoryCommunication type)
{
    XmlNode entry = CreateFdtElement(u"CommunicationTypeEntry");
    entry.SetAttribute(u"communicationType", CommunicationTypeToText(type));
    return entry;
}

Text BuildProtocolsDocument(const std::vector<XmlNode>& busCategories, const SourceLocation& location)
{
    if (busCategories.empty()) throw CBaseException(location, BaseErrorCode::NoProtocols);
    Text xml = u"<?xml version='1.0'?><FDT xmlns='x-schema:DTMProtocolsSchema.xml' "
               u"xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><fdt:BusCategories>";
    for (const XmlNode& busCategory : busCategories)
        xml += busCategory.ToXml();
    return xml + u"</fdt:BusCategories></FDT>";
}

Text GetGraphicState(const XmlNode& picture)
{
    return CXMLUtilities::GetAttributeValue(picture, {}, u"deviceGraphicState");
}

Text FindPicturePath(const std::vector<XmlNode>& pictures, DeviceGraphicState state)
{
    const auto found = std::ranges::find(pictures, DeviceGraphicStateToText(state), GetGraphicState);
    return found == pictures.end() ? Text() : CXMLUtilities::GetAttributeValue(*found, {}, u"path");
}
} // namespace

CDeviceType::CDeviceType(std::u16string_view xml, const IDTMStatus* status) : m_dtmStatus(status)
{
    ReadFromXML(xml);
    m_isModified = true;
}

void CDeviceType::Attach(XmlNode element, const IDTMStatus* status)
{
    m_node = std::move(element);
    m_dtmStatus = status;
    m_isModified = false;
}

XmlNode CDeviceType::GetNodeOrThrow(const SourceLocation& location) const
{
    if (!m_node) throw CBaseException(location, BaseErrorCode::NotInitialized);
    return m_node;
}

Text CDeviceType::GetDTMTag() const { return m_dtmStatus ? m_dtmStatus->GetTag() : Text(); }

XmlNode CDeviceType::GetNode() const { return GetNodeOrThrow(u"CDeviceType::GetNode").Clone(); }

bool CDeviceType::IsEqual(const CDeviceType& other) const { return CXMLComparer::Compare(m_node, other.m_node); }

void CDeviceType::ReadFromXML(std::u16string_view xml)
try {
    GetLogger().Log(LogLevel::LibraryTrace, GetDTMTag(), u"CDeviceType::ReadFromXML", {});
    const XmlDocument document = GetXMLLoader().LoadFromString(xml, false, GetFdtNamespaces());
    XmlNode node = document.SelectOne(u"//fdt:DtmDeviceType");
    if (!node) throw CBaseException(u"CDeviceType::ReadFromXML", BaseErrorCode::InvalidXml, xml);
    m_node = std::move(node);
    m_isModified = false;
} catch (...) {
    RethrowException(u"CDeviceType::ReadFromXML");
}

Text CDeviceType::WriteToXML() const { return GetNodeOrThrow(u"CDeviceType::WriteToXML").ToXml(); }

Text CDeviceType::GetVerInfo_Name() const
{
    return CXMLUtilities::GetNodeValue(GetNodeOrThrow(u"CDeviceType::GetVerInfo_Name"), u"fdt:VersionInformation/@name",
                                       true);
}

Text CDeviceType::GetVerInfo_Vendor() const
{
    return CXMLUtilities::GetNodeValue(GetNodeOrThrow(u"CDeviceType::GetVerInfo_Vendor"),
                                       u"fdt:VersionInformation/@vendor");
}

Text CDeviceType::GetVerInfo_Version() const
{
    return CXMLUtilities::GetNodeValue(GetNodeOrThrow(u"CDeviceType::GetVerInfo_Version"),
                                       u"fdt:VersionInformation/@version");
}

Text CDeviceType::GetVerInfo_Date(bool localShortDate) const
{
    const XmlNode date = GetNodeOrThrow(u"CDeviceType::GetVerInfo_Date").SelectOne(u"fdt:VersionInformation/@date");
    if (!date) return {};
    return localShortDate ? VariantToText(VariantFromText(VT_DATE, date.InnerText())) : date.InnerText();
}

void CDeviceType::SetVersionInfo(std::u16string_view name, std::u16string_view vendor, std::u16string_view version,
                                 std::u16string_view date)
{
    const XmlNode information = FindOrAddChild(GetNodeOrThrow(u"CDeviceType::SetVersionInfo"), u"VersionInformation");
    information.SetAttribute(u"name", name);
    information.SetAttribute(u"vendor", vendor);
    information.SetAttribute(u"version", version);
    information.SetAttribute(u"date", date);
    m_isModified = true;
}

Text CDeviceType::GetAttribute(std::u16string_view name, const SourceLocation& location) const
{
    return GetNodeOrThrow(location).AttributeValue(name).value_or(Text());
}

void CDeviceType::SetAttribute(std::u16string_view name, std::u16string_view value, const SourceLocation& location)
{
    GetNodeOrThrow(location).SetAttribute(name, value);
    m_isModified = true;
}

std::uint32_t CDeviceType::GetManufacturerId() const
{
    return CConversions::to_ulong(GetAttribute(u"manufacturerId", u"CDeviceType::GetManufacturerId"));
}

std::uint32_t CDeviceType::GetDeviceTypeId() const
{
    return CConversions::to_ulong(GetAttribute(u"deviceTypeId", u"CDeviceType::GetDeviceTypeId"));
}

void CDeviceType::SetDeviceTypeId(std::uint32_t id)
{
    SetAttribute(u"deviceTypeId", CConversions::ulong_to_string(id), u"CDeviceType::SetDeviceTypeId");
}

Text CDeviceType::GetSubDeviceType() const { return GetAttribute(u"subDeviceType", u"CDeviceType::GetSubDeviceType"); }

void CDeviceType::SetSubDeviceType(std::u16string_view text)
{
    SetAttribute(u"subDeviceType", text, u"CDeviceType::SetSubDeviceType");
}

Text CDeviceType::GetDtmDevTypeID() const { return GetAttribute(u"dtmDevTypeID", u"CDeviceType::GetDtmDevTypeID"); }

void CDeviceType::SetDtmDevTypeID(std::u16string_view id)
{
    SetAttribute(u"dtmDevTypeID", id, u"CDeviceType::SetDtmDevTypeID");
}

std::uint32_t CDeviceType::GetDtmDevTypeIDVersion() const
{
    return CConversions::to_ulong(GetAttribute(u"dtmDevTypeIDVersion", u"CDeviceType::GetDtmDevTypeIDVersion"));
}

void CDeviceType::SetDtmDevTypeIDVersion(std::int32_t version)
{
    SetAttribute(u"dtmDevTypeIDVersion", CConversions::int_to_string(version), u"CDeviceType::SetDtmDevTypeIDVersion");
}

Text CDeviceType::GetDeviceTypeInformation() const
{
    return GetAttribute(u"deviceTypeInformation", u"CDeviceType::GetDeviceTypeInformation");
}

Text CDeviceType::GetDeviceTypeInformationPath() const
{
    return GetAttribute(u"deviceTypeInformationPath", u"CDeviceType::GetDeviceTypeInformationPath");
}

void CDeviceType::SetDeviceTypeInformationFromString(std::u16string_view text)
{
    SetAttribute(u"deviceTypeInformation", text, u"CDeviceType::SetDeviceTypeInformationFromString");
}

void CDeviceType::SetDeviceTypeInformationFromFile(const std::filesystem::path& file)
{
    constexpr auto here = u"CDeviceType::SetDeviceTypeInformationFromFile";
    GetNodeOrThrow(here);
    std::error_code error;
    const std::vector<std::uint8_t> content = Files::Read(file, error);
    if (error) {
        const CBaseException missing(here, BaseErrorCode::MissingFile);
        GetLogger().Log(LogLevel::Error, GetDTMTag(), here, missing.GetErrorText());
        return;
    }
    if (!content.empty()) {
        const Text text = FromUtf8({reinterpret_cast<const char*>(content.data()), content.size()});
        SetAttribute(u"deviceTypeInformation", text, here);
    }
    // The FDT 1.2 schema has no attribute for the path.
    if (m_dtmStatus && m_dtmStatus->GetFdtVersion() != FdtVersion::V1_2)
        SetAttribute(u"deviceTypeInformationPath", Files::ToText(file), here);
}

Text CDeviceType::ExtractSupportedProtocols() const
{
    constexpr auto here = u"CDeviceType::ExtractSupportedProtocols";
    return BuildProtocolsDocument(
        GetNodeOrThrow(here).Select(u".//fdt:BusCategory[fdt:CommunicationTypeEntry/@communicationType='supported']"),
        here);
}

Text CDeviceType::ExtractRequiredProtocols()
{
    constexpr auto here = u"CDeviceType::ExtractRequiredProtocols";
    const XmlNode node = GetNodeOrThrow(here);
    std::vector<XmlNode> required =
        node.Select(u".//fdt:BusCategory[fdt:CommunicationTypeEntry/@communicationType='required']");
    for (const XmlNode& untyped : node.Select(u".//fdt:BusCategory[not(fdt:CommunicationTypeEntry)]")) {
        InsertAsFirstChild(untyped, CreateCommunicationTypeEntry(BusCategoryCommunication::Required));
        required.push_back(untyped);
    }
    Text xml = BuildProtocolsDocument(required, here);
    GetXMLLoader().Validate(u"CDeviceType::ExtractRequiredProtocols", xml, true);
    return xml;
}

bool CDeviceType::HasProtocol(std::u16string_view protocolId) const
{
    const std::vector<XmlNode> protocols =
        GetNodeOrThrow(u"CDeviceType::HasProtocol").Select(u".//fdt:BusCategory/@busCategory");
    return std::ranges::any_of(
        protocols, [&](const XmlNode& protocol) { return EqualsIgnoringCase(protocol.InnerText(), protocolId); });
}

void CDeviceType::AddBusCategory(std::u16string_view protocolId, std::u16string_view name,
                                 BusCategoryCommunication type)
{
    const XmlNode categories = FindOrAddChild(GetNodeOrThrow(u"CDeviceType::AddBusCategory"), u"BusCategories");
    const XmlNode category = CreateFdtElement(u"BusCategory");
    category.SetAttribute(u"busCategory", protocolId);
    if (!name.empty()) category.SetAttribute(u"busCategoryName", name);
    for (const auto each : {BusCategoryCommunication::Required, BusCategoryCommunication::Supported})
        if (type == each || type == BusCategoryCommunication::Both)
            InsertAsFirstChild(category, CreateCommunicationTypeEntry(each));
    InsertAsFirstChild(categories, category);
    m_isModified = true;
}

Text CDeviceType::GetDeviceIcon(DeviceGraphicState state) const
{
    const std::vector<XmlNode> icons = GetNodeOrThrow(u"CDeviceType::GetDeviceIcon").Select(u".//fdt:DeviceIcon");
    const bool isForAllStates = icons.size() == 1 && GetGraphicState(icons.front()).empty();
    return FindPicturePath(icons, isForAllStates ? DeviceGraphicState::None : state);
}

Text CDeviceType::GetDeviceBitmap(DeviceGraphicState state) const
{
    return FindPicturePath(GetNodeOrThrow(u"CDeviceType::GetDeviceBitmap").Select(u".//fdt:DeviceBitmap"), state);
}

void CDeviceType::AddDeviceIcon(DeviceGraphicState state, std::u16string_view path)
{
    const XmlNode node = GetNodeOrThrow(u"CDeviceType::AddDeviceIcon");
    XmlNode icon;
    if (state == DeviceGraphicState::None) icon = node.SelectOne(u".//fdt:DeviceIcon[not(@deviceGraphicState)]");
    if (!icon) icon = AddChild(node, u"DeviceIcon");
    if (state != DeviceGraphicState::None) icon.SetAttribute(u"deviceGraphicState", DeviceGraphicStateToText(state));
    icon.SetAttribute(u"path", path);
    m_isModified = true;
}

void CDeviceType::AddDeviceBitmap(DeviceGraphicState state, std::u16string_view path)
{
    const XmlNode bitmap = AddChild(GetNodeOrThrow(u"CDeviceType::AddDeviceBitmap"), u"DeviceBitmap");
    bitmap.SetAttribute(u"deviceGraphicState", DeviceGraphicStateToText(state));
    bitmap.SetAttribute(u"path", path);
    m_isModified = true;
}

std::optional<DtmDocumentLink> CDeviceType::GetDtmDocument(DocumentClassification classification,
                                                           std::uint32_t languageId) const
{
    const XmlNode node = GetNodeOrThrow(u"CDeviceType::GetDtmDocument");
    const Text classificationText = DocumentClassificationToText(classification);
    // Ignore `languageId` if it is 0 (any language), or if no document specifies a language. Otherwise, search only for
    // documents in this language.
    const bool hasLanguages = CXMLUtilities::HasNode(node, u".//fdt:DtmDocument[@documentLanguageId]");
    const XmlNode document =
        languageId != 0 && hasLanguages
            ? node.SelectOne(u".//fdt:DtmDocument[@documentClassification={} and @documentLanguageId={}]",
                             {classificationText, CConversions::ulong_to_string(languageId)})
            : node.SelectOne(u".//fdt:DtmDocument[@documentClassification={}]", {classificationText});
    if (!document) return std::nullopt;

    for (std::size_t kind = 0; kind < std::size(c_documentElements); ++kind) {
        const XmlNode link = document.SelectOne(c_documentElements[kind].name);
        if (!link) continue;
        const auto attribute = [](const XmlNode& element, std::u16string_view name) {
            return element.AttributeValue(name).value_or(Text());
        };
        return DtmDocumentLink{static_cast<DtmDocumentKind>(kind), attribute(document, u"label"),
                               attribute(link, c_documentElements[kind].locationAttribute),
                               attribute(link, u"parameters")};
    }
    return std::nullopt;
}

void CDeviceType::AddDtmDocument(DocumentClassification classification, std::uint32_t languageId,
                                 const DtmDocumentLink& document)
{
    constexpr auto here = u"CDeviceType::AddDtmDocument";
    const XmlNode node = GetNodeOrThrow(here);
    const auto kind = static_cast<std::size_t>(document.kind);
    if (kind >= std::size(c_documentElements)) throw CBaseException(here, BaseErrorCode::InvalidArgument);

    const XmlNode entry = CreateFdtElement(u"DtmDocument");
    entry.SetAttribute(u"label", document.label);
    entry.SetAttribute(u"documentClassification", DocumentClassificationToText(classification));
    if (languageId != 0) entry.SetAttribute(u"documentLanguageId", CConversions::ulong_to_string(languageId));
    const XmlNode link = entry.Append(XmlNode::CreateElement(c_documentElements[kind].name, c_fdtDataTypesNamespace));
    link.SetAttribute(c_documentElements[kind].locationAttribute, document.location);
    if (document.kind == DtmDocumentKind::Program) link.SetAttribute(u"parameters", document.programArguments);

    InsertAsFirstChild(FindOrAddChild(node, u"DtmDocuments"), entry);
    m_isModified = true;
}

Text CDeviceType::GetCurrentDataSetFormat() const
{
    return CXMLUtilities::GetNodeValue(GetNodeOrThrow(u"CDeviceType::GetCurrentDataSetFormat"),
                                       u".//fdt:DataSetFormats/fdt:Current/@dataSetID");
}

void CDeviceType::AddCurrentDataSetFormat(std::u16string_view id, std::u16string_view description)
{
    const XmlNode formats = FindOrAddChild(GetNodeOrThrow(u"CDeviceType::AddCurrentDataSetFormat"), u"DataSetFormats");
    XmlNode current = formats.SelectOne(u"fdt:Current");
    const bool isNew = !current;
    if (isNew) current = InsertAsFirstChild(formats, CreateFdtElement(u"Current"));
    current.SetAttribute(u"dataSetID", id);
    if (!isNew || !description.empty()) current.SetAttribute(u"description", description);
    m_isModified = true;
}

void CDeviceType::AddSupportedDataSetFormat(std::u16string_view id, LevelOfSupport level,
                                            std::u16string_view description)
{
    constexpr auto here = u"CDeviceType::AddSupportedDataSetFormat";
    const XmlNode formats = GetNodeOrThrow(here).SelectOne(u".//fdt:DataSetFormats");
    if (!formats) {
        GetLogger().Log(LogLevel::Error, GetDTMTag(), here,
                        u"You should call CDeviceType::AddCurrentDataSetFormat first.");
        return;
    }
    const XmlNode supported = formats.Append(CreateFdtElement(u"Supported"));
    supported.SetAttribute(u"dataSetID", id);
    supported.SetAttribute(u"levelOfSupport", LevelOfSupportToText(level));
    supported.SetAttribute(u"description", description);
    m_isModified = true;
}
