// Which characters XML can carry, and how it writes them. For the platform's own files.
#pragma once

#include "platform/Text.h"

// The place of the first character that XML forbids, half a surrogate pair included; npos if there is none.
std::size_t FindForbidden(std::u16string_view text);

bool IsXmlName(const std::string& name); // Such as "Tag" or "fdt:Tag".

std::string ToXmlUtf8(std::u16string_view text); // Ends at the first NUL and drops what else is forbidden.

// Adds a text so that it loads again as it was. The quotes of `quotes` are escaped, and with any the white space that a
// parser would turn into blanks.
void AppendEscaped(std::string& xml, std::string_view text, std::string_view quotes = {});
