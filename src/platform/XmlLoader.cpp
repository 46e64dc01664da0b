// Implements LoadXml and LoadXmlFile. libxml2 parses the text and calls XmlLoader, which builds the tree.
#include "platform/Files.h"
#include "platform/XmlSchemaCache.h"
#include "platform/XmlText.h"
#include "platform/XmlTree.h"

#include <libxml/parser.h>

#include <algorithm>
#include <array>
#include <cstdlib>
#include <cstring>
#include <mutex>
#include <span>

namespace {
using Node = XmlNode::Node;
using Type = XmlNode::Type;

constexpr std::size_t c_maxBytes = 64 << 20;
constexpr std::string_view c_blanks = " \t\r\n";

std::string_view View(const xmlChar* text) { return text ? reinterpret_cast<const char*>(text) : ""; }

// Initializes libxml2. Also stops libxml2 from freeing its global data at program exit, because detached threads may
// still be parsing then. libxml2 skips that cleanup if a custom free function is set, even one that only calls
// std::free().
void InitializeParser()
{
    xmlMemSetup([](void* memory) { std::free(memory); }, std::malloc, std::realloc, strdup);
    xmlInitParser();
}

// Creates an error with the line and column of `position`, and with the text of that line.
XmlError ErrorAt(std::u16string_view text, std::size_t position, std::int32_t code, std::u16string_view reason)
{
    position = std::min(position, text.size());
    const std::u16string_view before = text.substr(0, position);
    const std::size_t lineStart = before.rfind(u'\n') + 1;

    XmlError error;
    error.code = code;
    error.line = static_cast<std::int32_t>(std::count(before.begin(), before.end(), u'\n')) + 1;
    error.column = static_cast<std::int32_t>(position - lineStart) + 1;
    error.position = static_cast<std::int32_t>(position);
    error.reason = reason;
    error.sourceLine = text.substr(lineStart, text.find_first_of(u"\r\n", lineStart) - lineStart);
    return error;
}

// Schema errors have only a line number. Returns a copy of `schemaError` with the line's position and text added.
XmlError ErrorAt(std::u16string_view text, const XmlError& schemaError)
{
    std::size_t position = 0;
    for (std::int32_t line = 1; line < schemaError.line; ++line)
        position = text.find(u'\n', position) + 1;
    return ErrorAt(text, position, schemaError.code, schemaError.reason);
}

class XmlLoader
{
public:
    // If `schemas` is null, documents are not checked.
    explicit XmlLoader(const XmlSchemaCache* schemas) : m_schemas(schemas) {}

    // If `isFile` is true, `text` may declare its encoding. Otherwise, it must be UTF-8.
    XmlLoadResult Load(std::string_view text, bool isFile = false);

private:
    using Strings = std::span<const xmlChar*>;

    static xmlSAXHandler MakeHandler();
    void StartElement(std::shared_ptr<const XmlName> name, Strings declarations, Strings attributes);
    void EndElement();
    void AddNode(Type type, std::string_view text, std::shared_ptr<const XmlName> name = nullptr);
    void FinishText();
    void SetError(std::int32_t code, std::string_view reason);
    const std::shared_ptr<const XmlName>& GetName(const xmlChar* local, const xmlChar* prefix, const xmlChar* uri);

    // Lets nodes with the same name share one XmlName.
    struct KnownName
    {
        // libxml2 stores each distinct string only once, so it is enough to compare the pointers.
        const xmlChar* local = nullptr;
        const xmlChar* prefix = nullptr;
        const xmlChar* uri = nullptr;
        std::shared_ptr<const XmlName> name;
    };
    std::array<KnownName, 256> m_names;

    const XmlSchemaCache* const m_schemas;
    xmlParserCtxt* m_parser = nullptr;
    XmlDocument m_document = XmlDocument::CreateEmpty();
    Node* m_parent = m_document.GetNode(); // The parent of the next node.
    std::string m_text;                    // The text since the last node. libxml2 may deliver it in several pieces.

    // Only the first error is kept. The rest are usually just consequences of it.
    std::int32_t m_errorCode = 0;
    std::string m_errorReason;
    std::size_t m_errorOffset = 0;
};

XmlLoadResult XmlLoader::Load(std::string_view text, bool isFile)
{
    // libxml2 must be initialized only once, even if several threads load documents at the same time.
    static std::once_flag once;
    std::call_once(once, InitializeParser);

    const std::unique_ptr<xmlParserCtxt, decltype(&xmlFreeParserCtxt)> parser(xmlNewParserCtxt(), xmlFreeParserCtxt);
    m_parser = parser.get();
    *m_parser->sax = MakeHandler();
    m_parser->userData = this;

    // XML_PARSE_NOENT replaces entities such as "&amp;". Dangerous entities need a DTD, and every DTD is rejected.
    const int options = XML_PARSE_NOENT | XML_PARSE_NONET | (isFile ? 0 : XML_PARSE_IGNORE_ENC);
    xmlCtxtReadMemory(m_parser, text.data(), static_cast<int>(text.size()), nullptr, nullptr, options);
    if (m_errorCode == 0 && m_parser->wellFormed) {
        m_document.GetNode()->hasXmlDeclaration = m_parser->standalone != -1;
        const XmlError schemaError = m_schemas ? m_schemas->Check(m_document) : XmlError();
        if (schemaError.code != 0) return {{}, ErrorAt(FromUtf8(text), schemaError)};
        return {m_document, {}};
    }
    if (m_errorCode == 0) SetError(XML_ERR_DOCUMENT_EMPTY, "Document is empty");

    const std::size_t position = FromUtf8(text.substr(0, m_errorOffset)).size();
    return {{}, ErrorAt(FromUtf8(text), position, m_errorCode, FromUtf8(m_errorReason))};
}

xmlSAXHandler XmlLoader::MakeHandler()
{
    static constexpr auto toLoader = [](void* data) -> XmlLoader& { return *static_cast<XmlLoader*>(data); };

    xmlSAXHandler handler{};
    handler.initialized = XML_SAX2_MAGIC;
    handler.startElementNs = [](void* data, const xmlChar* local, const xmlChar* prefix, const xmlChar* uri,
                                int declarationCount, const xmlChar** declarations, int attributeCount, int,
                                const xmlChar** attributes) {
        toLoader(data).StartElement(toLoader(data).GetName(local, prefix, uri),
                                    {declarations, 2 * static_cast<std::size_t>(declarationCount)},
                                    {attributes, 5 * static_cast<std::size_t>(attributeCount)});
    };
    handler.endElementNs = [](void* data, const xmlChar*, const xmlChar*, const xmlChar*) {
        toLoader(data).EndElement();
    };
    handler.characters = [](void* data, const xmlChar* text, int length) {
        toLoader(data).m_text.append(reinterpret_cast<const char*>(text), static_cast<std::size_t>(length));
    };
    handler.ignorableWhitespace = handler.characters;
    handler.cdataBlock = [](void* data, const xmlChar* text, int length) {
        toLoader(data).AddNode(Type::CData, {reinterpret_cast<const char*>(text), static_cast<std::size_t>(length)});
    };
    handler.comment = [](void* data, const xmlChar* text) { toLoader(data).AddNode(Type::Comment, View(text)); };
    handler.processingInstruction = [](void* data, const xmlChar* target, const xmlChar* text) {
        toLoader(data).AddNode(Type::Instruction, View(text), toLoader(data).GetName(target, nullptr, nullptr));
    };
    // Reject every DTD before libxml2 reads its entities, because they could read other files or expand to a huge
    // amount of text.
    handler.internalSubset = [](void* data, const xmlChar*, const xmlChar*, const xmlChar*) {
        toLoader(data).SetError(XML_ERR_INTERNAL_ERROR, "A document type declaration is not allowed");
        xmlStopParser(toLoader(data).m_parser);
    };
    handler.serror = [](void* data, xmlErrorPtr error) {
        const bool isNamespaceError = error->domain == XML_FROM_NAMESPACE && error->code >= XML_NS_ERR_XML_NAMESPACE;
        if (error->level != XML_ERR_FATAL && !isNamespaceError) return;
        toLoader(data).SetError(error->code, error->message ? error->message : "");
    };
    return handler;
}

void XmlLoader::SetError(std::int32_t code, std::string_view reason)
{
    if (m_errorCode != 0) return;
    m_errorCode = code;
    m_errorReason = reason.substr(0, reason.find_last_not_of(c_blanks) + 1);
    m_errorOffset = static_cast<std::size_t>(std::max(xmlByteConsumed(m_parser), 0L));
}

const std::shared_ptr<const XmlName>& XmlLoader::GetName(const xmlChar* local, const xmlChar* prefix,
                                                         const xmlChar* uri)
{
    const auto hash = reinterpret_cast<std::uintptr_t>(local) ^ reinterpret_cast<std::uintptr_t>(prefix);
    KnownName& known = m_names[hash % m_names.size()];
    if (!known.name || known.local != local || known.prefix != prefix || known.uri != uri) {
        std::string written(View(prefix));
        if (prefix) written += ':';
        known = {local, prefix, uri, std::make_shared<XmlName>(written.append(View(local)), std::string(View(uri)))};
    }
    return known.name;
}

// Removes the first attribute from the text of a tag. Returns true if the attribute was a namespace declaration.
bool SkipAttribute(std::string_view& tag)
{
    tag.remove_prefix(std::min(tag.find_first_not_of(c_blanks), tag.size()));
    const std::string_view name = tag.substr(0, tag.find_first_of("=: \t\r\n"));
    const std::size_t quote = tag.find_first_of("\"'");
    const std::size_t end = quote == tag.npos ? tag.npos : tag.find(tag[quote], quote + 1);
    tag.remove_prefix(end == tag.npos ? tag.size() : end + 1);
    return name == "xmlns";
}

// libxml2 passes flat arrays that contain several strings for each item:
//
//     declarations  prefix, URI
//     attributes    local name, prefix, URI, start of the value, end of the value
void XmlLoader::StartElement(std::shared_ptr<const XmlName> name, Strings declarations, Strings attributes)
{
    AddNode(Type::Element, {}, std::move(name));
    m_parent = m_parent->lastChild;
    m_parent->line = m_parser->input->line;

    // libxml2 reports namespace declarations and attributes separately. The text of the tag shows their original order.
    std::string_view tag(reinterpret_cast<const char*>(m_parser->input->base),
                         static_cast<std::size_t>(m_parser->input->cur - m_parser->input->base));
    if (!declarations.empty()) tag.remove_prefix(std::min(tag.find_first_of(c_blanks, tag.rfind('<') + 1), tag.size()));

    while (!declarations.empty() || !attributes.empty()) {
        if (!declarations.empty() && (attributes.empty() || SkipAttribute(tag))) {
            const xmlChar* prefix = declarations[0];
            const xmlChar* xmlns = m_parser->str_xmlns;
            const auto& declaration = prefix ? GetName(prefix, xmlns, nullptr) : GetName(xmlns, nullptr, nullptr);
            m_parent->Insert(new Node(Type::Attribute, declaration, View(declarations[1])));
            declarations = declarations.subspan(2);
        } else {
            const std::string_view value(reinterpret_cast<const char*>(attributes[3]),
                                         static_cast<std::size_t>(attributes[4] - attributes[3]));
            m_parent->Insert(new Node(Type::Attribute, GetName(attributes[0], attributes[1], attributes[2]), value));
            attributes = attributes.subspan(5);
        }
    }
}

void XmlLoader::EndElement()
{
    FinishText();
    m_parent = m_parent->parent;
}

void XmlLoader::AddNode(Type type, std::string_view text, std::shared_ptr<const XmlName> name)
{
    FinishText();
    m_parent->Insert(new Node(type, std::move(name), text));
}

void XmlLoader::FinishText()
{
    const bool isBlank = m_text.find_first_not_of(c_blanks) == m_text.npos;
    if (!isBlank) m_parent->Insert(new Node(Type::TextNode, nullptr, m_text));
    m_text.clear();
}

XmlLoadResult ErrorResult(std::int32_t code, std::u16string_view reason) { return {{}, ErrorAt({}, 0, code, reason)}; }

XmlLoadResult LoadText(std::u16string_view text, const XmlSchemaCache* schemas)
{
    if (text.starts_with(u'\uFEFF')) text.remove_prefix(1);
    if (text.size() > c_maxBytes) return ErrorResult(XML_ERR_INTERNAL_ERROR, u"The document is too large");
    const std::size_t forbidden = FindForbiddenCharacter(text);
    if (forbidden != text.npos) {
        return {{}, ErrorAt(text, forbidden, XML_ERR_INVALID_CHAR, u"A character that XML forbids")};
    }
    return XmlLoader(schemas).Load(ToUtf8(text));
}

// Decodes UTF-16 itself, and leaves all other encodings to libxml2.
XmlLoadResult LoadBytes(std::string_view bytes, const XmlSchemaCache* schemas)
{
    using namespace std::string_view_literals;
    // A UTF-16 file starts with a byte order mark, or with "<" encoded as two bytes.
    const bool isLittle = bytes.starts_with("\xFF\xFE"sv) || bytes.starts_with("<\0"sv);
    const bool isBig = bytes.starts_with("\xFE\xFF"sv) || bytes.starts_with("\0<"sv);
    if (!isLittle && !isBig) return XmlLoader(schemas).Load(bytes, true);

    if (bytes.size() % 2 != 0) return ErrorResult(XML_ERR_INVALID_CHAR, u"The file ends within a character");
    Text text(bytes.size() / 2, u'\0');
    for (std::size_t i = 0; i < text.size(); ++i) {
        const auto low = static_cast<unsigned char>(bytes[2 * i + (isLittle ? 0 : 1)]);
        const auto high = static_cast<unsigned char>(bytes[2 * i + (isLittle ? 1 : 0)]);
        text[i] = static_cast<char16_t>(high << 8 | low);
    }
    return LoadText(text, schemas);
}

XmlLoadResult LoadFile(const std::filesystem::path& file, const XmlSchemaCache* schemas)
{
    std::error_code error;
    const std::uintmax_t size = std::filesystem::file_size(file, error);
    if (size > c_maxBytes && !error) return ErrorResult(XML_ERR_INTERNAL_ERROR, u"The document is too large");

    const std::vector<std::uint8_t> bytes = error ? std::vector<std::uint8_t>() : Files::Read(file, error);
    if (error) return ErrorResult(XML_IO_LOAD_ERROR, Files::GetErrnoText(error.value()));
    return LoadBytes({reinterpret_cast<const char*>(bytes.data()), bytes.size()}, schemas);
}
} // namespace

XmlLoadResult LoadXml(std::u16string_view text, std::shared_ptr<const XmlSchemaCache> schemas)
{
    return LoadText(text, schemas.get());
}

XmlLoadResult LoadXmlFile(const std::filesystem::path& file, std::shared_ptr<const XmlSchemaCache> schemas)
{
    XmlLoadResult load = LoadFile(file, schemas.get());
    if (!load) load.error.file = FromUtf8(file.string());
    return load;
}
