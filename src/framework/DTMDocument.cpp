/*
 * Parses a template from a string or a file into `m_document` and then translates its attribute
 * values.
 */
#include "framework/DTMDocument.h"

#include "framework/BaseException.h"
#include "framework/LanguageSupport.h"
#include "framework/XMLLoader.h"

void CDTMDocument::LoadTemplate(std::u16string_view xml)
try {
    // The previous template is dropped first, so that it does not remain in use when loading the
    // new one fails.
    m_document = {};
    m_document = GetXMLLoader().LoadFromString(xml, false, FdtNamespaces());
    Translate();
} catch (...) {
    RethrowException(u"CDTMDocument::LoadTemplate");
}

void CDTMDocument::LoadTemplateFromFile(const std::filesystem::path& file)
try {
    m_document = {};
    m_document = GetXMLLoader().LoadFromFile(file, false, FdtNamespaces());
    Translate();
} catch (...) {
    RethrowException(u"CDTMDocument::LoadTemplateFromFile");
}

void CDTMDocument::Translate() const
{
    TranslateAttributeValues(m_document, IsForeign() ? MissingTexts::Leave : MissingTexts::Mark);
}
