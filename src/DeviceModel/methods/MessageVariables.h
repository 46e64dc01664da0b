// Replaces the placeholders in device method messages with the values of parameters and local variables.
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
    std::span<const std::uint32_t> argumentIds{};
};

// Replaces "%{0}", "%{1}" and so on with the online values of the parameters in `argumentIds`, and "%{name}" with the
// value of a local variable. Throws invalid_message_exception if a parameter or variable is missing.
Text ExpandMessage(std::u16string_view message, const MessageVariables& variables);
