// The names of the multiplexer's channels.
#pragma once

#include "platform/Text.h"

#include <cstdint>

class IDTMNotification;
class SourceLocation;

// Returns "Channel_001" for channel 1, which is loop 0 of the multiplexer.
Text GetChannelName(std::uint32_t channelNumber);

Text FormatChannelNotExistMessage(std::u16string_view channelName);

// Tells the user that the channel does not exist, and logs the message.
void ReportMissingChannel(const SourceLocation& here, std::u16string_view channelName, IDTMNotification& notification,
                          std::u16string_view tag);
