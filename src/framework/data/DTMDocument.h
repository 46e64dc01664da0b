// Base class for XML documents that describe a DTM. Replaces placeholders such as "{KEY}" with translated text.
#pragma once

#include "platform/Xml.h"

#include <filesystem>

class CDTMDocument
{
public:
    // Both functions throw CBaseException if the template cannot be loaded. GetDocument() then returns null.
    void LoadTemplate(std::u16string_view xml);
    void LoadTemplateFromFile(const std::filesystem::path& file);

    XmlDocument GetDocument() const { return m_document; } // Null before the first load.

protected:
    ~CDTMDocument() = default;

    // True if another DTM wrote the document. Text in braces may then be a GUID rather than a language key, so it is
    // not marked as a missing translation.
    virtual bool IsFromOtherDTM() const { return false; }

    XmlDocument m_document;

private:
    void Translate() const;
};
