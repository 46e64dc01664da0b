// A small XML library. While a thread changes a tree, no other thread may use that tree.

// Example:
//
//     XmlDocument document = LoadXml(u"<lamps><lamp room='hall'/></lamps>").document;
//     document.SelectOne(u"//lamp[@room='hall']").SetAttribute(u"on", u"1");
//     Text text = document.ToXml();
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

// A handle to a node, which keeps the whole tree alive. Even a const handle can change the node.
class XmlNode
{
public:
    enum class Type
    {
        Document,
        Element,
        Attribute,
        TextNode,
        CData,
        Comment,
        Instruction
    };

    XmlNode() = default; // A null handle. Using it throws ComError(E_POINTER).
    XmlNode(const XmlNode& other);
    XmlNode(XmlNode&& other) noexcept;
    XmlNode& operator=(XmlNode other) noexcept;
    ~XmlNode(); // Safe even while another thread is changing the tree.
    explicit operator bool() const { return m_node != nullptr; }
    friend bool operator==(const XmlNode& left, const XmlNode& right) { return left.m_node == right.m_node; }

    // If `name` has a prefix, pass the prefix's namespace as `uri`. You can omit `uri` if you will insert the new
    // element below an element that declares the prefix. Throws ComError if `name` is invalid.
    static XmlNode CreateElement(std::u16string_view name, std::u16string_view uri = {});
    static XmlNode CreateTextNode(std::u16string_view text);

    Type Kind() const;
    Text Name() const; // With the prefix, as in "fdt:Tag".
    Text LocalName() const;
    Text NamespaceUri() const;

    std::optional<Text> Value() const; // Returns nullopt for elements and documents.
    Text InnerText() const;            // Includes the text of all descendants.

    // Sets the text of this node. In an element, the text replaces all children. Drops characters that XML forbids, and
    // everything after a NUL.
    void SetText(std::u16string_view text) const;

    XmlNode Parent() const;
    XmlDocument Document() const; // Returns null if this node is the document, or does not belong to one.

    XmlNode FirstChild() const;
    XmlNode NextSibling() const;
    std::vector<XmlNode> Children() const;

    // Namespace declarations such as "xmlns:fdt" count as attributes here. `name` includes the prefix, if there is one.
    std::vector<XmlNode> Attributes() const;
    XmlNode Attribute(std::u16string_view name) const;
    std::optional<Text> AttributeValue(std::u16string_view name) const;

    // `uri` is the namespace of the attribute. It is ignored if the attribute already exists.
    void SetAttribute(std::u16string_view name, std::u16string_view value, std::u16string_view uri = {}) const;
    void RemoveAttribute(std::u16string_view name) const;

    // These functions move `child` into this node and return `child`. They throw ComError if this node cannot contain
    // `child`.
    XmlNode Append(XmlNode child) const;
    XmlNode InsertBefore(XmlNode child, const XmlNode& next) const; // If `next` is null, appends `child`.
    XmlNode Replace(XmlNode child, const XmlNode& old) const;

    void Remove() const; // Removes this node from its parent. The node stays valid.
    XmlNode Clone() const;

    // Paths are written like simple XPath expressions, with these differences:
    //
    //     Tag[0]     Finds the first <Tag> of each parent, because positions start at 0.
    //     Tag        Finds each element that is written as <Tag>, without a prefix, in any namespace.
    //     fdt:Tag    Finds each <Tag> in the namespace that DeclarePrefixes() assigned to "fdt", even if the document
    //                uses another prefix. If "fdt" was not declared, finds each element that is written as <fdt:Tag>.

    // Returns the matching nodes in document order. Throws ComError if the path is malformed.
    std::vector<XmlNode> Select(std::u16string_view path) const;
    XmlNode SelectOne(std::u16string_view path) const; // Returns the first match, or null.

    // Each "{}" in the path stands for the next string in `values`, as in u"//Device[@id={}]". Pass untrusted input
    // only in `values`, never in the path itself.
    std::vector<XmlNode> Select(std::u16string_view path, std::initializer_list<std::u16string_view> values) const;
    XmlNode SelectOne(std::u16string_view path, std::initializer_list<std::u16string_view> values) const;

    // Converts this node to XML text, without the attributes that a schema has added. Writes an XML declaration only if
    // the loaded text had one.
    Text ToXml() const;

    struct Node; // Internal to the platform library.
    explicit XmlNode(Node* node);
    Node* GetNode() const { return m_node; }

protected:
    Node* m_node = nullptr;
};

class XmlDocument : public XmlNode
{
public:
    XmlDocument() = default;          // A null handle.
    static XmlDocument CreateEmpty(); // Creates a document without a root element.

    XmlNode RootElement() const; // Returns null if there is no root element.

    struct PrefixDeclaration
    {
        Text prefix;
        Text uri;
    };

    // Declares the prefixes that Select may use in this document. Replaces all earlier declarations.
    void DeclarePrefixes(const std::vector<PrefixDeclaration>& prefixes) const;

    // Returns the URIs of all namespace declarations in the document, without duplicates.
    std::vector<Text> NamespaceUris() const;

    explicit XmlDocument(Node* node) : XmlNode(node) {}
};

struct XmlError
{
    std::int32_t code = 0; // 0 means no error.
    std::int32_t line = 0;
    std::int32_t column = 0;
    std::int32_t position = 0; // The offset in the text, in UTF-16 code units.
    Text reason;
    Text sourceLine; // The line that contains the error.
    Text file;
};

struct XmlLoadResult
{
    XmlDocument document; // Without white space between tags. Null if loading failed.
    XmlError error;

    explicit operator bool() const { return static_cast<bool>(document); }
};

// Rejects documents with a DTD. If `schemas` is set, validates the document and adds default attributes.
XmlLoadResult LoadXml(std::u16string_view text, std::shared_ptr<const XmlSchemaCache> schemas = nullptr);
XmlLoadResult LoadXmlFile(const std::filesystem::path& file, std::shared_ptr<const XmlSchemaCache> schemas = nullptr);

// Escapes special characters, including quotes, so that the result can be used in attribute values.
Text EscapeXml(std::u16string_view value);
