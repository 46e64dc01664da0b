// Reads product names, device types and file paths from the branding file. Logs errors instead of throwing exceptions.
#pragma once

#include "platform/Xml.h"

#include <filesystem>
#include <optional>

class CBrandingManager
{
public:
    // `file` and the paths in it can be relative to `libraryFolder`.
    bool Initialize(const std::filesystem::path& libraryFolder, std::u16string_view file) noexcept;

    std::optional<Text> GetUserData(std::u16string_view element, std::u16string_view attribute) const noexcept;

    // Returns a copy of the <FDT> element that describes the DTM, including all supported device types.
    XmlNode GetDTMInformation() const noexcept;
    XmlNode GetDeviceIdentInformation(std::u16string_view deviceType, std::u16string_view protocolId) const noexcept;

    std::filesystem::path GetAboutFilePath() const noexcept;
    std::filesystem::path GetCompanyLogoPath() const noexcept;
    std::filesystem::path GetDeviceIconPath(std::u16string_view deviceType) const noexcept;
    std::filesystem::path GetDevicePicturePath(std::u16string_view deviceType) const noexcept;

    // If `deviceType` is empty, returns the path of the first large picture in the branding file.
    std::filesystem::path GetLargeDevicePicturePath(std::u16string_view deviceType) const noexcept;

private:
    // In `xpath`, "{}" is replaced with `deviceType`.
    std::filesystem::path GetPathFromElement(std::u16string_view xpath,
                                             std::u16string_view deviceType = {}) const noexcept;

    std::filesystem::path m_installationFolder;
    XmlDocument m_brandingFile; // Null until a branding file is loaded.
};
