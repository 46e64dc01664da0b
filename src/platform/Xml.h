// A light XML tree. A node is a small handle: copies mean the same node, const ones may change it, and whatever tree it
// hangs in lives as long as any of them. Any thread may read and let go of nodes; whoever changes a tree reads and
// writes it alone.
//
//     XmlDocument document = LoadXml(u"<lamps><lamp room='hall'/></lamps>").document;
//     document.SelectOne(u"//lamp[@room='hall']").SetAttribute(u"on", u"1");
//     Text text = document.Xml();
#pragma once

#include "platform/Text.h"

#include <cstddef>
#include <cstdint>
#include <filesystem>
#include <memory>
#include <optional>
#include <vector>

class XmlDocument;
class XmlSchemaCache;

class XmlNode
{
public:
    enum class Type
    {
        Document,
        Element,
        Attribute,
        Characters,
        CData,
        Comment,
        Instruction
    };

    XmlNode() = default; // No node. Using it throws ComError(E_POINTER).
    XmlNode(const XmlNode& other);
    XmlNode(XmlNode&& other) noexcept;
    XmlNode& operator=(XmlNode other) noexcept;
    ~XmlNode();
    explicit operator bool() const { return m_node != nullptr; }
    friend bool operator==(const XmlNode& left, const XmlNode& right) { return left.m_node == right.m_node; }

    // New nodes that hang nowhere yet. A name like "fdt:Tag" without a URI has none until the text is loaded again, and
    // is found and written as it stands. Throw ComError for a name that XML forbids.
    static XmlNode Element(std::u16string_view name, std::u16string_view uri = {});
    static XmlNode TextNode(std::u16string_view text);

    Type Kind() const;
    Text Name() const;      // As written, "fdt:Tag".
    Text LocalName() const; // "Tag".
    Text Uri() const;       // Of its namespace; empty if it has none.

    // Of attributes, texts, comments and instructions; elements and documents have none.
    std::optional<Text> Value() const;
    // All texts below the node, joined; the value of an attribute.
    Text InnerText() const;
    // Replaces whatever is below an element, or a value. Here and wherever a text enters a tree it ends at its first
    // NUL, and other characters that XML forbids are dropped.
    void SetText(std::u16string_view text) const;

    XmlNode Parent() const;       // The element of an attribute.
    XmlDocument Document() const; // Null for a document and for what hangs in none.
    XmlNode FirstChild() const;
    XmlNode NextSibling() const;
    std::vector<XmlNode> Children() const; // A list of its own: the tree may change while it is walked.

    // Attributes keep their order, new ones go last; namespace declarations stand among them. Names are as written;
    // like elements, new attributes have no URI unless it is given.
    std::vector<XmlNode> Attributes() const;
    XmlNode Attribute(std::u16string_view name) const; // Null if missing.
    std::optional<Text> AttributeValue(std::u16string_view name) const;
    void SetAttribute(std::u16string_view name, std::u16string_view value, std::u16string_view uri = {}) const;
    void RemoveAttribute(std::u16string_view name) const;

    // A child that hangs elsewhere, also in another document, is moved. Each answers the child, and throws ComError if
    // it cannot stand there: below itself, or as a document's second element.
    XmlNode Append(XmlNode child) const;
    XmlNode InsertBefore(XmlNode child, const XmlNode& next) const; // At the end if `next` is null.
    XmlNode Replace(XmlNode child, const XmlNode& old) const;       // `old` lives on.

    void Remove() const;   // Takes the node out of its parent; it lives on.
    XmlNode Clone() const; // A deep copy that hangs nowhere.

    // Nodes in document order, each once, by a path such as u"//Device[@id='1' and not(Channel)]/@tag". `/` and `//` at
    // its start begin at the document, from any node. Positions count from 0, among the children of one parent. A name
    // without prefix matches what is written without one, whatever its URI; a prefix that the document declares for
    // selections matches by URI, any other one as written. Throw ComError for a malformed path.
    std::vector<XmlNode> Select(std::u16string_view path) const;
    XmlNode SelectOne(std::u16string_view path) const; // The first; null if there is none.

    // For values from outside, which must not become part of a path: each "{}" in it stands for the next value, as in
    // u"//Device[@id={}]".
    std::vector<XmlNode> Select(std::u16string_view path, std::initializer_list<std::u16string_view> values) const;
    XmlNode SelectOne(std::u16string_view path, std::initializer_list<std::u16string_view> values) const;

    // As text: double quotes, no added white space, and a declaration only if the source had one. An inner node
    // declares every prefix that it uses. Attributes that a schema filled in are left out.
    Text Xml() const;

    struct Node; // For the platform's own files.
    explicit XmlNode(Node* node);
    Node* Inner() const { return m_node; }

protected:
    Node* m_node = nullptr;
};

class XmlDocument : public XmlNode
{
public:
    XmlDocument() = default;    // No document.
    static XmlDocument Empty(); // One without a root element.

    XmlNode Root() const; // Null if it has none.

    // The prefixes that selections from this document's nodes may use. Replaces earlier declarations.
    struct Prefix
    {
        Text prefix;
        Text uri;
    };
    void DeclarePrefixes(const std::vector<Prefix>& prefixes) const;

    std::vector<Text> NamespaceUris() const; // All that its nodes declare, each once.

    explicit XmlDocument(Node* node) : XmlNode(node) {}
};

struct XmlError
{
    std::int32_t code = 0; // 0: none.
    std::int32_t line = 0;
    std::int32_t column = 0;
    std::int32_t position = 0; // From the start of the text, in its units.
    Text reason;
    Text source; // The line at fault.
    Text file;
};

struct XmlLoad
{
    XmlDocument document; // Null after a failure.
    XmlError error;

    explicit operator bool() const { return static_cast<bool>(document); }
};

// Never throw. Nothing outside the text is read, whatever it names; depth and size are bounded. White space alone is no
// text. With a schema cache the document is checked, and attributes with a default can be read and selected.
XmlLoad LoadXml(std::u16string_view text, std::shared_ptr<const XmlSchemaCache> schemas = nullptr);
XmlLoad LoadXmlFile(const std::filesystem::path& file, std::shared_ptr<const XmlSchemaCache> schemas = nullptr);

// For XML that is built as text: a value that may stand in either kind of quotes or between tags.
Text EscapeXml(std::u16string_view value);
