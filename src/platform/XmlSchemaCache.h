// Loads XDR schemas and checks documents against them. A document refers to a schema by a namespace URI such as
// "x-schema:Lamps.xml". Elements in other namespaces are not checked. Thread-safe.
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
    // contains a schema with this URI, does nothing and returns false. Throws ComError if the file is not a valid
    // schema. A schema may refer to schemas that are not loaded yet.
    bool AddFile(const std::filesystem::path& file);
    bool Contains(std::u16string_view uri) const;

    // Checks `document`, and adds any missing attributes that have a default value.
    //
    // If the document is valid, the `code` of the result is 0. Otherwise, the result describes the first error. `line`
    // is 0 if the element was not loaded from XML.
    XmlError Check(const XmlDocument& document) const;

private:
    class Schemas;
    std::unique_ptr<Schemas> m_schemas;
};
