// What the documents of a DTM share: they are loaded from a template, whose texts such as "{KEY}" are put into the
// user's language.
#pragma once

#include "platform/Xml.h"

#include <filesystem>

class CDTMDocument
{
public:
    // After a failure there is no document.
    void LoadTemplate(std::u16string_view xml);
    void LoadTemplateFromFile(const std::filesystem::path& file);

    XmlDocument GetDocument() const { return m_document; } // Null before the first load.

protected:
    ~CDTMDocument() = default;

    // Written by somebody else: what looks like the key of a text may be none there.
    virtual bool IsForeign() const { return false; }

    XmlDocument m_document;

private:
    void Translate() const;
};
