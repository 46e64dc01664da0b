/*
 * Holds the translated texts of one process-wide table and inserts them into XML attributes. Both
 * ways of setting a language parse a document and hand it to Load(), which fills the table. Each
 * access to the table holds the mutex, and lookups return copies, so a caller's text stays valid
 * when another thread changes the language.
 */
#include "framework/base/LanguageSupport.h"

#include "framework/base/BaseException.h"
#include "framework/base/XMLLoader.h"
#include "platform/Numbers.h"

// In log entries, this class is called CLanguageSupportImpl. Keep that name, because people search the logs for it.
void CLanguageSupport::SetLanguage(const std::filesystem::path& file, std::u16string_view localeId, bool keepExisting)
try {
    const std::scoped_lock lock(m_mutex);
    // The same file and locale are not loaded again, even if `keepExisting` differs or the file
    // has changed since.
    if (file == m_file && localeId == m_localeId) return;
    Load(CXMLLoader().LoadFromFile(file, true), localeId, keepExisting, u"CLanguageSupportImpl::SetLanguage");
    // Set only after Load() has succeeded, so that a failed file is tried again on the next call.
    m_file = file;
} catch (...) {
    RethrowException(u"CLanguageSupportImpl::SetLanguageFromFile");
}

void CLanguageSupport::SetLanguageFromString(std::u16string_view xml, std::u16string_view localeId, bool keepExisting)
try {
    const std::scoped_lock lock(m_mutex);
    Load(CXMLLoader().LoadFromString(xml, false), localeId, keepExisting,
         u"CLanguageSupportImpl::SetLanguageFromString");
    // The texts no longer come from a file. Without this, SetLanguage() could take the previous
    // file for the current one and skip loading it.
    m_file.clear();
} catch (...) {
    RethrowException(u"CLanguageSupportImpl::SetLanguageFromString");
}

void CLanguageSupport::Load(const XmlDocument& document, std::u16string_view localeId, bool keepExisting,
                            const SourceLocation& location)
{
    // Texts are filed under a language code, not under the locale id, so the id must first be
    // converted to that code.
    const XmlNode code = document.SelectOne(u"//languages/language[@lcid={}]/@code", {localeId});
    // This check comes before the first change to m_texts, so an unknown locale leaves the old
    // translations in place.
    if (!code) throw CBaseException(location, BaseErrorCode::LanguageNotSupported, localeId);

    if (!keepExisting) m_texts.clear();
    // The key belongs to the parent of the locale element. Elements without a key are skipped, and
    // if a key occurs twice, the later text wins.
    for (const XmlNode& text : document.Select(u"//locale[@code={}]", {code.InnerText()}))
        if (const XmlNode key = text.SelectOne(u"../@key")) m_texts.insert_or_assign(key.InnerText(), text.InnerText());
    m_localeId = localeId;
}

Text CLanguageSupport::GetLanguage() const
{
    const std::scoped_lock lock(m_mutex);
    return m_localeId;
}

void CLanguageSupport::Clear()
{
    const std::scoped_lock lock(m_mutex);
    m_texts.clear();
    m_file.clear();
    m_localeId.clear();
}

std::optional<Text> CLanguageSupport::FindText(std::u16string_view key) const
{
    const std::scoped_lock lock(m_mutex);
    const auto found = m_texts.find(key);
    if (found == m_texts.end()) return std::nullopt;
    return found->second;
}

Text CLanguageSupport::GetText(std::u16string_view key) const
{
    const std::scoped_lock lock(m_mutex);
    const auto found = m_texts.find(key);
    return found != m_texts.end() ? found->second : Text(m_missingTextPrefix).append(key);
}

void CLanguageSupport::SetText(std::u16string_view key, std::u16string_view text)
{
    const std::scoped_lock lock(m_mutex);
    m_texts.insert_or_assign(Text(key), Text(text));
}

void CLanguageSupport::SetMissingTextPrefix(std::u16string_view prefix)
{
    const std::scoped_lock lock(m_mutex);
    m_missingTextPrefix = prefix;
}

Text CLanguageSupport::GetErrorKey(BaseErrorCode code)
{
    return u"ERROR_TEXT_" + NumberToText(static_cast<std::uint16_t>(code));
}

CLanguageSupport& GetLanguageSupport()
{
    // The object is never destroyed, so it can still be used while other static objects are being
    // destroyed at exit.
    static CLanguageSupport& texts = *new CLanguageSupport;
    return texts;
}

Text GetLanguageText(std::u16string_view key) { return GetLanguageSupport().GetText(key); }

void TranslateAttributeValues(const XmlDocument& document, MissingTextHandling missing)
{
    if (!document) throw CBaseException(u"CTranslator::TranslateAttributeValues", BaseErrorCode::InvalidArgument);
    for (XmlNode& attribute : document.Select(u"//@*")) {
        const Text value = attribute.InnerText();
        // The size is tested first because front() and back() need a value that is not empty.
        if (value.size() < 2 || value.front() != u'{' || value.back() != u'}') continue;
        const Text key = value.substr(1, value.size() - 2);
        if (missing == MissingTextHandling::InsertMarkedKey || GetLanguageSupport().HasText(key))
            attribute.SetText(GetLanguageText(key));
    }
}
