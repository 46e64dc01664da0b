// Loads XML documents, and validates them against the schemas added by LoadSchemaCache(). Until schemas have been
// added, documents only need to be well-formed.
#pragma once

#include "framework/base/NamespaceManager.h"
#include "platform/XmlSchemaCache.h"

#include <filesystem>
#include <memory>
#include <mutex>

class CBaseException;
class SourceLocation;

class CXMLLoader
{
public:
    // These functions throw CBaseException (InvalidXml) if the document is not well-formed, or if `validate` is true
    // and the document does not match its schema.
    XmlDocument LoadFromFile(const std::filesystem::path& file, bool validate,
                             const CNamespaceManager& namespaces = {});
    XmlDocument LoadFromString(std::u16string_view xml, bool validate, const CNamespaceManager& namespaces = {});

    // If `xml` is invalid, Validate() throws CBaseException (InvalidXml), and IsValid() logs a warning. The exception
    // and the warning include `context`.
    void Validate(std::u16string_view context, std::u16string_view xml, bool useSchema);
    bool IsValid(std::u16string_view context, std::u16string_view xml, bool useSchema);

    Text GetLastErrorText() const;

    // Adds all schemas in the folder and its subfolders. Returns false if no schema was added.
    bool LoadSchemaCache(const std::filesystem::path& folder);

    // Returns null before the first LoadSchemaCache() and after Reset().
    std::shared_ptr<XmlSchemaCache> GetSchemaCache() const;

    void SetSchemaCache(std::shared_ptr<XmlSchemaCache> schemas);
    void Reset(); // Removes the schemas and the last error text.

    // Throws CBaseException (InvalidXml) if the document does not declare the namespace `uri`.
    static void CheckNamespace(const XmlDocument& document, std::u16string_view uri);

private:
    std::shared_ptr<const XmlSchemaCache> GetSchemasForValidation(bool validate) const;
    XmlDocument GetDocumentOrThrow(XmlLoadResult load, const CNamespaceManager& namespaces,
                                   const SourceLocation& location);
    CBaseException FindError(std::u16string_view xml, bool useSchema);

    // Guards the members below. Not held while loading a document, so that several threads can load in parallel.
    mutable std::mutex m_mutex;
    Text m_lastErrorText;
    std::shared_ptr<XmlSchemaCache> m_schemas;
};

CXMLLoader& GetXMLLoader(); // Shared by the whole process.
