#include "platform/Guid.h"

#include "platform/Format.h"

#include <random>

namespace {
Text Write(std::u16string_view pattern, const GUID& guid)
{
    const auto& d = guid.Data4;
    return Format(pattern, guid.Data1, guid.Data2, guid.Data3, d[0], d[1], d[2], d[3], d[4], d[5], d[6], d[7]);
}
} // namespace

Text GuidToText(const GUID& guid) { return Write(u"{%08X-%04X-%04X-%02X%02X-%02X%02X%02X%02X%02X%02X}", guid); }

Text NewGuidText()
{
    std::random_device random;
    const auto next = [&] { return static_cast<std::uint32_t>(random()); };
    GUID guid{next(), static_cast<std::uint16_t>(next()), static_cast<std::uint16_t>((next() & 0x0FFF) | 0x4000), {}};
    for (std::uint8_t& byte : guid.Data4)
        byte = static_cast<std::uint8_t>(next());
    guid.Data4[0] = static_cast<std::uint8_t>((guid.Data4[0] & 0x3F) | 0x80); // With the 4 above: a random id.
    return Write(u"%08x-%04x-%04x-%02x%02x-%02x%02x%02x%02x%02x%02x", guid);
}
