// Validates XML documents against XDR schemas. The namespace of an element tells which schema file applies:
// "x-schema:Lamps.xml" stands for Lamps.xml. Elements in other namespaces are not checked. Thread-safe.
#pragma once

#include "platform/Xml.h"

#include <filesystem>
#include <memory>

class XmlSchemaCache
{
public:
    XmlSchemaCache();
    ~XmlSchemaCache();

    // Returns false if a schema with this file name has already been added. Throws ComError if the file is not a valid
    // schema.
    bool AddFile(const std::filesystem::path& file); // Files may be added in any order.
    bool Contains(std::u16string_view uri) const;    // For example "x-schema:Lamps.xml".

    // Validates the document and fills in the schema's default attributes. Returns the first error, or an error with
    // the code 0 if the document is valid.
    XmlError Check(const XmlDocument& document) const;

private:
    class Schemas;
    std::unique_ptr<Schemas> m_schemas;
};
