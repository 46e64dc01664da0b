// These exceptions end a device method early. CMethodBase::Run catches them.
#pragma once

#include "platform/Text.h"

#include <cstdint>
#include <stdexcept>

struct cancel_exception final : std::exception // The user or the program cancelled the method.
{
    const char* what() const noexcept override { return "BuiltIn canceled!"; }
};

struct method_abort_exception final : std::exception // The method itself decided to stop.
{
    const char* what() const noexcept override { return "Method aborted"; }
};

struct invalid_message_exception final : std::exception // A message refers to an unknown parameter or variable.
{
    const char* what() const noexcept override { return "Input message is invalid!"; }
};

enum class AbortReason : std::uint32_t
{
    AbortMaskMatched = 2, // The device reported a status that ends the device method (see CHARTBuiltInMasks).
    TooManyRetries,
    WrongDevice,
    CommandFailed,
};

// Thrown when a command fails in a way that ends the device method. See AbortReason for the possible causes.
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

    // Returns true if the device did not respond. The device may still have executed the command.
    bool HasNoResponse() const { return m_hasNoResponse; }

private:
    Text m_message;
    AbortReason m_reason;
    bool m_hasNoResponse;
};
