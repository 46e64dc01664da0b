// The base class for XML documents that describe a DTM. Documents are created from templates. If an attribute value in
// a template is a placeholder such as "{KEY}", it is replaced with the text for KEY in the user's language.
#pragma once

#include "platform/Xml.h"

#include <filesystem>

class CDTMDocument
{
public:
    // If the template cannot be loaded, both functions throw CBaseException, and GetDocument returns null.
    void LoadTemplate(std::u16string_view xml);
    void LoadTemplateFromFile(const std::filesystem::path& file);

    XmlDocument GetDocument() const { return m_document; } // Null before the first load.

protected:
    ~CDTMDocument() = default;

    // Returns true if the document comes from another DTM. There, "{KEY}" may be ordinary text, so it stays unchanged
    // if KEY has no translation.
    virtual bool IsFromOtherDTM() const { return false; }

    XmlDocument m_document;

private:
    void Translate() const;
};
