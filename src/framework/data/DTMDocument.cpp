#include "framework/data/DTMDocument.h"

#include "framework/base/BaseException.h"
#include "framework/base/LanguageSupport.h"
#include "framework/base/XMLLoader.h"

void CDTMDocument::LoadTemplate(std::u16string_view xml)
try {
    m_document = {};
    m_document = GetXMLLoader().LoadFromString(xml, false, GetFdtNamespaces());
    Translate();
} catch (...) {
    RethrowException(u"CDTMDocument::LoadTemplate");
}

void CDTMDocument::LoadTemplateFromFile(const std::filesystem::path& file)
try {
    m_document = {};
    m_document = GetXMLLoader().LoadFromFile(file, false, GetFdtNamespaces());
    Translate();
} catch (...) {
    RethrowException(u"CDTMDocument::LoadTemplateFromFile");
}

void CDTMDocument::Translate() const
{
    TranslateAttributeValues(m_document, IsFromOtherDTM() ? MissingTextHandling::KeepPlaceholder
                                                          : MissingTextHandling::InsertMarkedKey);
}
