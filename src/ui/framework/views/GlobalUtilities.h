// Helper functions for reading and changing XML documents, such as layouts and control data, and for numbers.
#pragma once

#include "platform/Xml.h"

#include <filesystem>

namespace CGlobalUtilities {

// Return a null document if the XML is invalid or the file cannot be read.
XmlDocument LoadXml(std::u16string_view xml);
XmlDocument LoadXmlFile(std::u16string_view file);

// These functions read or write the attribute or text node at `path`, which is relative to `node`. If the path matches
// nothing, GetNodeValue returns `otherwise`, and SetNodeValue returns false. Both functions throw ComError if `node` is
// null. GetNodeValue also throws ComError if the path matches an element.
Text GetNodeValue(const XmlNode& node, std::u16string_view path, std::u16string_view otherwise);
bool SetNodeValue(const XmlNode& node, std::u16string_view path, std::u16string_view value);

// Sets an attribute of the element at `path`, or of `node` itself if the path is empty. Adds the attribute if it is
// missing. Returns false if the element does not exist.
bool SetAttributeValue(const XmlNode& node, std::u16string_view path, std::u16string_view name,
                       std::u16string_view value);
void ReplaceChildren(const XmlNode& target, const XmlNode& source); // Copies the children of `source`.

// Returns the folder of the library that contains the function or object at `address`.
std::filesystem::path GetModuleDirectory(const void* address);

std::uint32_t ToULong(std::u16string_view text); // See ParseUnsignedLeniently.
double RoundToDecimalPlaces(double value, int places);
Text FormatUnsignedLong(std::uint32_t value);

} // namespace CGlobalUtilities
