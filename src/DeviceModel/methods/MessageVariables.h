// The values that a message of a method may show.
#pragma once

#include "platform/Text.h"

#include <cstdint>
#include <span>

class ILocalVariableAccess;
class IParameters;

struct MessageVariables
{
    const IParameters& parameters;
    const ILocalVariableAccess& locals;
    std::span<const std::uint32_t> arguments{}; // Ids of parameters that were read from the device.
};

// Replaces "%{0}" by the value of the first argument, and "%{name}" by that of a local variable. What stands between
// "%" and "{" is dropped. Throws invalid_message_exception if there is no such value.
Text ExpandMessage(std::u16string_view message, const MessageVariables& variables);
