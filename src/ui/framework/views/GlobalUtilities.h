// Helper functions for XML, numbers and library paths.
#pragma once

#include "platform/Xml.h"

#include <filesystem>

namespace CGlobalUtilities {

// These functions return a null document if the XML is invalid or the file cannot be read.
XmlDocument LoadXml(std::u16string_view xml);
XmlDocument LoadXmlFile(std::u16string_view file);

// `path` is an XPath expression, such as "./@label". Both functions throw ComError if `node` is null.
Text GetNodeValue(const XmlNode& node, std::u16string_view path, std::u16string_view defaultValue);
bool SetNodeValue(const XmlNode& node, std::u16string_view path, std::u16string_view value);

// Sets an attribute of the element at `path`, or of `node` if `path` is empty. Returns false if the element is missing.
bool SetAttributeValue(const XmlNode& node, std::u16string_view path, std::u16string_view name,
                       std::u16string_view value);

void ReplaceChildren(const XmlNode& target, const XmlNode& source);

// Returns the folder of the shared library that contains the function or global variable at `address`.
std::filesystem::path GetModuleDirectory(const void* address);

// Reads the number at the start of the string. Returns 0 if there is no number.
std::uint32_t ToULong(std::u16string_view text);

double RoundToDecimalPlaces(double value, int places);
Text FormatUnsignedLong(std::uint32_t value);

} // namespace CGlobalUtilities
