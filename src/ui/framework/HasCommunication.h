// The DTM is connected, or is about to be: it can ask its device, and its address must stay.
#pragma once

#include "platform/Xml.h"

#include <optional>

// What a DTMInfo document says about it; nothing if it names no state.
inline std::optional<bool> HasCommunication(std::u16string_view dtmInfo)
{
    const XmlLoad info = LoadXml(dtmInfo);
    const XmlNode state = info ? info.document.SelectOne(u"//@state") : XmlNode();
    const Text name = state ? state.InnerText() : Text();
    if (name.empty()) return std::nullopt;
    return name == u"CommunicationSet" || name == u"GoingOnline" || name == u"GoingOffline" || name == u"Online";
}
