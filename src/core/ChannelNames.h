// How users read of channels. They count from 1: the channel of loop 0 is "Channel_001".
#pragma once

#include "platform/Text.h"

#include <cstdint>

class IDTMNotification;
class SourceLocation;

Text GetChannelName(std::uint32_t number);
Text FormatChannelNotExistMessage(std::u16string_view channelName); // In the user's language.

// Tells the user and the log that the multiplexer lacks a channel that is in use.
void ReportMissingChannel(const SourceLocation& here, std::u16string_view channelName, IDTMNotification& notification,
                          std::u16string_view tag);
