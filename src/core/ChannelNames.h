// Names of the multiplexer's channels, as users see them. Each loop has one channel. Channels are numbered from 1, but
// loops from 0, so loop 0 has the name "Channel_001".
#pragma once

#include "platform/Text.h"

#include <cstdint>

class IDTMNotification;
class SourceLocation;

Text GetChannelName(std::uint32_t number);
Text FormatChannelNotExistMessage(std::u16string_view channelName); // In the user's language.

// Shows and logs the error that the multiplexer does not have this channel.
void ReportMissingChannel(const SourceLocation& here, std::u16string_view channelName, IDTMNotification& notification,
                          std::u16string_view tag);
