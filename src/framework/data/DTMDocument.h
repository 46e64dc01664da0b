// The base class for the XML documents that describe a DTM. A document is created from a template. Attribute values
// such as "{KEY}" in the template are replaced with the text that this key has in the user's language.
#pragma once

#include "platform/Xml.h"

#include <filesystem>

class CDTMDocument
{
public:
    // Both functions throw CBaseException if the template cannot be loaded. GetDocument then returns null.
    void LoadTemplate(std::u16string_view xml);
    void LoadTemplateFromFile(const std::filesystem::path& file);

    XmlDocument GetDocument() const { return m_document; } // Null before the first load.

protected:
    ~CDTMDocument() = default;

    // Returns true if the document comes from another DTM. In such a document, a value such as "{KEY}" may be ordinary
    // text. Therefore the value stays unchanged if there is no translation for the key.
    virtual bool IsFromOtherDTM() const { return false; }

    XmlDocument m_document;

private:
    void Translate() const;
};
