#include "platform/DebugOutput.h"

#include "platform/Text.h"

#include <cstdio>

void WriteDebugOutput(std::u16string_view text) { std::fputs(ToUtf8(text).c_str(), stderr); }
