// What a DTMInfo document says, also one that a DTM sends when something has changed: that names one thing at a time.
// No value: it does not say it.
#pragma once

#include "platform/Text.h"

#include <optional>

// The DTM is connected, or is about to be: it can ask its device, and no address may change.
std::optional<bool> HasCommunication(std::u16string_view dtmInfo);

std::optional<bool> AllowsPrivateDialogs(std::u16string_view dtmInfo);
