// How a method ends early. Built-ins throw these exceptions, and whoever runs the method catches them.
#pragma once

#include "platform/Text.h"

#include <cstdint>
#include <stdexcept>

struct cancel_exception final : std::exception // By the user, or by an abort.
{
    const char* what() const noexcept override { return "BuiltIn canceled!"; }
};

struct method_abort_exception final : std::exception // By itself.
{
    const char* what() const noexcept override { return "Method aborted"; }
};

struct invalid_message_exception final : std::exception
{
    const char* what() const noexcept override { return "Input message is invalid!"; }
};

enum class AbortReason : std::uint32_t
{
    Mask = 2, // The device's answer is one on which the method ends.
    TooManyRetries,
    WrongDevice,
    ExchangeFailed,
};

// By a command that did not do its work.
class CBuiltInAbortException final : public std::runtime_error
{
public:
    CBuiltInAbortException(AbortReason reason, std::u16string_view message, bool hasNoAnswer = false)
        : std::runtime_error(ToUtf8(message)),
          m_message(message),
          m_reason(reason),
          m_hasNoAnswer(hasNoAnswer)
    {
    }

    AbortReason GetCode() const { return m_reason; }
    const Text& GetMessage() const { return m_message; }
    bool HasNoAnswer() const { return m_hasNoAnswer; } // Nobody can tell how the device is.

private:
    Text m_message;
    AbortReason m_reason;
    bool m_hasNoAnswer;
};
