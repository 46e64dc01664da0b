// What the documents of a DTM share: they are loaded from a template, whose texts such as "{KEY}" are put into the
// user's language.
#pragma once

#include "platform/Xml.h"

#include <filesystem>

class CNamespaceManager;

class CDTMDocument
{
public:
    // Without a document after a failure.
    void LoadTemplate(std::u16string_view xml);
    void LoadTemplateFromFile(const std::filesystem::path& file);

    XmlDocument GetDocument() const { return m_document; } // Null before the first load.

protected:
    explicit CDTMDocument(const CNamespaceManager& namespaces) : m_namespaces(namespaces) {}
    ~CDTMDocument() = default;

    // A document of somebody else: what looks like a key, but is none of ours, stays as it is.
    virtual bool IsForeign() const { return false; }

    XmlDocument m_document;

private:
    void Translate() const;

    const CNamespaceManager& m_namespaces;
};
