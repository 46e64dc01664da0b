// Texts are UTF-16: lengths, sort orders and stream bytes all count its code units.
#pragma once

#include <string>
#include <string_view>

using Text = std::u16string;

// 8-bit text is UTF-8 in both directions. A byte or code unit that does not fit becomes U+FFFD, never an error.
Text FromUtf8(std::string_view text);
std::string ToUtf8(std::u16string_view text);

// Ignoring the case of every letter. For ids, references and file endings.
Text ToLower(std::u16string_view text);
bool EqualsIgnoringCase(std::u16string_view left, std::u16string_view right);

// Ignoring the case of A to Z alone. For sorted lists; negative, 0 or positive.
int CompareFoldingAToZ(std::u16string_view left, std::u16string_view right);

// The text up to its first NUL: devices fill their texts up with NULs, and neither XML nor a comparison may see them.
std::u16string_view UpToNul(std::u16string_view text);
