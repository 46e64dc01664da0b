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

[[noreturn]] void Refuse(const Node* node, std::string_view reason, std::string_view name = {})
{
    const std::string text = std::string(reason).append(name);
    throw ComError(E_FAIL, {.description = Format(u"Line %d: %s", node->line, FromUtf8(text))});
}

// The parts of a schema are elements of its language. Whatever else stands among them says nothing to a check.
std::vector<const Node*> Parts(const Node* parent, std::string_view kind, std::string_view otherKind = {})
{
    std::vector<const Node*> parts;
    for (const Node* node = parent->firstChild; node; node = node->next) {
        if (node->type != XmlNode::Type::Element || node->name->uri != SchemaUri) continue;
        if (node->name->Local() == kind || node->name->Local() == otherKind) parts.push_back(node);
    }
    return parts;
}

const std::string* FindValue(const Node* node, std::string_view name, std::string_view uri = {})
{
    for (const Node* attribute = node->firstAttribute; attribute; attribute = attribute->next) {
        if (attribute->name->Local() == name && attribute->name->uri == uri) return &attribute->value;
    }
    return nullptr;
}

const std::string& Required(const Node* node, std::string_view name)
{
    const std::string* value = FindValue(node, name);
    if (!value) Refuse(node, "An attribute is missing: ", name);
    return *value;
}

bool Has(const Node* node, std::string_view name, std::string_view value)
{
    const std::string* found = FindValue(node, name);
    return found && *found == value;
}

template <typename T>
struct Word
{
    std::string_view word;
    T meaning;
};

template <typename T, std::size_t Count>
T Meaning(const Node* node, std::string_view name, const Word<T> (&words)[Count], T ifMissing)
{
    const std::string* value = FindValue(node, name);
    if (!value) return ifMissing;
    for (const Word<T>& word : words) {
        if (word.word == *value) return word.meaning;
    }
    Refuse(node, "Unknown value: ", *value);
}

enum class Order
{
    Sequence,
    One,
    Many
};

constexpr Word<Order> Orders[] = {{"seq", Order::Sequence}, {"one", Order::One}, {"many", Order::Many}};
constexpr Word<Content> Contents[] = {{"empty", Content::Empty},
                                      {"textOnly", Content::TextOnly},
                                      {"eltOnly", Content::ElementsOnly},
                                      {"mixed", Content::Mixed}};
constexpr Word<bool> Models[] = {{"open", true}, {"closed", false}};
constexpr Word<bool> YesOrNo[] = {{"yes", true}, {"no", false}};

XmlDataType ReadDataType(const Node* node)
{
    XmlDataType type;
    const std::string* name = FindValue(node, "type", DataTypesUri);
    if (name) type.test = XmlDataType::FindTest(*name);

    const std::string* values = name && *name == "enumeration" ? FindValue(node, "values", DataTypesUri) : nullptr;
    if (!values) return type;
    constexpr std::string_view Blanks = " \t\r\n";
    for (std::size_t end = 0, begin = 0; (begin = values->find_first_not_of(Blanks, end)) != values->npos;) {
        end = std::min(values->find_first_of(Blanks, begin), values->size());
        type.values.push_back(values->substr(begin, end - begin));
    }
    return type;
}

class Reader
{
public:
    Reader(XmlDeclarations& declarations, const std::string& uri) : m_declarations(declarations), m_uri(uri) {}

    void Read(const Node* schema);
    void Publish(); // What a schema declares that was read to its end.

private:
    void ReadAttributeType(const Node* node, const std::string& uri);
    void ReadElementType(const Node* node);
    void ReadAttribute(const Node* node, XmlElementType& element, const std::string& elementUri);

    // These answer the first step of a part, given the step that follows it.
    Step ReadGroup(const Node* group, Order order, Step next);
    Step ReadPart(const Node* part, Step next);
    Step ReadPartOnce(const Node* part, Step next);

    XmlNameKey Resolve(const Node* node) const; // The name that its attribute "type" refers to.

    XmlDeclarations& m_declarations;
    const std::string& m_uri;
    XmlNameMap<std::unique_ptr<XmlElementType>> m_elements;
    XmlNameMap<std::unique_ptr<XmlAttributeType>> m_attributes;
    std::vector<const Node*> m_children; // References to element types of this schema.
    XmlContentModel* m_model = nullptr;  // Of the element type that is being read.
};

void Reader::Read(const Node* schema)
{
    for (const Node* node : Parts(schema, "AttributeType"))
        ReadAttributeType(node, m_uri);
    for (const Node* node : Parts(schema, "ElementType"))
        ReadElementType(node);
    for (const Node* node : m_children) {
        const XmlNameKey name = Resolve(node);
        if (!m_elements.contains(name)) Refuse(node, "An element type is missing: ", name.local);
    }
}

void Reader::Publish()
{
    for (auto& [name, element] : m_elements)
        m_declarations.Get(name).element = std::move(element);
    for (auto& [name, attribute] : m_attributes)
        m_declarations.Get(name).attribute = std::move(attribute);
}

void Reader::ReadAttributeType(const Node* node, const std::string& uri)
{
    const std::string& name = Required(node, "name");
    auto type = std::make_unique<XmlAttributeType>();
    type->dataType = ReadDataType(node);
    type->isRequired = Meaning(node, "required", YesOrNo, false);
    if (const std::string* value = FindValue(node, "default")) type->defaultValue = *value;
    if (!m_attributes.emplace(XmlNameKey{uri, name}, std::move(type)).second) {
        Refuse(node, "An attribute type stands twice: ", name);
    }
}

void Reader::ReadElementType(const Node* node)
{
    const std::string& name = Required(node, "name");
    auto type = std::make_unique<XmlElementType>();
    type->content = Meaning(node, "content", Contents, Content::Mixed);
    type->isOpen = Meaning(node, "model", Models, true);
    type->dataType = ReadDataType(node);

    // Attribute types inside an element type are its own: they are filed under its name.
    const std::string elementUri = m_uri + '#' + name;
    for (const Node* attribute : Parts(node, "AttributeType"))
        ReadAttributeType(attribute, elementUri);
    for (const Node* attribute : Parts(node, "attribute"))
        ReadAttribute(attribute, *type, elementUri);

    if (type->content == Content::ElementsOnly || type->content == Content::Mixed) {
        const Order order = type->content == Content::Mixed ? Order::Many : Order::Sequence;
        m_model = &type->children;
        m_model->Begin(ReadGroup(node, Meaning(node, "order", Orders, order), XmlContentModel::End));
    }
    if (!m_elements.emplace(XmlNameKey{m_uri, name}, std::move(type)).second) {
        Refuse(node, "An element type stands twice: ", name);
    }
}

void Reader::ReadAttribute(const Node* node, XmlElementType& element, const std::string& elementUri)
{
    const XmlNameKey name = Resolve(node);
    const bool isOwn = name.uri == m_uri;
    XmlNameKey type = name;
    if (isOwn && m_attributes.contains(XmlNameView{elementUri, name.local})) type.uri = elementUri;
    if (isOwn && !m_attributes.contains(type)) Refuse(node, "An attribute type is missing: ", name.local);

    XmlAttributeUse use;
    use.type = &m_declarations.Get(type);
    use.name = std::make_shared<XmlName>(isOwn ? name.local : Required(node, "type"), isOwn ? "" : name.uri);
    use.isRequired = Meaning(node, "required", YesOrNo, false);
    if (const std::string* value = FindValue(node, "default")) use.defaultValue = *value;
    if (!element.attributes.emplace(XmlNameKey{use.name->uri, name.local}, std::move(use)).second) {
        Refuse(node, "An attribute stands twice: ", name.local);
    }
}

Step Reader::ReadGroup(const Node* group, Order order, Step next)
{
    const std::vector<const Node*> parts = Parts(group, "element", "group");
    if (parts.empty()) return next;

    if (order == Order::Sequence) {
        for (std::size_t i = parts.size(); i-- > 0;)
            next = ReadPart(parts[i], next);
        return next;
    }
    // In any order and number: after each part everything may come again.
    const Step again = order == Order::Many ? m_model->Either() : next;
    Step any = XmlContentModel::Never;
    for (const Node* part : parts)
        any = m_model->Either(ReadPart(part, again), any);
    if (order == Order::One) return any;
    m_model->SetEither(again, any, next);
    return again;
}

Step Reader::ReadPart(const Node* part, Step next)
{
    const bool isOptional = Has(part, "minOccurs", "0");
    if (!Has(part, "maxOccurs", "*")) {
        const Step once = ReadPartOnce(part, next);
        return isOptional ? m_model->Either(once, next) : once;
    }
    const Step again = m_model->Either();
    const Step once = ReadPartOnce(part, again);
    m_model->SetEither(again, once, next);
    return isOptional ? again : once;
}

Step Reader::ReadPartOnce(const Node* part, Step next)
{
    if (part->name->Local() == "group") return ReadGroup(part, Meaning(part, "order", Orders, Order::Sequence), next);
    const XmlNameKey name = Resolve(part);
    if (name.uri == m_uri) m_children.push_back(part);
    return m_model->Child(&m_declarations.Get(name), next);
}

XmlNameKey Reader::Resolve(const Node* node) const
{
    const XmlName name(Required(node, "type"));
    if (name.Prefix().empty()) return {m_uri, name.written};
    const std::string declaration = "xmlns:" + std::string(name.Prefix());
    for (const Node* scope = node; scope; scope = scope->parent) {
        const Node* found = scope->FindAttribute(declaration);
        if (found) return {found->value, std::string(name.Local())};
    }
    Refuse(node, "An undeclared prefix: ", name.written);
}
} // namespace

void XmlDeclarations::AddSchema(const std::string& uri, const XmlDocument& document)
{
    const XmlNode root = document.Root();
    const Node* schema = root.Inner();
    if (schema->name->uri != SchemaUri || schema->name->Local() != "Schema") Refuse(schema, "Not a schema");

    Reader reader(*this, uri);
    reader.Read(schema);
    reader.Publish();
    m_schemas.insert(uri);
}

const XmlDeclaration* XmlDeclarations::Find(XmlNameView name) const
{
    const auto found = m_names.find(name);
    return found == m_names.end() ? nullptr : &found->second;
}

XmlDeclaration& XmlDeclarations::Get(const XmlNameKey& name)
{
    XmlDeclaration& declaration = m_names[name];
    declaration.name = name.local;
    return declaration;
}
