#pragma once

#include "common/HartProtocol.h"
#include "framework/base/Logger.h"
#include "framework/communication/HARTStatus.h"
#include "framework/communication/IHartAccess.h"
#include "platform/Format.h"

inline void LogMux(const SourceLocation& here, std::u16string_view message, std::u16string_view detail = {})
{
    GetLogger().Log(LogLevel::Trace, u"ZorvikKX20Mux", here, message, detail);
}

inline Text SendCommandAndLog(const char16_t* here, IHartAccess& multiplexer, std::uint8_t command, HARTStatus& status,
                              std::u16string_view request = {})
{
    LogMux(here, Format(u"Sending cmd %u, request: %s", command, request));
    Text response = multiplexer.DataExchange(command, status, request);
    LogMux(here, status.responseCode == HartResponse::Success
                     ? Format(u"Cmd %u ok. response: %s", command, response)
                     : Format(u"Cmd %u error. response code: %u", command, status.responseCode));
    return response;
}
