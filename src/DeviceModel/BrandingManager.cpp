/*
 * Answers questions about the DTM's branding with XPath queries on one XML document that
 * Initialize() loads and keeps. Until that has succeeded, the queries return empty results.
 * Exceptions are caught and logged in each method, so callers see a failure only as a null node,
 * an empty path or a missing value. The path getters all go through GetPathFromElement(), which
 * resolves what it finds against the folder given to Initialize().
 */
#include "DeviceModel/BrandingManager.h"

#include "framework/base/BaseException.h"
#include "framework/base/XMLLoader.h"
#include "framework/base/XMLUtilities.h"
#include "platform/Files.h"

#include <utility>

// The result tells whether a document is held, not whether this call loaded it: after an earlier
// success, a failed call leaves the old document in place and still returns true.
bool CBrandingManager::Initialize(const std::filesystem::path& libraryFolder, std::u16string_view file) noexcept
{
    try {
        m_installationFolder = libraryFolder;
        XmlDocument document = GetXMLLoader().LoadFromFile(Files::Resolve(file, libraryFolder), false);
        // A file with another root element is dropped, so the queries below can rely on
        // /DTMBrandingData.
        if (document.SelectOne(u"/DTMBrandingData")) m_brandingFile = std::move(document);
    } catch (...) {
        LogException({});
    }
    return static_cast<bool>(m_brandingFile);
}

std::optional<Text> CBrandingManager::GetUserData(std::u16string_view element,
                                                  std::u16string_view attribute) const noexcept
try {
    // A missing document and a missing <UserData> element both end as a null node, so one check
    // covers both.
    const XmlNode data = m_brandingFile ? m_brandingFile.SelectOne(u"/DTMBrandingData/UserData") : XmlNode();
    if (!data) return std::nullopt;
    return CXMLUtilities::GetAttributeValue(data, element, attribute, true);
} catch (...) {
    LogException({});
    return std::nullopt;
}

XmlNode CBrandingManager::GetDTMInformation() const noexcept
{
    // Declared outside the `try` block so that a partly filled result survives an exception and
    // can be returned.
    XmlNode information;
    try {
        const XmlNode source =
            m_brandingFile ? m_brandingFile.SelectOne(u"/DTMBrandingData/DTMInformationXML/FDT") : XmlNode();
        if (!source) return {};
        // The copy receives the additions below. The loaded document stays unchanged, so repeated
        // calls do not pile up device types.
        information = source.Clone();
        XmlNode deviceTypes = information.SelectOne(u"./DtmInfo/DtmDeviceTypes");
        // The description may lack the list of device types. An empty one is then created in the
        // DTM information namespace, so the loop has a place to append to.
        if (!deviceTypes)
            deviceTypes = information.SelectOne(u"./DtmInfo")
                              .Append(XmlNode::CreateElement(u"DtmDeviceTypes", u"x-schema:DTMInformationSchema.xml"));
        // Each device type is cloned as well, which leaves the original in the branding file.
        for (const XmlNode& supported : m_brandingFile.Select(u"//SupportedDeviceTypes/DeviceType"))
            deviceTypes.Append(supported.SelectOne(u"./DeviceTypeInfoXML/fdt:DtmDeviceType").Clone());
    } catch (...) { // Keep the device types that were read before the error.
        LogException({});
    }
    return information;
}

XmlNode CBrandingManager::GetDeviceIdentInformation(std::u16string_view deviceType,
                                                    std::u16string_view protocolId) const noexcept
try {
    if (!m_brandingFile) return {};
    // The placeholders are filled from left to right: the first "{}" gets the device type, the
    // second the protocol ID.
    return m_brandingFile.SelectOne(u"/DTMBrandingData/SupportedDeviceTypes/DeviceType[@name={}]"
                                    u"/DTMDeviceIdentInfoXML[@protocolId={}]/FDT",
                                    {deviceType, protocolId});
} catch (...) {
    LogException({});
    return {};
}

std::filesystem::path CBrandingManager::GetPathFromElement(std::u16string_view xpath,
                                                           std::u16string_view deviceType) const noexcept
try {
    if (!m_brandingFile) return {};
    // The device type is passed on only if the XPath has a place for it.
    // "/DTMBrandingData/AboutFile" has none, so it is searched for as it stands.
    const bool hasPlaceholder = xpath.find(u"{}") != std::u16string_view::npos;
    const XmlNode node =
        hasPlaceholder ? m_brandingFile.SelectOne(xpath, {deviceType}) : m_brandingFile.SelectOne(xpath);
    // This exception does not leave the method. The handler below logs it, with the XPath that
    // found nothing, and the caller gets an empty path.
    if (!node) throw CBaseException(u"CBrandingManager::GetPath", BaseErrorCode::InvalidXPath, xpath);
    return Files::Resolve(CXMLUtilities::GetAttributeValue(node, {}, u"path", true), m_installationFolder);
} catch (...) {
    LogException({});
    return {};
}

std::filesystem::path CBrandingManager::GetAboutFilePath() const noexcept
{
    return GetPathFromElement(u"/DTMBrandingData/AboutFile");
}

std::filesystem::path CBrandingManager::GetCompanyLogoPath() const noexcept
{
    return GetPathFromElement(u"/DTMBrandingData/CompanyLogo");
}

// The name must match a <DeviceType> entry. For an unknown one the lookup is logged as an error
// and the path is empty.
std::filesystem::path CBrandingManager::GetDeviceIconPath(std::u16string_view deviceType) const noexcept
{
    return GetPathFromElement(u"/DTMBrandingData/SupportedDeviceTypes/DeviceType[@name={}]/DeviceIcon", deviceType);
}

std::filesystem::path CBrandingManager::GetDevicePicturePath(std::u16string_view deviceType) const noexcept
{
    return GetPathFromElement(u"/DTMBrandingData/SupportedDeviceTypes/DeviceType[@name={}]/DevicePicture", deviceType);
}

std::filesystem::path CBrandingManager::GetLargeDevicePicturePath(std::u16string_view deviceType) const noexcept
{
    // This XPath has no placeholder and searches the whole document, because an empty name would
    // not select a device type by the query below.
    if (deviceType.empty()) return GetPathFromElement(u"//LargeDevicePicture");
    return GetPathFromElement(u"/DTMBrandingData/SupportedDeviceTypes/DeviceType[@name={}]/LargeDevicePicture",
                              deviceType);
}
