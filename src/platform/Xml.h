// A small XML library. An XmlNode is a handle to a node of a tree. Copies of a handle refer to the same node, and even
// a const handle can change the node. A tree exists as long as there is a handle to any of its nodes.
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
        Characters,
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

    // Creates a node without a parent. If `name` has a prefix, as in "fdt:Tag", but `uri` is empty, the element does
    // not belong to a namespace until the document is written and loaded again, and Select finds the element only by
    // its name with the prefix. Throws ComError if `name` is not a valid XML name.
    static XmlNode CreateElement(std::u16string_view name, std::u16string_view uri = {});
    static XmlNode CreateTextNode(std::u16string_view text);

    Type Kind() const;
    Text Name() const;         // With the prefix, as in "fdt:Tag".
    Text LocalName() const;    // Without the prefix, as in "Tag".
    Text NamespaceUri() const; // Empty if the node does not belong to a namespace.

    // Returns the value of an attribute, or the text of a text node, a comment or an instruction. Returns nullopt for
    // elements and documents.
    std::optional<Text> Value() const;

    // Returns the text of all descendants of an element or a document. For any other node, returns its value.
    Text InnerText() const;

    // Replaces all children of an element with `text`. For any other node, replaces its value. Throws ComError for a
    // document.
    //
    // Like all functions that put a string into a tree, this function truncates the string at the first NUL and drops
    // other characters that XML does not allow.
    void SetText(std::u16string_view text) const;

    XmlNode Parent() const; // For an attribute, the element that it belongs to.

    // Returns null if this node is the document itself, or if it belongs to a tree without a document.
    XmlDocument Document() const;

    XmlNode FirstChild() const;
    XmlNode NextSibling() const;

    // Returns a separate list, so the caller may change the children while it iterates over the list.
    std::vector<XmlNode> Children() const;

    // These functions access the attributes of an element, including its namespace declarations. `name` contains the
    // prefix, if there is one. The attributes have the same order as in the XML text, and new ones are added at the
    // end. A new attribute belongs to a namespace only if `uri` is given.
    std::vector<XmlNode> Attributes() const;
    XmlNode Attribute(std::u16string_view name) const; // Returns null if there is no such attribute.
    std::optional<Text> AttributeValue(std::u16string_view name) const;
    void SetAttribute(std::u16string_view name, std::u16string_view value, std::u16string_view uri = {}) const;
    void RemoveAttribute(std::u16string_view name) const;

    // These functions insert `child` and return it. If the child already has a parent, even in another document, it is
    // moved. They throw ComError if the child is not allowed there, for example below itself or as a second root
    // element.
    XmlNode Append(XmlNode child) const;
    XmlNode InsertBefore(XmlNode child, const XmlNode& next) const; // Inserts at the end if `next` is null.
    XmlNode Replace(XmlNode child, const XmlNode& old) const;       // `old` loses its parent, but stays valid.

    void Remove() const;   // Removes the node from its parent. The node stays valid.
    XmlNode Clone() const; // Returns a deep copy without a parent.

    // Returns the nodes that match a path such as u"//Device[@id='1' and not(Channel)]/@tag", in document order and
    // without duplicates. A path that starts with `/` or `//` starts at the document, no matter which node Select is
    // called on. Positions count from 0, among the matching children of the same parent.
    //
    // A name without a prefix matches nodes that are written without a prefix, whatever their namespace URI. A prefix
    // that was declared with DeclarePrefixes matches by its URI. Any other prefix must match literally. Throws ComError
    // if the path is malformed.
    std::vector<XmlNode> Select(std::u16string_view path) const;
    XmlNode SelectOne(std::u16string_view path) const; // Returns the first match, or null.

    // Use these overloads if a value comes from outside the program. Each "{}" in the path stands for the next value,
    // as in u"//Device[@id={}]". If you put such a value into the path itself, it could change the meaning of the path.
    std::vector<XmlNode> Select(std::u16string_view path, std::initializer_list<std::u16string_view> values) const;
    XmlNode SelectOne(std::u16string_view path, std::initializer_list<std::u16string_view> values) const;

    // Returns the node as XML text, with double quotes and without additional white space. The text has an XML
    // declaration only if the loaded text had one. If the node is an element, the text declares all prefixes that it
    // uses. Attributes that a schema added with their default values are omitted.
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

    struct Prefix
    {
        Text prefix;
        Text uri;
    };
    // Declares the prefixes that Select may use in this document. Replaces all prefixes that were declared before.
    void DeclarePrefixes(const std::vector<Prefix>& prefixes) const;

    // Returns the URIs of all namespace declarations in the document, without duplicates.
    std::vector<Text> NamespaceUris() const;

    explicit XmlDocument(Node* node) : XmlNode(node) {}
};

struct XmlError
{
    std::int32_t code = 0; // 0 means no error.
    std::int32_t line = 0;
    std::int32_t column = 0;
    std::int32_t position = 0; // Counts UTF-16 code units from the start of the text.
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

// Both functions parse a document. They return errors instead of throwing them. Text between tags is ignored if it
// contains only white space. Documents that are too large or nested too deeply are rejected. Documents with a DTD are
// rejected, too, so that external files are never read.
//
// If `schemas` is given, the document is checked against these schemas, and missing attributes get their default
// values.
XmlLoadResult LoadXml(std::u16string_view text, std::shared_ptr<const XmlSchemaCache> schemas = nullptr);
XmlLoadResult LoadXmlFile(const std::filesystem::path& file, std::shared_ptr<const XmlSchemaCache> schemas = nullptr);

// Escapes a value for XML text. The result can be used between tags, and in attributes with either kind of quotes.
Text EscapeXml(std::u16string_view value);
