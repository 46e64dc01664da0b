// Writes messages for developers to stderr.
#pragma once

#include <string_view>

void WriteDebugOutput(std::u16string_view text);
