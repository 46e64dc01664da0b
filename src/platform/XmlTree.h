// The nodes of an XML tree. Internal to the platform library: other code uses Xml.h.
#pragma once

#include "platform/Xml.h"

#include <atomic>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// The name of an element, attribute or instruction. Nodes with the same name can share one object, because most names
// occur many times in a document. All strings in a tree are UTF-8, as the parser delivers them.
struct XmlName
{
    explicit XmlName(std::string writtenName, std::string namespaceUri = {});

    std::string_view Prefix() const { return {written.data(), local > 0 ? local - 1 : 0}; }
    std::string_view Local() const { return std::string_view(written).substr(local); }

    // Returns true for the names of namespace declarations, such as "xmlns" and "xmlns:fdt".
    bool IsDeclaration() const;

    std::string written; // With the prefix, as in "fdt:Tag".
    std::string uri;
    std::size_t local; // The position of the local name in `written`.
};

struct XmlPrefix
{
    std::string prefix;
    std::string uri;
};

struct XmlNode::Node
{
    explicit Node(Type kind, std::shared_ptr<const XmlName> nodeName = nullptr, std::string_view text = {});

    // The number of handles to this node, plus one for each child or attribute whose own count is not 0. The tree is in
    // use as long as the count of its root is not 0. When a subtree is moved, only the counts of its old and new
    // ancestors change.
    std::atomic<std::uint32_t> holders = 0;
    Type type;
    bool isDefault = false;   // The attribute was added by a schema. It can be read and selected, but is not written.
    bool isDeclared = false;  // The text of the document began with an XML declaration.
    std::int32_t line = 0;    // The line of an element in the loaded text.
    Node* parent = nullptr;   // For an attribute, the element that it belongs to.
    Node* previous = nullptr; // The siblings of an attribute are the other attributes.
    Node* next = nullptr;
    Node* firstChild = nullptr;
    Node* lastChild = nullptr;
    Node* firstAttribute = nullptr;
    Node* lastAttribute = nullptr;
    std::shared_ptr<const XmlName> name; // Null for documents, text nodes and comments.
    std::string value;                   // Empty for elements and documents.
    // The prefixes that XmlDocument::DeclarePrefixes has declared. Used only in the root of a tree.
    std::shared_ptr<const std::vector<XmlPrefix>> prefixes;

    void Hold();
    void Release(); // Destroys the tree if no handle to any of its nodes is left.

    Node* Root();
    Node* FindAttribute(std::string_view writtenName) const; // Returns null if it does not exist.
    std::string InnerText() const;

    // Returns the next node in document order, or null after the last node below `top`. Skips attributes.
    Node* NextInDocumentOrder(const Node* top) const;

    // Inserts `node`, which must not have a parent, in front of `before`, or at the end if `before` is null. Attributes
    // are inserted into the list of attributes.
    void Insert(Node* node, Node* before = nullptr);

    // Removes the node from its parent. The caller must have a handle to the node, because the parent no longer keeps
    // it alive.
    void Unlink();

    void Drop(); // Removes the node from its parent, and destroys it unless there are handles to it.
};
