// Checks, converts and escapes text for XML. Internal to the platform library.
#pragma once

#include "platform/Text.h"

// Returns npos if all characters are valid.
std::size_t FindForbiddenCharacter(std::u16string_view text);

bool IsXmlName(const std::string& name); // For example "Tag" or "fdt:Tag".

// Converts `text` to UTF-8 and drops characters that XML forbids. Stops at the first NUL.
std::string ToXmlUtf8(std::u16string_view text);

// Appends `text` to `xml` and escapes special characters. For an attribute value, `attributeQuotes` lists the quotation
// marks to escape.
void AppendEscaped(std::string& xml, std::string_view text, std::string_view attributeQuotes = {});
