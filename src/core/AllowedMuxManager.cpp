#include "core/AllowedMuxManager.h"

#include "common/Conversions.h"
#include "core/Configurator.h"
#include "framework/base/BaseException.h"
#include "framework/base/XMLLoader.h"
#include "framework/base/XMLUtilities.h"

#include <algorithm>

namespace {

constexpr struct
{
    std::u16string_view name;
    MuxModel model;
} c_models[] = {
    {u"KX20", MuxModel::KX20},       {u"KX10", MuxModel::KX10}, {u"RV90", MuxModel::RV90},
    {u"KX21/22", MuxModel::KX21_22}, {u"KX24", MuxModel::KX24},
};

MuxModel FindModel(std::u16string_view name)
{
    for (const auto& known : c_models) {
        if (known.name == name) return known.model;
    }
    return MuxModel::Unknown;
}

AllowedDeviceEntry ReadDevice(const XmlNode& device)
{
    return {CConversions::to_uchar(CXMLUtilities::GetAttributeValue(device, u"", u"manufacturerId")),
            CConversions::to_uchar(CXMLUtilities::GetAttributeValue(device, u"", u"deviceTypeId")),
            FindModel(CXMLUtilities::GetAttributeValue(device, u"", u"deviceType"))};
}

} // namespace

void CAllowedMuxManager::LoadAllowedDevices(const std::filesystem::path& file,
                                            std::span<const std::uint8_t> key) noexcept
try {
    m_devices.clear();
    Configurator configurator;
    configurator.AddKey({key.data(), key.size()});
    const XmlDocument list = CXMLLoader().LoadFromString(configurator.LoadTextFile(file), false);

    std::vector<AllowedDeviceEntry> devices;
    for (const XmlNode& device : list.Select(u"//AllowedDevices/Device")) {
        const AllowedDeviceEntry entry = ReadDevice(device);
        if (entry.model != MuxModel::Unknown) devices.push_back(entry);
    }
    m_devices = std::move(devices);
} catch (...) {
    LogException(u"ZorvikKX20Mux");
}

bool CAllowedMuxManager::IsAllowed(const AllowedDeviceEntry& device) const
{
    return std::ranges::find(m_devices, device) != m_devices.end();
}
