// Loads XML documents and validates them against the frame's schemas. Before LoadSchemaCache() is called, any
// well-formed document is valid.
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
    // LoadFromFile() and LoadFromString() throw CBaseException (InvalidXml) if the document is not well-formed or, if
    // `validate` is true, does not match its schema.
    XmlDocument LoadFromFile(const std::filesystem::path& file, bool validate,
                             const CNamespaceManager& namespaces = {});
    XmlDocument LoadFromString(std::u16string_view xml, bool validate, const CNamespaceManager& namespaces = {});

    // Throws CBaseException (InvalidXml) if `xml` is not well-formed or, if `useSchema` is true, does not match its
    // schema. `context` becomes part of the error text.
    void Validate(std::u16string_view context, std::u16string_view xml, bool useSchema);

    // Like Validate(), but returns false and writes a warning to the log instead of throwing.
    bool IsValid(std::u16string_view context, std::u16string_view xml, bool useSchema);

    // Returns the reason why a document last failed to load.
    Text GetLastErrorText() const;

    // Adds all schemas in the folder and its subfolders. Returns false if no schema was added.
    bool LoadSchemaCache(const std::filesystem::path& folder);

    // Returns null until LoadSchemaCache() is called, and again after Reset().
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

    // Guards the members below. Not held while a document is loaded, so that other threads do not have to wait.
    mutable std::mutex m_mutex;
    Text m_lastErrorText;
    std::shared_ptr<XmlSchemaCache> m_schemas;
};

CXMLLoader& GetXMLLoader(); // Shared by the whole process.
