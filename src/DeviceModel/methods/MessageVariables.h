// The values that ExpandMessage can insert into a method's message.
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
    std::span<const std::uint32_t> arguments{}; // Ids of parameters in the online store.
};

// Replaces "%{0}" with the value of the first argument, and "%{name}" with the value of the local variable `name`. Any
// characters between "%" and "{" are dropped. Throws invalid_message_exception if the argument or the variable does not
// exist.
Text ExpandMessage(std::u16string_view message, const MessageVariables& variables);
