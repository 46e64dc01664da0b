// Loads XML and checks it against the schemas of the frame. One loader serves the whole process; a private one has no
// schemas, so it checks nothing and says so in the log.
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
    // Throw CBaseException InvalidXml with a report of the fault as its detail.
    XmlDocument LoadFromFile(const std::filesystem::path& file, bool validate,
                             const CNamespaceManager& namespaces = {});
    XmlDocument LoadFromString(std::u16string_view xml, bool validate, const CNamespaceManager& namespaces = {});

    // For documents on their way out. `context` names who sends them. Validate throws InvalidXml, IsValid logs.
    void Validate(std::u16string_view context, std::u16string_view xml, bool validate);
    bool IsValid(std::u16string_view context, std::u16string_view xml, bool validate);

    Text GetLastErrorText() const; // The report of the last load that failed.

    // Adds all schemas of a folder and its subfolders. True if there was a new one; the first of a name stays.
    bool LoadSchemaCache(const std::filesystem::path& folder);
    std::shared_ptr<XmlSchemaCache> GetSchemaCache() const; // Null before the first LoadSchemaCache.
    void SetSchemaCache(std::shared_ptr<XmlSchemaCache> schemas);
    void Reset(); // Forgets schemas and report.

    // Throws InvalidXml if the document does not use the namespace.
    static void CheckNamespace(const XmlDocument& document, std::u16string_view uri);

private:
    std::shared_ptr<const XmlSchemaCache> SchemasFor(bool validate) const;
    XmlDocument Accept(XmlLoad load, const CNamespaceManager& namespaces, const SourceLocation& location);
    CBaseException Check(std::u16string_view xml, bool validate);

    mutable std::mutex m_mutex; // Guards all below. Not held while XML is read, so that threads need not wait.
    Text m_lastErrorText;
    std::shared_ptr<XmlSchemaCache> m_schemas;
};

CXMLLoader& GetXMLLoader();
