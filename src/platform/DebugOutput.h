// The debugger's window of this system is stderr.
#pragma once

#include <string_view>

void WriteDebugOutput(std::u16string_view text);
