/*
 * Checks the elements of a document against the declarations of the added schemas and reports the
 * first error. The cache holds a shared lock while a SchemaChecker walks the tree in document
 * order. For an element with a schema type, the checker tests the attributes present, then adds or
 * demands missing ones, then runs the children through the content matcher. A failing step records
 * the error and returns false up to the walk, which stops and adds the line number.
 */
#include "platform/XmlSchemaCache.h"

#include "platform/ComError.h"
#include "platform/Format.h"
#include "platform/XmlSchema.h"

#include <libxml/xmlerror.h>

#include <mutex>
#include <shared_mutex>

namespace {
using Node = XmlNode::Node;
using Type = XmlNode::Type;
using Content = XmlElementType::Content;

bool IsSchemaUri(std::string_view uri) { return uri.starts_with("x-schema:"); }

// Empty text counts as blank too, because the search then also yields npos.
bool IsBlank(std::string_view text) { return text.find_first_not_of(" \t\r\n") == text.npos; }

std::string Quoted(std::string_view text) { return std::string("\"").append(text) + '"'; }

std::string Quoted(const Node* node) { return Quoted(node->name->qualifiedName); }

// Checks one document, element by element.
class SchemaChecker
{
public:
    explicit SchemaChecker(const XmlDeclarations& declarations) : m_declarations(declarations) {}

    XmlError Check(Node* document);

private:
    bool CheckElement(Node* element);
    bool CheckAttribute(const Node* element, const Node* attribute, const XmlElementType* type);
    bool CheckMissingAttribute(Node* element, const XmlAttributeUse& use);
    bool CheckContent(const Node* element, const XmlElementType& type);
    bool CheckChild(const Node* element, const Node* child, const XmlElementType& type);

    const XmlDeclaration* Find(const Node* node) const;
    // Returns the valid elements as a suffix for an error message, for example "; expected: Lamp, Switch".
    std::string DescribeExpectedElements() const;
    bool FailUndeclared(const Node* node);
    bool SetError(std::int32_t code, const std::string& reason);

    const XmlDeclarations& m_declarations;
    XmlContentMatcher m_matcher;
    XmlError m_error;
};

XmlError SchemaChecker::Check(Node* document)
{
    // Default attributes may be inserted during this walk. That does not disturb it, because
    // NextInDocumentOrder() skips attributes. An error in an attribute or child gets the line of
    // the element being checked.
    for (Node* node = document; node; node = node->NextInDocumentOrder(document)) {
        if (node->type != Type::Element || CheckElement(node)) continue;
        m_error.line = node->line;
        break;
    }
    return m_error;
}

bool SchemaChecker::CheckElement(Node* element)
{
    // Stays null for an element outside the schema namespaces. Its attributes are still checked,
    // since they can have a schema namespace of their own.
    const XmlElementType* type = nullptr;
    if (IsSchemaUri(element->name->uri)) {
        const XmlDeclaration* declaration = Find(element);
        if (!declaration || !declaration->elementType) return FailUndeclared(element);
        type = declaration->elementType.get();
    }
    for (const Node* attribute = element->firstAttribute; attribute; attribute = attribute->next) {
        if (!attribute->name->IsNamespaceDeclaration() && !CheckAttribute(element, attribute, type)) return false;
    }
    if (!type) return true;
    // Runs after the loop above, so the defaults inserted here do not go through CheckAttribute()
    // in the same pass.
    for (const auto& [name, use] : type->attributes) {
        if (!CheckMissingAttribute(element, use)) return false;
    }
    return CheckContent(element, *type);
}

// Looks for the declaration in two places: the attribute's own namespace can lead to one through
// Find(), and an entry in the element's type replaces it. `type` is null if the element has no
// schema type.
bool SchemaChecker::CheckAttribute(const Node* element, const Node* attribute, const XmlElementType* type)
{
    const XmlDeclaration* declaration = nullptr;
    if (IsSchemaUri(attribute->name->uri)) {
        declaration = Find(attribute);
        if (!declaration || !declaration->attributeType) return FailUndeclared(attribute);
    }
    if (type) {
        const auto use = type->attributes.find(XmlNameView{attribute->name->uri, attribute->name->Local()});
        if (use != type->attributes.end()) {
            declaration = use->second.attributeDeclaration;
        } else if (!type->allowsUndeclaredContent) {
            return SetError(XML_DTD_UNKNOWN_ATTRIBUTE,
                            "The attribute " + Quoted(attribute) + " is not allowed in " + Quoted(element));
        }
    }
    // Accept any value if the type of the attribute is unknown, for example because its schema is not loaded.
    if (!declaration || !declaration->attributeType) return true;
    if (declaration->attributeType->dataType.Accepts(attribute->value)) return true;
    return SetError(XML_DTD_ATTRIBUTE_VALUE,
                    Quoted(attribute->value) + " is not a value for the attribute " + Quoted(attribute));
}

bool SchemaChecker::CheckMissingAttribute(Node* element, const XmlAttributeUse& use)
{
    const XmlAttributeType* type = use.attributeDeclaration->attributeType.get();
    // The schema that declares this attribute is not loaded, so accept elements without the attribute.
    if (!type) return true;
    // A default at the place of use wins over the default of the attribute type. If there is
    // either, even a required attribute is filled in rather than reported.
    const std::optional<std::string>& value = use.defaultValue ? use.defaultValue : type->defaultValue;
    if (!value && !use.isRequired && !type->isRequired) return true;

    for (const Node* attribute = element->firstAttribute; attribute; attribute = attribute->next) {
        if (attribute->name->Local() == use.name->Local() && attribute->name->uri == use.name->uri) return true;
    }
    if (!value) {
        return SetError(XML_DTD_MISSING_ATTRIBUTE,
                        "The attribute " + Quoted(use.name->qualifiedName) + " is missing in " + Quoted(element));
    }

    // Insert() links the node into the tree, which deletes it later. Its handleCount is 0, so it
    // adds no handle to the element.
    auto* attribute = new Node(Type::Attribute, use.name, *value);
    attribute->isSchemaDefault = true;
    element->Insert(attribute);
    return true;
}

bool SchemaChecker::CheckContent(const Node* element, const XmlElementType& type)
{
    // The loop visits direct children only and Check() does not recurse, so one matcher can serve
    // the elements in turn.
    m_matcher.StartElement(type.contentModel);
    for (const Node* child = element->firstChild; child; child = child->next) {
        if (!CheckChild(element, child, type)) return false;
    }
    if (!m_matcher.IsComplete())
        return SetError(XML_DTD_CONTENT_MODEL, Quoted(element) + " is incomplete" + DescribeExpectedElements());
    // InnerText() joins the text of all descendants, so "4", a comment and "2" are tested as "42".
    // AcceptsAnyText() comes first to avoid building that string.
    if (type.dataType.AcceptsAnyText() || type.dataType.Accepts(element->InnerText())) return true;
    return SetError(XML_DTD_CONTENT_MODEL, Quoted(element->InnerText()) + " is not a value for " + Quoted(element));
}

bool SchemaChecker::CheckChild(const Node* element, const Node* child, const XmlElementType& type)
{
    if (child->type == Type::TextNode || child->type == Type::CData) {
        // Blank text passes whatever the content type, so indentation between child elements is no
        // error.
        if (type.content == Content::TextOnly || type.content == Content::Mixed || IsBlank(child->value)) return true;
        return SetError(XML_DTD_CONTENT_MODEL, "No text is allowed in " + Quoted(element));
    }
    if (child->type != Type::Element) return true;

    const XmlDeclaration* declaration = Find(child);
    if (m_matcher.Accept(declaration)) return true;
    // An open type tolerates children that its content model does not mention. If the model lists
    // Lamp and Switch, an extra Fan passes, but a Switch in the wrong place fails.
    if (type.allowsUndeclaredContent && type.content != Content::Empty && !type.contentModel.ContainsChild(declaration))
        return true;
    return SetError(XML_DTD_CONTENT_MODEL,
                    Quoted(child) + " is not allowed here in " + Quoted(element) + DescribeExpectedElements());
}

const XmlDeclaration* SchemaChecker::Find(const Node* node) const
{
    // Uses the local name, so a:Lamp and b:Lamp find the same declaration if both prefixes stand
    // for the same URI.
    return m_declarations.Find({node->name->uri, node->name->Local()});
}

std::string SchemaChecker::DescribeExpectedElements() const
{
    std::string text;
    for (const XmlDeclaration* child : m_matcher.GetExpectedChildren())
        text += (text.empty() ? "; expected: " : ", ") + child->name;
    return text;
}

// Also reached if the name is declared, but as the other kind, such as an attribute name used for
// an element.
bool SchemaChecker::FailUndeclared(const Node* node)
{
    const std::string& uri = node->name->uri;
    if (!m_declarations.HasSchema(uri)) return SetError(XML_DTD_NO_DTD, "There is no schema " + Quoted(uri));
    return SetError(node->type == Type::Element ? XML_DTD_UNKNOWN_ELEM : XML_DTD_UNKNOWN_ATTRIBUTE,
                    "The schema " + Quoted(uri) + " does not know " + Quoted(node));
}

// Returns false so that a check can fail with `return SetError(...)`. Check() fills in the line.
bool SchemaChecker::SetError(std::int32_t code, const std::string& reason)
{
    m_error.code = code;
    m_error.reason = FromUtf8(reason);
    return false;
}
} // namespace

class XmlSchemaCache::Schemas
{
public:
    mutable std::shared_mutex mutex;
    XmlDeclarations declarations; // Guarded by `mutex`.
};

XmlSchemaCache::XmlSchemaCache() : m_schemas(std::make_unique<Schemas>()) {}

XmlSchemaCache::~XmlSchemaCache() = default;

bool XmlSchemaCache::AddFile(const std::filesystem::path& file)
{
    // Only the file name counts, so a/Lamps.xml and b/Lamps.xml share one URI and the second is
    // not added.
    const std::string uri = "x-schema:" + file.filename().string();
    if (Contains(FromUtf8(uri))) return false;

    const XmlLoadResult load = LoadXmlFile(file);
    if (!load) throw ComError(E_FAIL, {.description = Format(u"Line %d: %s", load.error.line, load.error.reason)});
    // Locked only after loading, so that reading a file does not block running checks. Contains()
    // would lock the same mutex again, which shared_mutex does not allow, so the next line asks
    // the declarations directly.
    const std::unique_lock lock(m_schemas->mutex);
    if (m_schemas->declarations.HasSchema(uri)) return false; // Another thread added the schema in the meantime.
    m_schemas->declarations.AddSchema(uri, load.document);
    return true;
}

bool XmlSchemaCache::Contains(std::u16string_view uri) const
{
    const std::shared_lock lock(m_schemas->mutex);
    return m_schemas->declarations.HasSchema(ToUtf8(uri));
}

XmlError XmlSchemaCache::Check(const XmlDocument& document) const
{
    if (!document) throw ComError(E_POINTER);
    // Held until the checker is done, because it keeps a reference to the declarations. Several
    // checks can run at the same time, but AddFile() has to wait before it adds a schema.
    const std::shared_lock lock(m_schemas->mutex);
    return SchemaChecker(m_schemas->declarations).Check(document.GetNode());
}
