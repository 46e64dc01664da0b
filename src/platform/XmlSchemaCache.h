// Validates XML documents against XDR schemas. The namespace "x-schema:Lamps.xml" refers to the schema file Lamps.xml.
// Elements without such a namespace are not checked. Thread-safe.
#pragma once

#include "platform/Xml.h"

#include <filesystem>
#include <memory>

class XmlSchemaCache
{
public:
    XmlSchemaCache();
    ~XmlSchemaCache();

    // Schemas can be added in any order. Returns false if a schema with this file name was already added. Throws
    // ComError if the schema is invalid.
    bool AddFile(const std::filesystem::path& file);

    bool Contains(std::u16string_view uri) const;

    // Returns the first validation error, if any. If an element lacks an attribute that has a default value in the
    // schema, adds the attribute to the element.
    XmlError Check(const XmlDocument& document) const;

private:
    class Schemas;
    std::unique_ptr<Schemas> m_schemas;
};
