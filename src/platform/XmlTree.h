// The nodes of an XML tree. Internal to the platform library: other code uses Xml.h.
#pragma once

#include "platform/Xml.h"

#include <atomic>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// The name of an element, attribute or instruction. Most names occur many times in a document, so nodes with the same
// name can share one XmlName. All strings in a tree are UTF-8, as the parser delivers them.
struct XmlName
{
    explicit XmlName(std::string name, std::string namespaceUri = {});

    std::string_view Prefix() const { return {qualifiedName.data(), localPosition > 0 ? localPosition - 1 : 0}; }
    std::string_view Local() const { return std::string_view(qualifiedName).substr(localPosition); }

    // Returns true for the names of namespace declarations, such as "xmlns" and "xmlns:fdt".
    bool IsNamespaceDeclaration() const;

    std::string qualifiedName; // With the prefix, as in "fdt:Tag".
    std::string uri;
    std::size_t localPosition; // Where the local name begins in qualifiedName.
};

struct XmlPrefix
{
    std::string prefix;
    std::string uri;
};

struct XmlNode::Node
{
    explicit Node(Type kind, std::shared_ptr<const XmlName> nodeName = nullptr, std::string_view text = {});

    // The number of handles to this node, plus one for each child or attribute whose own count is not 0. The count of
    // the root is therefore not 0 as long as any node of the tree is in use. When a subtree is moved, its own counts do
    // not change, but those of its old and new ancestors do.
    std::atomic<std::uint32_t> handleCount = 0;
    Type type;
    // True if the attribute was missing in the document, and a schema added it with its default value. The attribute
    // can be read and selected, but is not written.
    bool isDefaultAttribute = false;
    bool hasXmlDeclaration = false; // True if the loaded document began with an XML declaration.
    std::int32_t line = 0;          // For a loaded element, its line number in the text.
    Node* parent = nullptr;         // For an attribute, the element that it belongs to.
    Node* previous = nullptr;       // For an attribute, the previous attribute of the same element.
    Node* next = nullptr;
    Node* firstChild = nullptr;
    Node* lastChild = nullptr;
    Node* firstAttribute = nullptr;
    Node* lastAttribute = nullptr;
    std::shared_ptr<const XmlName> name; // Null for documents, text nodes and comments.
    std::string value;                   // Empty for elements and documents.
    // The prefixes that were declared with XmlDocument::DeclarePrefixes. Only the root of a tree stores them.
    std::shared_ptr<const std::vector<XmlPrefix>> prefixes;

    void AddHandle();
    void ReleaseHandle(); // Destroys the tree if no handle to any of its nodes is left.

    Node* Root();
    Node* FindAttribute(std::string_view qualifiedName) const; // Returns null if there is no such attribute.
    std::string InnerText() const;

    // Returns the next node in document order, or null after the last node below `top`. Skips attributes.
    Node* NextInDocumentOrder(const Node* top) const;

    // Inserts `node` in front of `before`, or at the end if `before` is null. `node` must not have a parent. An
    // attribute is inserted into the list of attributes.
    void Insert(Node* node, Node* before = nullptr);

    // Removes the node from its parent. The caller must have a handle to the node, because the parent no longer keeps
    // the node alive.
    void Unlink();

    void UnlinkAndRelease(); // Removes the node from its parent, and destroys it unless there are handles to it.
};
