/*
 * Parses XML from files or strings, optionally against a shared schema cache, and turns failures
 * into exceptions. Both load functions end in GetDocumentOrThrow(), which either records an error
 * report and throws, or applies the namespace prefixes and returns the document. Validate() and
 * IsValid() load the text through FindError() and differ in how they report its result. The schema
 * cache and the last error text are shared by all threads that use the loader.
 */
#include "framework/base/XMLLoader.h"

#include "framework/base/BaseException.h"
#include "framework/base/Logger.h"
#include "platform/Files.h"
#include "platform/Format.h"

#include <algorithm>
#include <utility>

static Text FormatXmlError(const XmlError& error)
{
    Text report = Format(u"Error #: %x\n Line #: %d\n LinePos #: %d\n Position in File #: %d",
                         static_cast<std::uint32_t>(error.code), error.line, error.column, error.position);
    // The parser may leave these texts empty. Their lines are then omitted, so the report can have
    // four to seven lines.
    if (!error.reason.empty()) report += u"\n Reason in File #: " + error.reason;
    if (!error.sourceLine.empty()) report += u"\n Source Text #: " + error.sourceLine;
    if (!error.file.empty()) report += u"\n Document URL #: " + error.file;
    return report;
}

// The strings below call this class CXMLLoaderImpl. Keep that name, because people search the logs for it.
XmlDocument CXMLLoader::LoadFromFile(const std::filesystem::path& file, bool validate,
                                     const CNamespaceManager& namespaces)
{
    return GetDocumentOrThrow(LoadXmlFile(file, GetSchemasForValidation(validate)), namespaces,
                              u"CXMLLoaderImpl::LoadFromFile");
}

XmlDocument CXMLLoader::LoadFromString(std::u16string_view xml, bool validate, const CNamespaceManager& namespaces)
{
    return GetDocumentOrThrow(LoadXml(xml, GetSchemasForValidation(validate)), namespaces,
                              u"CXMLLoaderImpl::LoadFromString");
}

std::shared_ptr<const XmlSchemaCache> CXMLLoader::GetSchemasForValidation(bool validate) const
{
    if (!validate) return nullptr;
    // If no cache exists yet, null is returned after the warning. The load then goes on without
    // schemas instead of failing.
    std::shared_ptr<const XmlSchemaCache> schemas = GetSchemaCache();
    if (!schemas)
        GetLogger().Log(LogLevel::Warning, {}, u"CXMLLoaderImpl::LoadFromString",
                        u"XML validation not possible. Schema cache is not available yet!");
    return schemas;
}

XmlDocument CXMLLoader::GetDocumentOrThrow(XmlLoadResult load, const CNamespaceManager& namespaces,
                                           const SourceLocation& location)
{
    if (!load) {
        const Text report = FormatXmlError(load.error);
        {
            // The lock covers only this assignment. It is released before the exception is created
            // and thrown.
            const std::scoped_lock lock(m_mutex);
            // A later successful load does not clear this text. It stays until the next failure,
            // LoadSchemaCache() or Reset().
            m_lastErrorText = report;
        }
        throw CBaseException(location, BaseErrorCode::InvalidXml, report);
    }
    namespaces.ApplyTo(load.document);
    return load.document;
}

// Checks `xml` and returns the error. HasError() is false for a valid document.
CBaseException CXMLLoader::FindError(std::u16string_view xml, bool useSchema)
try {
    // The parsed document is discarded, because only the exception matters here. A failure also
    // replaces the last error text, as with any other load.
    LoadFromString(xml, useSchema);
    return {};
} catch (...) {
    // Catches every exception type, so that the callers receive the failure as a value and can
    // choose between throwing and logging.
    return GetCaughtException(u"CXMLLoaderImpl::Validate");
}

static Text FormatValidationError(std::u16string_view context, const CBaseException& error)
{
    // For the context "Import", the text starts with "XML validation at -->Import<-- failed!", and
    // the parser's report follows on the next line.
    return Text(u"XML validation at -->").append(context) + u"<-- failed!\n" + error.GetDetailText();
}

void CXMLLoader::Validate(std::u16string_view context, std::u16string_view xml, bool useSchema)
{
    const CBaseException error = FindError(xml, useSchema);
    // Throws a new exception instead of passing on the caught one, so that the details include the
    // context.
    if (error.HasError())
        throw CBaseException(u"CXMLLoaderImpl::Validate", BaseErrorCode::InvalidXml,
                             FormatValidationError(context, error));
}

bool CXMLLoader::IsValid(std::u16string_view context, std::u16string_view xml, bool useSchema)
{
    const CBaseException error = FindError(xml, useSchema);
    if (error.HasError())
        GetLogger().Log(LogLevel::Warning, {}, u"CXMLLoaderImpl::IsValid", error.GetErrorText(),
                        FormatValidationError(context, error));
    return !error.HasError();
}

Text CXMLLoader::GetLastErrorText() const
{
    const std::scoped_lock lock(m_mutex);
    return m_lastErrorText;
}

static bool AddSchema(XmlSchemaCache& schemas, const std::filesystem::path& file)
try {
    return schemas.AddFile(file);
} catch (...) {
    const CBaseException error = GetCaughtException(u"CXMLLoaderImpl::AddSchema");
    GetLogger().Log(LogLevel::Error, {}, error.GetLocation(), error.GetErrorText(), error.GetDetailText());
    GetLogger().LogLine(Files::ToText(file));
    return false; // Skip this schema and go on with the next one.
}

bool CXMLLoader::LoadSchemaCache(const std::filesystem::path& folder)
{
    std::shared_ptr<XmlSchemaCache> schemas;
    {
        const std::scoped_lock lock(m_mutex);
        m_lastErrorText.clear();
        // An existing cache is reused, so calls for several folders collect their schemas in one
        // cache.
        if (!m_schemas) m_schemas = std::make_shared<XmlSchemaCache>();
        // The local pointer lets the files be added without holding the mutex. If Reset() runs in
        // the meantime, the cache stays alive until this function ends, but the loader no longer
        // uses it.
        schemas = m_schemas;
    }
    bool isAnyNew = false;
    // Does not stop at the first success: each XML file is offered to the cache, and a single new
    // schema is enough to return true.
    for (const std::filesystem::path& file : Files::ListFilesRecursively(folder))
        if (EqualsIgnoringCase(Files::ToText(file.extension()), u".xml") && AddSchema(*schemas, file)) isAnyNew = true;
    return isAnyNew;
}

std::shared_ptr<XmlSchemaCache> CXMLLoader::GetSchemaCache() const
{
    const std::scoped_lock lock(m_mutex);
    // The caller shares ownership, so the cache it received survives a later Reset() or
    // SetSchemaCache().
    return m_schemas;
}

void CXMLLoader::SetSchemaCache(std::shared_ptr<XmlSchemaCache> schemas)
{
    const std::scoped_lock lock(m_mutex);
    m_schemas = std::move(schemas);
}

void CXMLLoader::Reset()
{
    const std::scoped_lock lock(m_mutex);
    m_lastErrorText.clear();
    m_schemas = nullptr;
}

void CXMLLoader::CheckNamespace(const XmlDocument& document, std::u16string_view uri)
{
    const std::vector<Text> used = document.NamespaceUris();
    if (std::ranges::find(used, uri) == used.end())
        throw CBaseException(u"CXMLLoaderImpl::CheckNamespace", BaseErrorCode::InvalidXml, uri);
}

CXMLLoader& GetXMLLoader()
{
    // Never destroyed, so that code running at process exit can still use the loader.
    static CXMLLoader& loader = *new CXMLLoader;
    return loader;
}
