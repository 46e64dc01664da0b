// Implements XmlNode::ToXml.
#include "platform/ComError.h"
#include "platform/XmlText.h"
#include "platform/XmlTree.h"

#include <algorithm>
#include <set>

namespace {
using Node = XmlNode::Node;
using Type = XmlNode::Type;

class XmlWriter
{
public:
    explicit XmlWriter(const Node& top) : m_top(&top) {}
    std::string Write();

private:
    struct NamespaceDeclaration
    {
        std::string_view prefix;
        std::string_view uri;
        const Node* element;
    };

    void WriteStart(const Node& node);
    void WriteEnd(const Node& node);
    void WriteStartTag(const Node& element);
    void DeclareInheritedNamespaces(const Node& element);
    void DeclareNamespaceIfMissing(const Node& element, const XmlName& name);
    void WriteNamespaceDeclaration(const Node& element, std::string_view prefix, std::string_view uri);
    void WriteAttribute(const Node& attribute);
    const NamespaceDeclaration* FindDeclaration(std::string_view prefix) const;

    const Node* m_top;
    std::string m_xml;
    std::vector<NamespaceDeclaration> m_declarations; // The namespace declarations of all open elements.
};

std::string XmlWriter::Write()
{
    WriteStart(*m_top);
    for (const Node* node = m_top;;) {
        if (node->firstChild) {
            node = node->firstChild;
        } else {
            for (WriteEnd(*node); node != m_top && !node->next; WriteEnd(*node))
                node = node->parent;
            if (node == m_top) return std::move(m_xml);
            node = node->next;
        }
        WriteStart(*node);
    }
}

void XmlWriter::WriteStart(const Node& node)
{
    switch (node.type) {
    case Type::Document:
        if (node.hasXmlDeclaration) m_xml += "<?xml version=\"1.0\"?>";
        break;
    case Type::Element:
        WriteStartTag(node);
        break;
    case Type::Attribute:
        WriteAttribute(node);
        break;
    case Type::TextNode:
        AppendEscaped(m_xml, node.value);
        break;
    case Type::CData:
        m_xml += "<![CDATA[";
        // Any "]]>" in the text would end the CDATA section, so split it between two sections.
        for (std::string_view rest = node.value;;) {
            const std::size_t end = rest.find("]]>");
            m_xml += rest.substr(0, end);
            if (end == rest.npos) break;
            m_xml += "]]]]><![CDATA[>";
            rest.remove_prefix(end + 3);
        }
        m_xml += "]]>";
        break;
    case Type::Comment:
        m_xml.append("<!--").append(node.value).append("-->");
        break;
    case Type::Instruction:
        m_xml.append("<?").append(node.name->qualifiedName).append(node.value.empty() ? "" : " ").append(node.value) +=
            "?>";
        break;
    }
}

void XmlWriter::WriteEnd(const Node& node)
{
    if (node.type != Type::Element) return;
    if (node.firstChild) m_xml.append("</").append(node.name->qualifiedName) += '>';
    while (!m_declarations.empty() && m_declarations.back().element == &node)
        m_declarations.pop_back();
}

void XmlWriter::WriteStartTag(const Node& element)
{
    m_xml.append("<").append(element.name->qualifiedName);
    for (const Node* attribute = element.firstAttribute; attribute; attribute = attribute->next) {
        const XmlName& name = *attribute->name;
        if (!name.IsNamespaceDeclaration()) continue;
        m_declarations.push_back({name.Prefix().empty() ? "" : name.Local(), attribute->value, &element});
    }
    if (&element == m_top) DeclareInheritedNamespaces(element);
    DeclareNamespaceIfMissing(element, *element.name);
    for (const Node* attribute = element.firstAttribute; attribute; attribute = attribute->next) {
        if (!attribute->isSchemaDefault && !attribute->name->Prefix().empty())
            DeclareNamespaceIfMissing(element, *attribute->name);
    }
    for (const Node* attribute = element.firstAttribute; attribute; attribute = attribute->next) {
        if (attribute->isSchemaDefault) continue;
        m_xml += ' ';
        WriteAttribute(*attribute);
    }
    m_xml += element.firstChild ? ">" : "/>";
}

const XmlWriter::NamespaceDeclaration* XmlWriter::FindDeclaration(std::string_view prefix) const
{
    const auto found =
        std::find_if(m_declarations.rbegin(), m_declarations.rend(),
                     [&](const NamespaceDeclaration& declaration) { return declaration.prefix == prefix; });
    return found == m_declarations.rend() ? nullptr : &*found;
}

void XmlWriter::WriteNamespaceDeclaration(const Node& element, std::string_view prefix, std::string_view uri)
{
    m_declarations.push_back({prefix, uri, &element});
    m_xml.append(prefix.empty() ? " xmlns" : " xmlns:").append(prefix).append("=\"");
    AppendEscaped(m_xml, uri, "\"");
    m_xml += '"';
}

// Copies namespace declarations from the ancestors to `element`, because the ancestors themselves are not written.
// Copies only the declarations that `element` and its descendants use.
void XmlWriter::DeclareInheritedNamespaces(const Node& element)
{
    std::set<std::string_view> used;
    for (const Node* node = &element; node; node = node->NextInDocumentOrder(&element)) {
        if (node->type == Type::Element) used.insert(node->name->Prefix());
        for (const Node* attribute = node->firstAttribute; attribute; attribute = attribute->next) {
            const std::string_view prefix = attribute->name->Prefix();
            if (!attribute->isSchemaDefault && !prefix.empty()) used.insert(prefix);
        }
    }
    for (const NamespaceDeclaration& declaration : m_declarations)
        used.erase(declaration.prefix);

    for (const Node* ancestor = element.parent; ancestor; ancestor = ancestor->parent) {
        for (const Node* attribute = ancestor->firstAttribute; attribute; attribute = attribute->next) {
            if (!attribute->name->IsNamespaceDeclaration()) continue;
            const std::string_view prefix = attribute->name->Prefix().empty() ? "" : attribute->name->Local();
            if (used.erase(prefix) > 0 && !attribute->value.empty())
                WriteNamespaceDeclaration(element, prefix, attribute->value);
        }
    }
}

// The namespace declaration can be missing if the program created or moved the node.
void XmlWriter::DeclareNamespaceIfMissing(const Node& element, const XmlName& name)
{
    if (name.uri.empty() || name.Prefix() == "xml") return;
    const NamespaceDeclaration* declaration = FindDeclaration(name.Prefix());
    if (declaration && (declaration->uri == name.uri || declaration->element == &element)) return;
    WriteNamespaceDeclaration(element, name.Prefix(), name.uri);
}

void XmlWriter::WriteAttribute(const Node& attribute)
{
    m_xml.append(attribute.name->qualifiedName).append("=\"");
    AppendEscaped(m_xml, attribute.value, "\"");
    m_xml += '"';
}
} // namespace

Text XmlNode::ToXml() const
{
    if (!m_node) throw ComError(E_POINTER);
    return FromUtf8(XmlWriter(*m_node).Write());
}
