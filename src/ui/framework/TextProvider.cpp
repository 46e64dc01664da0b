/*
 * Asks the DTM for the text that belongs to a key, and chooses a substitute if there is none. All
 * lookups go through RequestTextFromDtm(), which marks a missing text with "##" and the key. The
 * public functions recognize this marker and replace it with the caller's English text, a built-in
 * default or the name itself, or pass it on.
 */
#include "ui/framework/TextProvider.h"

#include "platform/Numbers.h"

#include <cstddef>
#include <iterator>

namespace {

// The English default texts, indexed by text id.
constexpr const char16_t* c_defaultTexts[] = {
    u"Connected",
    u"Disconnected",
    nullptr,
    u"ValidModified",
    u"InvalidModified",
    u"AllDataLoaded",
    u"Default",
    u"Communication with device is in progress",
    u"Data set",
    u"Data set locked",
    u"Device",
    u"Device locked",
    nullptr,
    u"Failure",
    u"Functional check",
    u"Off specification",
    u"Maintenance required",
    u"OK",
    u"Diagnosis deactivated",
    u"Unknown validation error",
    u"Numeric value must be within {min} and {max}",
    u"String length must be within {min} and {max}",
    u"Input is not a valid whole number",
    u"Input is not a valid floating number",
    u"Input value must be divisible by {step}",
    u"Data modified in device",
    u"Direct mode",
    u"This button is currently disabled!",
    u"Value is not available!",
    u"This value is read from device periodically!",
    u"This value is modified!",
};
// The position in the array is the text id, which other classes use as a plain number. Add new
// texts at the end only. This check notices a changed count, but not a changed order.
static_assert(std::size(c_defaultTexts) == 31);

// DTMs return this string if they have no text for `key`.
Text GetMissingTextMarker(std::u16string_view key) { return u"##" + Text(key); }

} // namespace

// Returns an empty string if the DTM reports an error.
Text CTextProvider::RequestTextFromDtm(std::u16string_view key) const
{
    // Without a DTM, answer like a DTM that lacks the text, so that the callers' fallbacks work in
    // both cases.
    if (!m_infoAccess && !m_baseServices) return GetMissingTextMarker(key);
    Bstr text;
    if (m_infoAccess)
        m_infoAccess->GetTranslatedText(Bstr(key).Get(), text.Out());
    else
        m_baseServices->GetTranslatedText(Bstr(key).Get(), text.Out());
    return Text(text);
}

Text CTextProvider::GetText(std::u16string_view key) const { return RequestTextFromDtm(key); }

Text CTextProvider::GetText(std::u16string_view key, std::u16string_view english) const
{
    const Text text = GetText(key);
    return text.empty() || text == GetMissingTextMarker(key) ? Text(english) : text;
}

Text CTextProvider::GetTextById(int id) const
{
    const Text key = u"UI_TEXT_" + NumberToText(id);
    const Text text = RequestTextFromDtm(key);
    if (text != GetMissingTextMarker(key)) return text;
    const auto index = static_cast<std::size_t>(id);
    // A negative id has become a huge index and fails the range check. Id 27 gives the text for
    // disabled buttons, while id 2 has no default, so the marker "##UI_TEXT_2" is returned.
    return index < std::size(c_defaultTexts) && c_defaultTexts[index] ? c_defaultTexts[index] : text;
}

Text CTextProvider::TranslateName(std::u16string_view name) const
{
    const Text text = RequestTextFromDtm(name);
    return text.starts_with(u"##") ? Text(name) : text;
}
