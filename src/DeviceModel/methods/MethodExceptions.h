// Exceptions that end a method early. CMethodBase::Run catches them.
#pragma once

#include "platform/Text.h"

#include <cstdint>
#include <stdexcept>

struct cancel_exception final : std::exception // The user has cancelled the method, or it was aborted.
{
    const char* what() const noexcept override { return "BuiltIn canceled!"; }
};

struct method_abort_exception final : std::exception // The method has ended itself.
{
    const char* what() const noexcept override { return "Method aborted"; }
};

struct invalid_message_exception final : std::exception
{
    const char* what() const noexcept override { return "Input message is invalid!"; }
};

enum class AbortReason : std::uint32_t
{
    Mask = 2, // The response matches an abort mask.
    TooManyRetries,
    WrongDevice,
    ExchangeFailed,
};

// Thrown if a command fails, or if its response matches an abort mask.
class CBuiltInAbortException final : public std::runtime_error
{
public:
    CBuiltInAbortException(AbortReason reason, std::u16string_view message, bool hasNoResponse = false)
        : std::runtime_error(ToUtf8(message)),
          m_message(message),
          m_reason(reason),
          m_hasNoResponse(hasNoResponse)
    {
    }

    AbortReason GetCode() const { return m_reason; }
    const Text& GetMessage() const { return m_message; }
    bool HasNoResponse() const { return m_hasNoResponse; } // If true, the state of the device is unknown.

private:
    Text m_message;
    AbortReason m_reason;
    bool m_hasNoResponse;
};
