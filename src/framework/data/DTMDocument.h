// Base class for XML documents that describe a DTM. Replaces placeholders such as "{KEY}" with translated text.
#pragma once

#include "platform/Xml.h"

#include <filesystem>

class CDTMDocument
{
public:
    // If the template cannot be loaded, these functions throw CBaseException and the previous document is lost.
    void LoadTemplate(std::u16string_view xml);
    void LoadTemplateFromFile(const std::filesystem::path& file);

    XmlDocument GetDocument() const { return m_document; } // Null before the first load.

protected:
    ~CDTMDocument() = default;

    // Returns true if the document comes from another DTM. In such a document, text in braces may be a GUID instead of
    // a placeholder, so unknown placeholders are left unchanged.
    virtual bool IsFromOtherDTM() const { return false; }

    XmlDocument m_document;

private:
    void Translate() const;
};
