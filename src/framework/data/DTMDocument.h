// The base class for XML documents that describe a DTM. Documents are created from templates. Placeholders in attribute
// values, such as "{KEY}", are replaced with the text for KEY in the user's language.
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

    // Returns true if the document comes from another DTM. In such a document, "{KEY}" may not be a placeholder, so it
    // is kept if there is no text for KEY.
    virtual bool IsFromOtherDTM() const { return false; }

    XmlDocument m_document;

private:
    void Translate() const;
};
