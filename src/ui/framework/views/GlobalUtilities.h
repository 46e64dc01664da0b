// Helper functions for XML, numbers and library paths.
#pragma once

#include "platform/Xml.h"

#include <filesystem>

namespace CGlobalUtilities {

// Returns a null document if the XML is invalid.
XmlDocument LoadXml(std::u16string_view xml);
// Returns a null document if the file cannot be read or its XML is invalid.
XmlDocument LoadXmlFile(std::u16string_view file);

// Returns the value of the attribute at `path`, such as "./@label", or `defaultValue` if it does not exist. Throws
// ComError if `node` is null or `path` leads to an element and not to an attribute.
Text GetNodeValue(const XmlNode& node, std::u16string_view path, std::u16string_view defaultValue);
// Sets the value of the node at `path`, or returns false if there is none. Throws ComError if `node` is null.
bool SetNodeValue(const XmlNode& node, std::u16string_view path, std::u16string_view value);

// Sets an attribute of the element at `path`, or of `node` if `path` is empty. Returns false if there is no such
// element.
bool SetAttributeValue(const XmlNode& node, std::u16string_view path, std::u16string_view name,
                       std::u16string_view value);

// Replaces the children of `target` with copies of the children of `source`.
void ReplaceChildren(const XmlNode& target, const XmlNode& source);

// Returns the folder of the shared library that contains the function or global variable at `address`.
std::filesystem::path GetModuleDirectory(const void* address);

// Reads the number at the start of the string. Returns 0 if there is no number.
std::uint32_t ToULong(std::u16string_view text);

double RoundToDecimalPlaces(double value, int places);
Text FormatUnsignedLong(std::uint32_t value);

} // namespace CGlobalUtilities
