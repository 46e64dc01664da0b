/*
 * Turns a schema document into element types, attribute types and content models that documents
 * can be checked against. AddSchema() checks the root element and lets a SchemaReader collect the
 * types in its own maps; they move to the shared declarations only after the whole schema has been
 * read. Content models are graphs of steps built from back to front, because each step needs to
 * know its successor. Types refer to each other through pointers to XmlDeclaration entries, which
 * may exist before their types do. Errors are thrown as ComError with the line of the schema node.
 */
#include "platform/XmlSchema.h"

#include "platform/ComError.h"
#include "platform/Format.h"

#include <algorithm>
#include <vector>

namespace {
using Node = XmlNode::Node;
using Step = XmlContentModel::Step;
using Content = XmlElementType::Content;

constexpr std::string_view SchemaUri = "urn:schemas-microsoft-com:xml-data";
constexpr std::string_view DataTypesUri = "urn:schemas-microsoft-com:datatypes";

// Being [[noreturn]], it can end functions such as ReadKeyword() and ResolveTypeName() that have
// no value to return on failure.
[[noreturn]] void ThrowError(const Node* node, std::string_view reason, std::string_view name = {})
{
    const std::string text = std::string(reason).append(name);
    throw ComError(E_FAIL, {.description = Format(u"Line %d: %s", node->line, FromUtf8(text))});
}

// Returns the children that are schema elements named `kind` or `otherKind`, such as "element" and "group".
std::vector<const Node*> FindSchemaElements(const Node* parent, std::string_view kind, std::string_view otherKind = {})
{
    std::vector<const Node*> parts;
    for (const Node* node = parent->firstChild; node; node = node->next) {
        if (node->type != XmlNode::Type::Element || node->name->uri != SchemaUri) continue;
        // Without `otherKind`, the second comparison matches nothing, because an element's local
        // name is not empty.
        if (node->name->Local() == kind || node->name->Local() == otherKind) parts.push_back(node);
    }
    return parts;
}

// The result points into the node, so it is valid only while the document exists and the attribute
// is unchanged. By default, only attributes without a namespace match.
const std::string* FindAttributeValue(const Node* node, std::string_view name, std::string_view uri = {})
{
    for (const Node* attribute = node->firstAttribute; attribute; attribute = attribute->next) {
        if (attribute->name->Local() == name && attribute->name->uri == uri) return &attribute->value;
    }
    return nullptr;
}

const std::string& RequireAttribute(const Node* node, std::string_view name)
{
    const std::string* value = FindAttributeValue(node, name);
    if (!value) ThrowError(node, "An attribute is missing: ", name);
    return *value;
}

bool HasAttributeValue(const Node* node, std::string_view name, std::string_view value)
{
    const std::string* found = FindAttributeValue(node, name);
    return found && *found == value;
}

template <typename T>
struct Keyword
{
    std::string_view word;
    T meaning;
};

// A missing attribute yields `ifMissing`, but a present one must match a word exactly, including
// case. Otherwise, the schema is rejected.
template <typename T, std::size_t Count>
T ReadKeyword(const Node* node, std::string_view name, const Keyword<T> (&words)[Count], T ifMissing)
{
    const std::string* value = FindAttributeValue(node, name);
    if (!value) return ifMissing;
    for (const Keyword<T>& word : words) {
        if (word.word == *value) return word.meaning;
    }
    ThrowError(node, "Unknown value: ", *value);
}

enum class Order
{
    Sequence,
    One,
    Many
};

constexpr Keyword<Order> Orders[] = {{"seq", Order::Sequence}, {"one", Order::One}, {"many", Order::Many}};
constexpr Keyword<Content> Contents[] = {{"empty", Content::Empty},
                                         {"textOnly", Content::TextOnly},
                                         {"eltOnly", Content::ElementsOnly},
                                         {"mixed", Content::Mixed}};
constexpr Keyword<bool> Models[] = {{"open", true}, {"closed", false}};
constexpr Keyword<bool> YesOrNo[] = {{"yes", true}, {"no", false}};

// An unknown type name is not an error. It leaves `formatTest` null, so the format is not
// restricted.
XmlDataType ReadDataType(const Node* node)
{
    XmlDataType type;
    const std::string* name = FindAttributeValue(node, "type", DataTypesUri);
    if (name) type.formatTest = XmlDataType::FindFormatTest(*name);

    const std::string* values =
        name && *name == "enumeration" ? FindAttributeValue(node, "values", DataTypesUri) : nullptr;
    if (!values) return type;
    constexpr std::string_view Blanks = " \t\r\n";
    // Split the list at blanks. For " a bc", the first round takes positions 1 to 2 and the second
    // 3 to 5, where min() replaces npos with the size. The next search finds nothing and ends the
    // loop.
    for (std::size_t end = 0, begin = 0; (begin = values->find_first_not_of(Blanks, end)) != values->npos;) {
        end = std::min(values->find_first_of(Blanks, begin), values->size());
        type.values.push_back(values->substr(begin, end - begin));
    }
    return type;
}

// Reads one schema. It keeps references to the declarations and the URI, so both must outlive it.
// Reading may already create entries in the declarations, but these get their types only in
// AddToDeclarations().
class SchemaReader
{
public:
    SchemaReader(XmlDeclarations& declarations, const std::string& uri) : m_declarations(declarations), m_uri(uri) {}

    void Read(const Node* schema);
    // Adds the types found by Read() to the declarations. Do not call this if Read() failed.
    void AddToDeclarations();

private:
    void ReadAttributeType(const Node* node, const std::string& uri);
    void ReadElementType(const Node* node);
    void ReadAttribute(const Node* node, XmlElementType& element, const std::string& elementUri);

    // Each function adds the steps for `group` or `part` to m_model, and returns the first step. After the last step,
    // the model continues with `next`.
    Step ReadGroup(const Node* group, Order order, Step next);
    Step ReadPart(const Node* part, Step next);
    Step ReadPartOnce(const Node* part, Step next);

    XmlNameKey ResolveTypeName(const Node* node) const;

    XmlDeclarations& m_declarations;
    const std::string& m_uri;
    XmlNameMap<std::unique_ptr<XmlElementType>> m_elements;
    XmlNameMap<std::unique_ptr<XmlAttributeType>> m_attributes;
    // The nodes that refer to element types of this schema. Read() checks whether these types exist.
    std::vector<const Node*> m_elementReferences;
    XmlContentModel* m_model = nullptr; // The content model of the element type that is being read.
};

void SchemaReader::Read(const Node* schema)
{
    // Attribute types come first, because ReadAttribute() looks them up while the element types
    // are read.
    for (const Node* node : FindSchemaElements(schema, "AttributeType"))
        ReadAttributeType(node, m_uri);
    for (const Node* node : FindSchemaElements(schema, "ElementType"))
        ReadElementType(node);
    // Element types may refer to types that stand later in the schema, or to themselves, so check
    // the references only now.
    for (const Node* node : m_elementReferences) {
        const XmlNameKey name = ResolveTypeName(node);
        if (!m_elements.contains(name)) ThrowError(node, "An element type is missing: ", name.local);
    }
}

void SchemaReader::AddToDeclarations()
{
    // If the entry already has a type, the new one replaces it. The entry itself stays in place,
    // so pointers to it remain valid.
    for (auto& [name, element] : m_elements)
        m_declarations.GetOrCreate(name).elementType = std::move(element);
    for (auto& [name, attribute] : m_attributes)
        m_declarations.GetOrCreate(name).attributeType = std::move(attribute);
}

void SchemaReader::ReadAttributeType(const Node* node, const std::string& uri)
{
    const std::string& name = RequireAttribute(node, "name");
    auto type = std::make_unique<XmlAttributeType>();
    type->dataType = ReadDataType(node);
    type->isRequired = ReadKeyword(node, "required", YesOrNo, false);
    if (const std::string* value = FindAttributeValue(node, "default")) type->defaultValue = *value;
    if (!m_attributes.emplace(XmlNameKey{uri, name}, std::move(type)).second) {
        ThrowError(node, "An attribute type stands twice: ", name);
    }
}

void SchemaReader::ReadElementType(const Node* node)
{
    const std::string& name = RequireAttribute(node, "name");
    auto type = std::make_unique<XmlElementType>();
    type->content = ReadKeyword(node, "content", Contents, Content::Mixed);
    type->allowsUndeclaredContent = ReadKeyword(node, "model", Models, true);
    type->dataType = ReadDataType(node);

    // Element types can declare different attributes with the same name, so include the element's name in the URI.
    const std::string elementUri = m_uri + '#' + name;
    // Read the element's own attribute types before its attributes, which may refer to them.
    for (const Node* attribute : FindSchemaElements(node, "AttributeType"))
        ReadAttributeType(attribute, elementUri);
    for (const Node* attribute : FindSchemaElements(node, "attribute"))
        ReadAttribute(attribute, *type, elementUri);

    if (type->content == Content::ElementsOnly || type->content == Content::Mixed) {
        const Order order = type->content == Content::Mixed ? Order::Many : Order::Sequence;
        // The model is part of a heap object, so this pointer stays valid when `type` is moved
        // into the map.
        m_model = &type->contentModel;
        m_model->SetFirstStep(ReadGroup(node, ReadKeyword(node, "order", Orders, order), XmlContentModel::End));
    }
    if (!m_elements.emplace(XmlNameKey{m_uri, name}, std::move(type)).second) {
        ThrowError(node, "An element type stands twice: ", name);
    }
}

void SchemaReader::ReadAttribute(const Node* node, XmlElementType& element, const std::string& elementUri)
{
    const XmlNameKey name = ResolveTypeName(node);
    const bool isOwn = name.uri == m_uri;
    XmlNameKey type = name;
    // A type declared inside the element hides one of the same name at the top of the schema. With
    // the URI "urn:a" and the element "box", "urn:a#box" is tried before "urn:a".
    if (isOwn && m_attributes.contains(XmlNameView{elementUri, name.local})) type.uri = elementUri;
    if (isOwn && !m_attributes.contains(type)) ThrowError(node, "An attribute type is missing: ", name.local);

    XmlAttributeUse use;
    // An attribute type from another schema may not be loaded yet. Its entry is then created
    // without a type.
    use.attributeDeclaration = &m_declarations.GetOrCreate(type);
    use.name = std::make_shared<XmlName>(isOwn ? name.local : RequireAttribute(node, "type"), isOwn ? "" : name.uri);
    use.isRequired = ReadKeyword(node, "required", YesOrNo, false);
    if (const std::string* value = FindAttributeValue(node, "default")) use.defaultValue = *value;
    if (!element.attributes.emplace(XmlNameKey{use.name->uri, name.local}, std::move(use)).second) {
        ThrowError(node, "An attribute stands twice: ", name.local);
    }
}

Step SchemaReader::ReadGroup(const Node* group, Order order, Step next)
{
    const std::vector<const Node*> parts = FindSchemaElements(group, "element", "group");
    if (parts.empty()) return next;

    if (order == Order::Sequence) {
        // Go backwards, since each part needs the step that follows it. For the parts A and B, B
        // is linked to `next` first, and then A to B.
        for (std::size_t i = parts.size(); i-- > 0;)
            next = ReadPart(parts[i], next);
        return next;
    }
    // With order="many", the parts may occur in any order and any number of times, so build a loop.
    const Step again = order == Order::Many ? m_model->AddChoice() : next;
    // Each round puts one more choice in front of the chain. The parts A and B give "B, or else A,
    // or else a dead end".
    Step any = XmlContentModel::DeadEnd;
    for (const Node* part : parts)
        any = m_model->AddChoice(ReadPart(part, again), any);
    if (order == Order::One) return any;
    // The loop's options can be set only now, because the parts had to link back to `again` first.
    // Choosing `next` at once means that no part occurs.
    m_model->SetChoiceOptions(again, any, next);
    return again;
}

Step SchemaReader::ReadPart(const Node* part, Step next)
{
    const bool isOptional = HasAttributeValue(part, "minOccurs", "0");
    if (!HasAttributeValue(part, "maxOccurs", "*")) {
        const Step once = ReadPartOnce(part, next);
        return isOptional ? m_model->AddChoice(once, next) : once;
    }
    // Each occurrence leads back to `again`, which allows another one or continues with `next`.
    // Starting at `again` permits zero occurrences, while starting at `once` requires at least
    // one.
    const Step again = m_model->AddChoice();
    const Step once = ReadPartOnce(part, again);
    m_model->SetChoiceOptions(again, once, next);
    return isOptional ? again : once;
}

Step SchemaReader::ReadPartOnce(const Node* part, Step next)
{
    if (part->name->Local() == "group")
        return ReadGroup(part, ReadKeyword(part, "order", Orders, Order::Sequence), next);
    const XmlNameKey name = ResolveTypeName(part);
    // Only references within this schema are checked later. Types of other schemas may be absent.
    if (name.uri == m_uri) m_elementReferences.push_back(part);
    return m_model->AddChild(&m_declarations.GetOrCreate(name), next);
}

XmlNameKey SchemaReader::ResolveTypeName(const Node* node) const
{
    const XmlName name(RequireAttribute(node, "type"));
    if (name.Prefix().empty()) return {m_uri, name.qualifiedName};
    const std::string declaration = "xmlns:" + std::string(name.Prefix());
    // Search from the node outwards, so that the innermost declaration of the prefix wins. Its
    // value must equal the URI passed to AddSchema() for the other schema's types to be found.
    for (const Node* scope = node; scope; scope = scope->parent) {
        const Node* found = scope->FindAttribute(declaration);
        if (found) return {found->value, std::string(name.Local())};
    }
    ThrowError(node, "An undeclared prefix: ", name.qualifiedName);
}
} // namespace

void XmlDeclarations::AddSchema(const std::string& uri, const XmlDocument& document)
{
    const XmlNode root = document.RootElement();
    const Node* schema = root.GetNode();
    if (schema->name->uri != SchemaUri || schema->name->Local() != "Schema") ThrowError(schema, "Not a schema");

    SchemaReader reader(*this, uri);
    reader.Read(schema);
    reader.AddToDeclarations();
    // Comes last, so HasSchema() does not report a schema whose reading failed.
    m_schemaUris.insert(uri);
}

// An entry can exist just because a schema refers to the name, so callers must still check its
// type pointers for null.
const XmlDeclaration* XmlDeclarations::Find(XmlNameView name) const
{
    const auto found = m_declarationsByName.find(name);
    return found == m_declarationsByName.end() ? nullptr : &found->second;
}

// Content models and attribute uses keep pointers to the result. That works because
// std::unordered_map does not move its elements when it grows, but erasing an entry would leave
// those pointers dangling.
XmlDeclaration& XmlDeclarations::GetOrCreate(const XmlNameKey& name)
{
    XmlDeclaration& declaration = m_declarationsByName[name];
    declaration.name = name.local;
    return declaration;
}
