// The valid values of an attribute or of an element's text. Internal to the platform library.
#pragma once

#include <string>
#include <string_view>
#include <vector>

struct XmlDataType
{
    using FormatTest = bool (*)(std::string_view);

    FormatTest formatTest = nullptr; // Checks the format of a value. If null, any text is valid.
    std::vector<std::string> values; // The only valid values. If empty, only `formatTest` applies.

    // Returns the function that checks values of a type such as "i4". Returns null for "string" and unknown types.
    static FormatTest FindFormatTest(std::string_view typeName);

    bool AcceptsAnyText() const { return !formatTest && values.empty(); }
    bool Accepts(std::string_view text) const;
};
