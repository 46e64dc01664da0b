// The base class for the XML documents that describe a DTM. A document is loaded from a template, in which attribute
// values such as "{KEY}" are replaced with the text for that key in the user's language.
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

    // Returns true if the document comes from another DTM. Values without a matching text are then kept, because they
    // may not be keys.
    virtual bool IsFromOtherDTM() const { return false; }

    XmlDocument m_document;

private:
    void Translate() const;
};
