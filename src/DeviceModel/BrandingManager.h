// What makes one product of the DTM: its name and version, the device types that it serves, pictures, and the files
// that come with it. All of that stands in one file beside the library.
//
// Nothing throws. What is missing is logged, and the answer is empty.
#pragma once

#include "platform/Xml.h"

#include <filesystem>
#include <optional>

class CBrandingManager
{
public:
    // Relative paths, this one and those in the file, lie below `libraryFolder`. False if it is no branding file.
    bool Initialize(const std::filesystem::path& libraryFolder, std::u16string_view file) noexcept;

    // An attribute of an element below <UserData>. Nothing if it is missing.
    std::optional<Text> GetUserData(std::u16string_view element, std::u16string_view attribute) const noexcept;

    XmlNode GetDTMInformation() const noexcept; // A new document element <FDT> with all device types.
    XmlNode GetDeviceIdentInformation(std::u16string_view deviceType, std::u16string_view protocolId) const noexcept;

    std::filesystem::path GetAboutFilePath() const noexcept;
    std::filesystem::path GetCompanyLogoPath() const noexcept;
    std::filesystem::path GetDeviceIconPath(std::u16string_view deviceType) const noexcept;
    std::filesystem::path GetDevicePicturePath(std::u16string_view deviceType) const noexcept;
    std::filesystem::path GetLargeDevicePicturePath(std::u16string_view deviceType) const noexcept; // Empty: any.

private:
    // The file that an element names; `value` is the one that its path leaves open.
    std::filesystem::path GetPath(std::u16string_view element, std::u16string_view value = {}) const noexcept;

    std::filesystem::path m_libraryFolder;
    XmlDocument m_document; // Null without a file.
};
