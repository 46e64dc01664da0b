// The XDR schemas that documents are checked against. A document names them by URIs such as "x-schema:Lamps.xml"; what
// stands outside such namespaces is not checked. Documents and threads share a cache, also while another one adds to
// it.
#pragma once

#include "platform/Xml.h"

#include <filesystem>
#include <memory>

class XmlSchemaCache
{
public:
    XmlSchemaCache();
    ~XmlSchemaCache();

    // Files a schema under "x-schema:" and the file's name. False if one of that name is there already: the first
    // stays. Throws ComError for a file that cannot be read as a schema. Schemas may refer to files that are added
    // later.
    bool Add(const std::filesystem::path& file);
    bool Contains(std::u16string_view uri) const;

    // Checks a document and fills in its default attributes. An error code of 0 means that it passed; otherwise the
    // error tells the reason, and the line if the document was loaded from a text.
    XmlError Check(const XmlDocument& document) const;

private:
    class Schemas;
    std::unique_ptr<Schemas> m_schemas;
};
