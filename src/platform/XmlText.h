// Functions for the characters that XML allows, and for escaping them. Internal to the platform library.
#pragma once

#include "platform/Text.h"

// Returns the position of the first character that XML does not allow, or npos if there is none. Unpaired surrogates
// are not allowed either.
std::size_t FindForbiddenCharacter(std::u16string_view text);

bool IsXmlName(const std::string& name); // For example "Tag" or "fdt:Tag".

// Converts `text` to UTF-8. Truncates it at the first NUL, and drops other characters that XML does not allow.
std::string ToXmlUtf8(std::u16string_view text);

// Appends `text` with its special characters escaped. For an attribute value, `attributeQuotes` contains the quotation
// marks to escape. Tabs and line breaks are then escaped too, because parsers would turn them into spaces.
void AppendEscaped(std::string& xml, std::string_view text, std::string_view attributeQuotes = {});
