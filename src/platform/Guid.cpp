#include "platform/Guid.h"

#include "platform/Format.h"

#include <cerrno>
#include <system_error>

#include <unistd.h>

namespace {
Text FormatGuid(std::u16string_view pattern, const GUID& guid)
{
    const auto& d = guid.Data4;
    return Format(pattern, guid.Data1, guid.Data2, guid.Data3, d[0], d[1], d[2], d[3], d[4], d[5], d[6], d[7]);
}
} // namespace

Text GuidToText(const GUID& guid) { return FormatGuid(u"{%08X-%04X-%04X-%02X%02X-%02X%02X%02X%02X%02X%02X}", guid); }

Text NewGuidText()
{
    GUID guid;
    if (getentropy(&guid, sizeof guid) != 0) throw std::system_error(errno, std::generic_category(), "getentropy");
    // Mark the GUID as randomly generated (version 4).
    guid.Data3 = static_cast<std::uint16_t>((guid.Data3 & 0x0FFF) | 0x4000);
    guid.Data4[0] = static_cast<std::uint8_t>((guid.Data4[0] & 0x3F) | 0x80);
    return FormatGuid(u"%08x-%04x-%04x-%02x%02x-%02x%02x%02x%02x%02x%02x", guid);
}
