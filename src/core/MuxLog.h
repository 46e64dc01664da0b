// What the protocol does, step by step, in the log of the DTM.
#pragma once

#include "framework/base/Logger.h"

inline void LogMux(const SourceLocation& here, std::u16string_view message, std::u16string_view detail = {})
{
    GetLogger().Log(LogLevel::Trace, u"ZorvikKX20Mux", here, message, detail);
}
