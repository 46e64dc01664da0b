/*
 * Checks how language tables are loaded, looked up and merged, and how keys in braces are replaced
 * in XML attributes. The first and last tests work on the shared object behind
 * GetLanguageSupport(), because error texts and attribute translation take their texts from there,
 * and what they set stays in it afterwards. The other tests use their own CLanguageSupport, so
 * they start without a language.
 */
#include "framework/base/LanguageSupport.h"

#include "framework/base/BaseException.h"
#include "platform/Xml.h"
#include "tests/framework/LogFile.h"

namespace {

// The entries differ in the languages they offer: one is only German (1031), one only English
// (1033), and ON has both. The last entry has no key and must not stop the table from loading.
constexpr std::u16string_view c_texts =
    u"<texts><languages><language lcid='1031' code='de'/>"
    u"<language lcid='1033' code='en'/></languages>"
    u"<text key='ERROR_TEXT_518'><locale code='de'>Wechsel nicht erlaubt</locale></text>"
    u"<text key='LAMP'><locale code='en'>Lamp</locale></text>"
    u"<text key='ON'><locale code='en'>On</locale><locale code='de'>Ein</locale></text>"
    u"<text><locale code='de'>without a key</locale></text></texts>";

Text ErrorText(BaseErrorCode code) { return CBaseException(u"S::A", code).GetErrorText(); }

} // namespace

TEST(LanguageSupport, TranslatesErrors)
{
    const LogFile log;
    const std::filesystem::path file = Settings::HomeFolder() / "Language.xml";
    FileAppender(file, true).Write(c_texts);

    GetLanguageSupport().SetLanguage(file, u"1031", false);
    EXPECT_EQ(ErrorText(BaseErrorCode::InvalidStateTransition), u"Wechsel nicht erlaubt");
    // The table has no entry for this error, so the built-in English text is used.
    EXPECT_EQ(ErrorText(BaseErrorCode::MissingResource), u"Missing Resource");
    EXPECT_TRUE(std::regex_match(log.Records(), std::regex("Level: 2\nCXMLLoaderImpl::LoadFromString \\(.*\\)\n"
                                                           "XML validation not possible. Schema cache is not available "
                                                           "yet!\n\n")))
        << log.Records();

    // The language is already loaded, so the damaged file must not be read again.
    FileAppender(file, true).Write(u"now it would fail");
    GetLanguageSupport().SetLanguage(file, u"1031", false);
    EXPECT_EQ(GetLanguageText(u"ON"), u"Ein");
}

TEST(LanguageSupport, SwitchesLanguages)
{
    CLanguageSupport texts;
    EXPECT_EQ(texts.GetLanguage(), u"");
    EXPECT_EQ(texts.GetText(u"LAMP"), u"##LAMP");

    texts.SetLanguageFromString(c_texts, u"1033", false);
    // With true as the last argument, the new texts are laid over the old ones. ON changes from On
    // to Ein, while LAMP, which has no German text, keeps its English one.
    texts.SetLanguageFromString(c_texts, u"1031", true);
    EXPECT_EQ(texts.GetText(u"ON"), u"Ein");
    EXPECT_EQ(texts.GetText(u"LAMP"), u"Lamp");

    // With false, the old texts are dropped first, so LAMP is now missing.
    texts.SetLanguageFromString(c_texts, u"1031", false);
    texts.SetMissingTextPrefix(u"?");
    EXPECT_EQ(texts.GetText(u"LAMP"), u"?LAMP");

    texts.Clear();
    EXPECT_EQ(texts.GetLanguage(), u"");
    EXPECT_FALSE(texts.HasText(u"ON"));
}

TEST(LanguageSupport, KeepsItsTextsWhenALanguageIsMissing)
{
    CLanguageSupport texts;
    texts.SetLanguageFromString(c_texts, u"1031", false);
    const std::u16string_view unknown = u"1' or '1'='1"; // Quotes in the id must not change the XPath expression.
    try {
        texts.SetLanguageFromString(c_texts, unknown, false);
        FAIL();
    } catch (const CBaseException& error) {
        EXPECT_EQ(error.GetErrorCode(), BaseErrorCode::LanguageNotSupported);
        EXPECT_EQ(error.GetDetailText(), unknown);
    }
    // The failed call must leave both the language and the loaded texts as they were.
    EXPECT_EQ(texts.GetLanguage(), u"1031");
    EXPECT_EQ(texts.GetText(u"ON"), u"Ein");
}

TEST(LanguageSupport, TranslatesTextKeysInAttributeValues)
{
    GetLanguageSupport().SetText(u"LAMP", u"Lamp & \"bulb\"");
    // Only a value with both braces is a key. The empty key is looked up too and gives the bare
    // prefix, while the two values with a single brace stay unchanged.
    const XmlDocument document = LoadXml(u"<a b='{LAMP}' c='{}' d='{LAMP' e='}'><f g='{NONE}'/></a>").document;
    TranslateAttributeValues(document);
    EXPECT_EQ(document.ToXml(),
              u"<a b=\"Lamp &amp; &quot;bulb&quot;\" c=\"##\" d=\"{LAMP\" e=\"}\"><f g=\"##NONE\"/></a>");
    EXPECT_THROW(TranslateAttributeValues({}), CBaseException);
}
