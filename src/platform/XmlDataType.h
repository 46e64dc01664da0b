// What a schema may ask of a value. For the platform's own files.
#pragma once

#include <string>
#include <string_view>
#include <vector>

struct XmlDataType
{
    using Test = bool (*)(std::string_view);

    Test test = nullptr;             // Null: any text will do.
    std::vector<std::string> values; // If there are any, the text must be one of them.

    static Test FindTest(std::string_view typeName); // Null for "string", and for a type that is not known here.

    bool TakesAnyText() const { return !test && values.empty(); }
    bool Accepts(std::string_view text) const;
};
