// Translates the messages and labels that users see. Thread-safe.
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
    // If `keepExisting` is true, text that is missing in the new language keeps its old translation. On error, both
    // functions throw CBaseException and keep all old translations.
    void SetLanguage(const std::filesystem::path& file, std::u16string_view localeId, bool keepExisting);
    void SetLanguageFromString(std::u16string_view xml, std::u16string_view localeId, bool keepExisting);

    Text GetLanguage() const; // A Windows locale id, such as "1031", or empty.
    void Clear();

    bool HasText(std::u16string_view key) const { return FindText(key).has_value(); }
    std::optional<Text> FindText(std::u16string_view key) const;

    // Returns the text for `key`. If there is none, returns a prefix and the key, such as "##KEY".
    Text GetText(std::u16string_view key) const;

    void SetText(std::u16string_view key, std::u16string_view text);
    void SetMissingTextPrefix(std::u16string_view prefix);

    static Text GetErrorKey(BaseErrorCode code); // Returns a key such as "ERROR_TEXT_518".

private:
    // The caller must hold m_mutex.
    void Load(const XmlDocument& document, std::u16string_view localeId, bool keepExisting,
              const SourceLocation& location);

    // Guards the members below, and is held while logging. To avoid a deadlock, CLogger must not call this class.
    mutable std::mutex m_mutex;
    std::filesystem::path m_file;
    Text m_localeId;
    std::map<Text, Text, std::less<>> m_texts;
    Text m_missingTextPrefix = u"##";
};

CLanguageSupport& GetLanguageSupport();
Text GetLanguageText(std::u16string_view key);

// What TranslateAttributeValues() does with the value "{KEY}" if there is no text for KEY.
enum class MissingTextHandling
{
    InsertMarkedKey, // Replaces "{KEY}" with "##KEY".
    KeepPlaceholder  // Leaves "{KEY}" unchanged, because it may be a GUID.
};

// Replaces attribute values such as "{KEY}" with the text for KEY.
void TranslateAttributeValues(const XmlDocument& document,
                              MissingTextHandling missing = MissingTextHandling::InsertMarkedKey);
