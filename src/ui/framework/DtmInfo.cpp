/*
 * Turns the XML that describes a DTM into a DtmInfo and answers questions about its connection
 * state. Values missing from the XML stay empty or nullopt, so callers can tell "not reported"
 * from "no".
 */
#include "ui/framework/DtmInfo.h"

#include "platform/Xml.h"

#include <algorithm>

DtmInfo ParseDtmInfo(std::u16string_view xml)
{
    const XmlDocument document = LoadXml(xml).document;
    if (!document) return {};
    // A missing attribute and an empty one both give an empty text.
    const auto read = [&](std::u16string_view path) {
        const XmlNode attribute = document.SelectOne(path);
        return attribute ? attribute.InnerText() : Text();
    };
    const auto readFlag = [&](std::u16string_view path) {
        const Text flag = read(path);
        // Only "1" counts as true; any other text that is not empty gives false.
        return flag.empty() ? std::nullopt : std::optional(flag == u"1");
    };
    // The paths with // find an attribute at any depth, while languageChanged must be on the root
    // element.
    return {.name = read(u"//@name"),
            .connectionState = read(u"//@state"),
            .dataSetState = read(u"//@dataSetState"),
            .userLevel = read(u"//@userLevel"),
            .modifiedInDevice = read(u"//@modifiedInDevice"),
            .isCommunicating = readFlag(u"//@isCommunicating"),
            .isPrivateDialogEnabled = readFlag(u"//@isPrivateDialogEnabled"),
            .isLanguageChanged = read(u"/DTMInfo/@languageChanged") == u"1"};
}

DtmInfo RequestDtmInfo(const ComPtr<IDTMBaseServices>& dtm)
{
    Bstr info;
    if (dtm) dtm->GetDTMInfo(info.Out());
    return ParseDtmInfo(info.View());
}

std::optional<bool> DtmInfo::IsOnline() const
{
    return connectionState.empty() ? std::nullopt : std::optional(connectionState == u"Online");
}

std::optional<bool> DtmInfo::IsCommunicationSet() const
{
    // Broader than IsOnline(): for "GoingOnline", this function returns true and IsOnline()
    // returns false.
    constexpr std::u16string_view c_states[] = {u"CommunicationSet", u"GoingOnline", u"GoingOffline", u"Online",
                                                u"Aborted"};
    return connectionState.empty() ? std::nullopt : std::optional(std::ranges::count(c_states, connectionState) > 0);
}
