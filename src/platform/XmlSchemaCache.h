// The XDR schemas that documents are checked against. A document refers to a schema by a namespace URI such as
// "x-schema:Lamps.xml". Elements and attributes of other namespaces are not checked. Thread-safe, so many documents can
// use the same cache.
#pragma once

#include "platform/Xml.h"

#include <filesystem>
#include <memory>

class XmlSchemaCache
{
public:
    XmlSchemaCache();
    ~XmlSchemaCache();

    // Loads a schema file. The URI of the schema is "x-schema:" followed by the file name. If the cache already
    // contains a schema with this URI, keeps that schema and returns false. A schema may refer to other schemas that
    // are added later. Throws ComError if the file is not a valid schema.
    bool Add(const std::filesystem::path& file);
    bool Contains(std::u16string_view uri) const;

    // Checks a document, and adds missing attributes that have a default value. If the document is valid, the returned
    // error has the code 0. Otherwise, the error contains the reason, and also the line if the document was loaded from
    // text.
    XmlError Check(const XmlDocument& document) const;

private:
    class Schemas;
    std::unique_ptr<Schemas> m_schemas;
};
