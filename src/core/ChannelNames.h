// How users read of channels. They count from 1: the channel of loop 0 is "Channel_001".
#pragma once

#include "platform/Text.h"

#include <cstdint>

Text GetChannelName(std::uint32_t number);
Text FormatChannelNotExistMessage(std::u16string_view channelName); // In the user's language.
