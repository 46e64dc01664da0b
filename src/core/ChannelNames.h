// The names of the multiplexer's channels, such as "Channel_001".
#pragma once

#include "platform/Text.h"

#include <cstdint>

class IDTMNotification;
class SourceLocation;

// Channels are numbered from 1, but the multiplexer numbers its loops from 0.
Text GetChannelName(std::uint32_t channelNumber);

Text FormatChannelNotExistMessage(std::u16string_view channelName);

// Tells the user that the channel does not exist, and logs the message.
void ReportMissingChannel(const SourceLocation& here, std::u16string_view channelName, IDTMNotification& notification,
                          std::u16string_view tag);
