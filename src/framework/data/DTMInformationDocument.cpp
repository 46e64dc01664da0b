#include "framework/data/DTMInformationDocument.h"

#include "common/Conversions.h"
#include "framework/IDTMStatus.h"
#include "framework/base/BaseException.h"
#include "framework/base/NamespaceManager.h"
#include "framework/base/XMLUtilities.h"

// Keep the name CDTMInformationDocumentImpl in log entries, because users search their logs for it.

static std::uint32_t GetNumber(const XmlDocument& document, std::u16string_view path)
{
    return CConversions::to_ulong(CXMLUtilities::GetNodeValue(document, path));
}

FdtVersion CDTMInformationDocument::GetFrameFdtVersion() const
{
    if (!m_dtmStatus) throw CBaseException(u"CDTMInformationDocumentImpl::SetDTMStatus", BaseErrorCode::NotInitialized);
    return m_dtmStatus->GetFdtVersion();
}

void CDTMInformationDocument::SetFdtVersion(const SchemaVersion& version)
try {
    const auto set = [this](std::u16string_view name, std::uint32_t number) {
        CXMLUtilities::SetAttributeValue(m_document, u"//FDTVersion", name, CConversions::uint_to_string(number));
    };
    const bool isOlderFrame = GetFrameFdtVersion() == FdtVersion::V1_2;
    set(u"major", version.major);
    set(u"minor", version.minor);
    if (isOlderFrame) return;
    set(u"release", version.release);
    set(u"build", version.build);
} catch (...) {
    RethrowException(u"CDTMInformationDocumentImpl::SetFdtVersion");
}

SchemaVersion CDTMInformationDocument::GetFdtVersion() const
try {
    SchemaVersion version;
    version.major = GetNumber(m_document, u"//FDTVersion/@major");
    version.minor = GetNumber(m_document, u"//FDTVersion/@minor");
    if (GetFrameFdtVersion() == FdtVersion::V1_2) return version;
    version.release = GetNumber(m_document, u"//FDTVersion/@release");
    version.build = GetNumber(m_document, u"//FDTVersion/@build");
    return version;
} catch (...) {
    RethrowException(u"CDTMInformationDocumentImpl::GetFdtVersion");
}

void CDTMInformationDocument::SetVersionInformation(std::u16string_view name, std::u16string_view vendor,
                                                    std::u16string_view version, std::u16string_view date)
try {
    const std::pair<std::u16string_view, std::u16string_view> attributes[] = {
        {u"name", name}, {u"vendor", vendor}, {u"version", version}, {u"date", date}};
    for (const auto& [attribute, value] : attributes)
        CXMLUtilities::SetAttributeValue(m_document, u"//DtmInfo/fdt:VersionInformation", attribute, value);
} catch (...) {
    RethrowException(u"CDTMInformationDocumentImpl::SetVersionInformation");
}

void CDTMInformationDocument::AddSchemaPath(std::u16string_view protocolId, std::u16string_view path)
try {
    const auto newElement = [this](std::u16string_view name) {
        return XmlNode::CreateElement(name, m_document.RootElement().NamespaceUri());
    };
    XmlNode paths = m_document.SelectOne(u"//DtmSchemaPaths");
    if (!paths) {
        const XmlNode information = m_document.SelectOne(u"//DtmInfo");
        if (!information)
            throw CBaseException(u"CDTMInformationDocumentImpl::AddSchemaPath", BaseErrorCode::InvalidXml);
        constexpr std::u16string_view c_before[] = {u"FDTVersion", u"VersionInformation"};
        paths = newElement(u"DtmSchemaPaths");
        CXMLUtilities::AddChildNodeAfter(information, paths, c_before);
    }
    const XmlNode entry = newElement(u"DtmSchemaPath");
    entry.SetAttribute(u"fdt:busCategory", protocolId, c_fdtDataTypesNamespace);
    entry.SetAttribute(u"fdt:path", path, c_fdtDataTypesNamespace);
    CXMLUtilities::AddChildNode(paths, entry, CXMLUtilities::Place::First);
} catch (...) {
    RethrowException(u"CDTMInformationDocumentImpl::AddSchemaPath");
}

void CDTMInformationDocument::AddDeviceType(const CDeviceType& deviceType)
try {
    CXMLUtilities::InsertNode(m_document, u"//DtmDeviceTypes", deviceType.GetNode());
} catch (...) {
    RethrowException(u"CDTMInformationDocumentImpl::AddDeviceType");
}

std::size_t CDTMInformationDocument::GetDeviceTypeCount() const
try {
    return m_document.Select(u"//fdt:DtmDeviceType").size();
} catch (...) {
    RethrowException(u"CDTMInformationDocumentImpl::GetDeviceTypeCount");
}

std::optional<CDeviceType> CDTMInformationDocument::GetDeviceType(std::size_t index) const
try {
    const std::vector<XmlNode> elements = m_document.Select(u"//DtmDeviceTypes/fdt:DtmDeviceType");
    if (index >= elements.size()) return std::nullopt;
    CDeviceType deviceType;
    deviceType.Attach(elements[index], m_dtmStatus);
    return deviceType;
} catch (...) {
    RethrowException(u"CDTMInformationDocumentImpl::GetDeviceType");
}

bool CDTMInformationDocument::ContainsDeviceType(const CDeviceType& deviceType) const
{
    for (std::size_t i = 0; const std::optional<CDeviceType> each = GetDeviceType(i); ++i) {
        if (each->GetDtmDevTypeID() == deviceType.GetDtmDevTypeID() &&
            each->GetVerInfo_Name() == deviceType.GetVerInfo_Name())
            return true;
    }
    return false;
}

Text CDTMInformationDocument::GetXML() const
{
    if (!m_document) throw CBaseException(u"CDTMInformationDocumentImpl::GetXML", BaseErrorCode::NotInitialized);
    return m_document.ToXml();
}

std::unique_ptr<CDTMInformationDocument> CreateDTMInformationDocument()
{
    return std::make_unique<CDTMInformationDocument>();
}
