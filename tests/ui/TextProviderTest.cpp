/*
 * Checks where CTextProvider finds a text. One provider gets its sources step by step: first none,
 * then a SmallDtm through SetBaseServices(), and last an OtherTexts object through
 * SetInfoAccess(), which must win although the SmallDtm is still set.
 */
#include "ui/framework/TextProvider.h"
#include "tests/ui/SmallDtm.h"

#include <gtest/gtest.h>

// Texts from IDTMInfoAccess take priority over texts from IDTMBaseServices.
struct OtherTexts final : ComObject<IDTMInfoAccess>
{
    HRESULT GetTranslatedText(BSTR key, BSTR* text) override
    {
        *text = Bstr(u"other " + ToText(key)).Detach();
        return S_OK;
    }
    HRESULT GetDtmStatus(BSTR*) override { return E_NOTIMPL; }
};

TEST(TextProvider, PrefersTextsFromTheDtmToDefaults)
{
    const ApartmentScope apartment;
    CTextProvider texts;
    EXPECT_EQ(texts.GetText(u"BUTTON_HELP"), u"##BUTTON_HELP");
    // TranslateName() returns an unknown name unchanged, whereas GetText() marks a missing key
    // with ##.
    EXPECT_EQ(texts.TranslateName(u"KX20"), u"KX20");
    EXPECT_EQ(texts.GetTextById(20), u"Numeric value must be within {min} and {max}");

    const ComPtr<SmallDtm<>> dtm = MakeObject<SmallDtm<>>();
    texts.SetBaseServices(dtm);
    // The texts arrive after SetBaseServices(), so a provider that copied them on connection would
    // fail here.
    dtm->texts = {{u"BUTTON_HELP", u"Hilfe"}, {u"UI_TEXT_7", u"Verbindung"}, {u"UI_TEXT_0", u""}};
    EXPECT_EQ(texts.GetText(u"BUTTON_HELP"), u"Hilfe");
    EXPECT_EQ(texts.GetText(u"BUTTON_CLOSE"), u"##BUTTON_CLOSE");
    EXPECT_EQ(texts.TranslateName(u"BUTTON_HELP"), u"Hilfe");
    EXPECT_EQ(texts.TranslateName(u"KX20"), u"KX20");
    struct
    {
        int id;
        const char16_t* text;
    } constexpr c_cases[] = {{0, u""}, // An empty text from the DTM replaces the default.
                             {7, u"Verbindung"},
                             {1, u"Disconnected"},
                             {30, u"This value is modified!"},
                             {2, u"##UI_TEXT_2"},
                             {31, u"##UI_TEXT_31"},
                             {-1, u"##UI_TEXT_-1"}};
    // GetTextById() looks up the key UI_TEXT_ plus the number. IDs 1 and 30 fall back to defaults,
    // while 2, 31 and -1 have neither text.
    for (const auto& [id, text] : c_cases)
        EXPECT_EQ(texts.GetTextById(id), text);

    texts.SetInfoAccess(MakeObject<OtherTexts>());
    EXPECT_EQ(texts.GetText(u"BUTTON_HELP"), u"other BUTTON_HELP");
}
