// Channel names for the user. Channels are numbered from 1, but loops from 0, so the channel of loop 0 is
// "Channel_001".
#pragma once

#include "platform/Text.h"

#include <cstdint>

class IDTMNotification;
class SourceLocation;

Text GetChannelName(std::uint32_t number);
Text FormatChannelNotExistMessage(std::u16string_view channelName); // In the user's language.

// Notifies the user that the multiplexer does not have this channel. Also logs the message.
void ReportMissingChannel(const SourceLocation& here, std::u16string_view channelName, IDTMNotification& notification,
                          std::u16string_view tag);
