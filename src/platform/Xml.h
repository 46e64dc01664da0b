// A small XML library. An XmlNode is a handle to a node in a tree. Copies of a handle refer to the same node, and even
// a const handle can change it. A tree lives until the last handle to any of its nodes is destroyed.
//
// Handles may be destroyed on any thread at any time. Several threads may read a tree at the same time, but while a
// thread changes a tree, no other thread may use it.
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
    ~XmlNode();
    explicit operator bool() const { return m_node != nullptr; }
    friend bool operator==(const XmlNode& left, const XmlNode& right) { return left.m_node == right.m_node; }

    // Creates an element without a parent. Throws ComError if `name` is not a valid XML name.
    //
    // If `name` has a prefix, as in "fdt:Tag", also pass the `uri` of its namespace. Without the URI, Select finds the
    // element only by the same prefix.
    static XmlNode CreateElement(std::u16string_view name, std::u16string_view uri = {});
    static XmlNode CreateTextNode(std::u16string_view text); // Creates a text node without a parent.

    Type Kind() const;
    Text Name() const;         // With the prefix, as in "fdt:Tag".
    Text LocalName() const;    // Without the prefix, as in "Tag".
    Text NamespaceUri() const; // Empty if the node does not belong to a namespace.

    // Returns the value of an attribute, or the text of a text node, a comment or an instruction. Returns nullopt for
    // elements and documents.
    std::optional<Text> Value() const;

    // Returns the text of all descendants of an element or a document. For any other node, returns its value.
    Text InnerText() const;

    // Replaces all children of an element with `text`, or sets the value of an attribute, text node, comment or
    // instruction. Throws ComError for a document.
    //
    // Like all functions that store text in a tree, SetText truncates it at the first NUL and drops other characters
    // that XML does not allow.
    void SetText(std::u16string_view text) const;

    XmlNode Parent() const; // For an attribute, the element that it belongs to.

    // Returns null if this node is the document itself, or if its tree has no document.
    XmlDocument Document() const;

    XmlNode FirstChild() const;
    XmlNode NextSibling() const;

    // Returns a copy of the list, so callers may add and remove children while they iterate.
    std::vector<XmlNode> Children() const;

    // These functions treat namespace declarations, such as "xmlns:fdt", as attributes. `name` includes the prefix, if
    // any.
    std::vector<XmlNode> Attributes() const;           // Returns the attributes in the order of the XML text.
    XmlNode Attribute(std::u16string_view name) const; // Returns null if there is no such attribute.
    std::optional<Text> AttributeValue(std::u16string_view name) const;
    // Changes the value of an attribute, or adds a new attribute at the end. `uri` is the namespace of a new attribute.
    void SetAttribute(std::u16string_view name, std::u16string_view value, std::u16string_view uri = {}) const;
    void RemoveAttribute(std::u16string_view name) const;

    // These functions insert `child` and return it. If `child` already has a parent, even in another document, they
    // move it. They throw ComError if the new tree would be invalid, for example if `child` would contain itself or
    // become a second root element.
    XmlNode Append(XmlNode child) const;
    XmlNode InsertBefore(XmlNode child, const XmlNode& next) const; // Appends if `next` is null.
    XmlNode Replace(XmlNode child, const XmlNode& old) const;       // Removes `old`, which stays valid.

    void Remove() const;   // Removes the node from its parent. The node stays valid.
    XmlNode Clone() const; // Returns a deep copy without a parent.

    // Returns the nodes that match a path such as u"//Device[@id='1' and not(Channel)]/@tag", in document order and
    // without duplicates. Throws ComError if the path is malformed.
    //
    // A path that begins with "/" starts at the document, no matter which node Select is called on. Positions start at
    // 0: u"Device[0]" is the first Device of each parent.
    //
    // u"Tag" matches <Tag> in any namespace, but not <fdt:Tag>. u"fdt:Tag" matches <fdt:Tag>. If DeclarePrefixes has
    // declared "fdt", u"fdt:Tag" matches every "Tag" in that namespace instead, whatever its prefix.
    std::vector<XmlNode> Select(std::u16string_view path) const;
    XmlNode SelectOne(std::u16string_view path) const; // Returns the first match, or null.

    // Each "{}" in the path stands for the next element of `values`, as in u"//Device[@id={}]". Always pass values from
    // outside the program in this way. As part of the path itself, they could change its meaning.
    std::vector<XmlNode> Select(std::u16string_view path, std::initializer_list<std::u16string_view> values) const;
    XmlNode SelectOne(std::u16string_view path, std::initializer_list<std::u16string_view> values) const;

    // Returns the node as XML, with double quotes and without extra white space. An element includes declarations for
    // all prefixes that it uses. A document starts with an XML declaration only if it was loaded with one. Omits
    // attributes that a schema added with their default values.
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
    XmlDocument document; // Null if the document could not be loaded.
    XmlError error;

    explicit operator bool() const { return static_cast<bool>(document); }
};

// Both functions parse a document, and return errors instead of throwing them. They ignore white space between tags.
// They reject documents that are too large or nested too deeply, and all documents with a DTD, because a DTD can refer
// to external files.
//
// If `schemas` is not null, both functions also check the document, and add missing attributes that have a default
// value.
XmlLoadResult LoadXml(std::u16string_view text, std::shared_ptr<const XmlSchemaCache> schemas = nullptr);
XmlLoadResult LoadXmlFile(const std::filesystem::path& file, std::shared_ptr<const XmlSchemaCache> schemas = nullptr);

// Escapes a value for XML text. The result can be used between tags, and in attributes with either kind of quotes.
Text EscapeXml(std::u16string_view value);
