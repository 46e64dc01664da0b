#include "core/ChannelNames.h"

#include "common/StringUtilities.h"
#include "framework/base/LanguageSupport.h"
#include "framework/base/Logger.h"
#include "framework/frame/IDTMNotification.h"
#include "platform/Format.h"

Text GetChannelName(std::uint32_t channelNumber) { return Format(u"Channel_%03u", channelNumber); }

Text FormatChannelNotExistMessage(std::u16string_view channelName)
{
    return CStringUtilities::Replace(GetLanguageText(u"error_channel_not_exist"), u"{1}", channelName);
}

void ReportMissingChannel(const SourceLocation& here, std::u16string_view channelName, IDTMNotification& notification,
                          std::u16string_view tag)
{
    const Text message = FormatChannelNotExistMessage(channelName);
    notification.SignalError(message);
    GetLogger().Log(LogLevel::Trace, tag, here, message);
}
