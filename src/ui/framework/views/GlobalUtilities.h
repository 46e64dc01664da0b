// Small helpers for all that reads layouts, control data and notifications.
#pragma once

#include "platform/Xml.h"

#include <filesystem>

namespace CGlobalUtilities {

// Null if it cannot be read.
XmlDocument LoadXml(std::u16string_view xml);
XmlDocument LoadXmlFile(std::u16string_view file);

// The attribute or text at the path, which begins at the node. Throw ComError for a null node.
Text GetNodeValue(const XmlNode& node, std::u16string_view path, std::u16string_view otherwise);
bool SetNodeValue(const XmlNode& node, std::u16string_view path, std::u16string_view value); // False: there is none.

// Makes the attribute if it is missing. An empty path means the node itself. False if there is no such element.
bool SetAttributeValue(const XmlNode& node, std::u16string_view path, std::u16string_view name,
                       std::u16string_view value);
void ReplaceChildren(const XmlNode& target, const XmlNode& source); // By copies of the other's.

std::filesystem::path GetModuleDirectory(const void* address); // Of the library with this address.

std::uint32_t ToULong(std::u16string_view text); // Reads digits as far as they go, and never fails.
double RoundToDecimalPlaces(double value, int places);
Text FormatUnsignedLong(std::uint32_t value);

} // namespace CGlobalUtilities
