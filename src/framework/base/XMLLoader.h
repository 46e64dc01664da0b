// Loads XML documents, and validates them against the schemas added by LoadSchemaCache().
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
    // LoadFromFile() and LoadFromString() throw CBaseException (InvalidXml) for invalid XML. `validate` also checks the
    // document against its schema, but only if schemas have been loaded.
    XmlDocument LoadFromFile(const std::filesystem::path& file, bool validate,
                             const CNamespaceManager& namespaces = {});
    XmlDocument LoadFromString(std::u16string_view xml, bool validate, const CNamespaceManager& namespaces = {});

    // Throws CBaseException (InvalidXml) if `xml` is invalid. The exception's detail text includes `context`.
    void Validate(std::u16string_view context, std::u16string_view xml, bool useSchema);

    // Like Validate(), but returns false and writes a warning to the log instead of throwing.
    bool IsValid(std::u16string_view context, std::u16string_view xml, bool useSchema);

    // Returns the error text of the last document that could not be loaded.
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
