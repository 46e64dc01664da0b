#include "ui/framework/DtmInfo.h"

#include "platform/Xml.h"

#include <algorithm>

static std::optional<Text> ReadValue(std::u16string_view dtmInfo, std::u16string_view path)
{
    const XmlLoad info = LoadXml(dtmInfo);
    const XmlNode attribute = info ? info.document.SelectOne(path) : XmlNode();
    if (!attribute || attribute.InnerText().empty()) return std::nullopt;
    return attribute.InnerText();
}

std::optional<bool> HasCommunication(std::u16string_view dtmInfo)
{
    const std::optional<Text> state = ReadValue(dtmInfo, u"//@state");
    if (!state) return std::nullopt;
    constexpr std::u16string_view c_states[] = {u"CommunicationSet", u"GoingOnline", u"GoingOffline", u"Online"};
    return std::ranges::count(c_states, *state) > 0;
}

std::optional<bool> AllowsPrivateDialogs(std::u16string_view dtmInfo)
{
    const std::optional<Text> flag = ReadValue(dtmInfo, u"//@isPrivateDialogEnabled");
    return flag ? std::optional(*flag == u"1") : std::nullopt;
}
