// Inserts the values of parameters and local variables into the messages of device methods.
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
    std::span<const std::uint32_t> argumentIds{}; // The ids of the arguments, which are parameters in the online store.
};

// Replaces each "%{0}" in `message` with the value of the first argument, "%{1}" with the second one, and so on.
// Replaces "%{name}" with the value of the local variable `name`. Removes any characters between "%" and "{".
//
// Throws invalid_message_exception if the argument or the variable does not exist.
Text ExpandMessage(std::u16string_view message, const MessageVariables& variables);
