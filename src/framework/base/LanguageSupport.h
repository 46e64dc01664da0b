// All texts that users see, in the language of the frame. Any thread may ask.
#pragma once

#include "framework/base/BaseErrorCode.h"
#include "framework/base/SourceLocation.h"

#include <filesystem>
#include <map>
#include <mutex>
#include <optional>

class XmlDocument;

class CLanguageSupport
{
public:
    // Loads the texts of a language, named by its Windows locale id such as "1031", unless they are loaded already.
    // With `keepExisting` texts that it lacks stay as they were. Throws CBaseException, LanguageNotSupported if the
    // file does not know the id; nothing has changed then.
    void SetLanguage(const std::filesystem::path& file, std::u16string_view id, bool keepExisting);
    void SetLanguageFromString(std::u16string_view xml, std::u16string_view id, bool keepExisting);
    Text GetLanguage() const; // The id; empty before the first load.
    void Clear();

    bool HasText(std::u16string_view key) const { return FindText(key).has_value(); }
    std::optional<Text> FindText(std::u16string_view key) const;
    Text GetText(std::u16string_view key) const; // A missing text shows as "##" and its key.
    void SetText(std::u16string_view key, std::u16string_view text);
    void SetMissingTextPrefix(std::u16string_view prefix);

    static Text GetErrorKey(BaseErrorCode code); // "ERROR_TEXT_518"

private:
    // Under the lock.
    void Load(const XmlDocument& document, std::u16string_view id, bool keepExisting, const SourceLocation& location);

    mutable std::mutex m_mutex; // Guards all below. The logger's lock may be taken inside.
    std::filesystem::path m_file;
    Text m_id;
    std::map<Text, Text, std::less<>> m_texts;
    Text m_missingTextPrefix = u"##";
};

CLanguageSupport& GetLanguageSupport();
Text GetLanguageText(std::u16string_view key);

// Replaces each attribute value such as "{KEY}" by the text of that key. In documents of others, what looks like a key
// may be none: a GUID, for example.
enum class MissingTexts
{
    Mark, // As GetText does.
    Leave // The value stays.
};
void TranslateAttributeValues(const XmlDocument& document, MissingTexts missing = MissingTexts::Mark);
