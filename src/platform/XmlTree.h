// The nodes of an XML tree, with UTF-8 strings. Internal to the platform library.
#pragma once

#include "platform/Xml.h"

#include <atomic>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// The name of an element, attribute or processing instruction. Nodes with the same name can share one XmlName.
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

struct Utf8PrefixDeclaration
{
    std::string prefix;
    std::string uri;
};

struct XmlNode::Node
{
    explicit Node(Type kind, std::shared_ptr<const XmlName> nodeName = nullptr, std::string_view text = {});

    // The number of XmlNode handles to this node, plus one for each child or attribute that is itself in use
    // (handleCount > 0). The tree is destroyed when the root's handleCount drops to 0.
    std::atomic<std::uint32_t> handleCount = 0;
    Type type;
    bool isSchemaDefault = false; // True if a schema added this attribute with its default value.
    bool hasXmlDeclaration = false;
    std::int32_t line = 0; // For a loaded element, its line number in the text.
    Node* parent = nullptr;
    Node* previous = nullptr;
    Node* next = nullptr;
    Node* firstChild = nullptr;
    Node* lastChild = nullptr;
    Node* firstAttribute = nullptr;
    Node* lastAttribute = nullptr;
    std::shared_ptr<const XmlName> name; // Only elements, attributes and processing instructions have a name.
    std::string value;                   // Empty for elements and documents.

    // Set by XmlDocument::DeclarePrefixes(). Only the root of the tree stores the prefixes.
    std::shared_ptr<const std::vector<Utf8PrefixDeclaration>> declaredPrefixes;

    void AddHandle();
    void ReleaseHandle(); // Destroys the tree if this was the last handle to any of its nodes.

    Node* Root();
    Node* FindAttribute(std::string_view qualifiedName) const;
    std::string InnerText() const;

    // Returns the next node in the subtree of `top`, or null at the end of the subtree. Skips attributes.
    Node* NextInDocumentOrder(const Node* top) const;

    // `node` must not have a parent. Pass null as `before` to append the node.
    void Insert(Node* node, Node* before = nullptr);

    // Removes the node from its parent and decrements the parent's handleCount. That count includes a child only if
    // the child has handles, so the caller must hold a handle to the node.
    void Unlink();

    // Like Unlink(), but destroys the node if its handleCount is 0.
    void UnlinkAndRelease();
};
