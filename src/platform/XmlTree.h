// How an XML tree is kept. For the platform's own files; everybody else uses Xml.h.
#pragma once

#include "platform/Xml.h"

#include <atomic>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// Texts inside a tree are UTF-8, as the parser delivers them. Nodes share their names, since a document repeats a few
// names often.
struct XmlName
{
    explicit XmlName(std::string writtenName, std::string namespaceUri = {});

    std::string_view Prefix() const { return {written.data(), local > 0 ? local - 1 : 0}; }
    std::string_view Local() const { return std::string_view(written).substr(local); }
    bool IsDeclaration() const; // "xmlns" or "xmlns:fdt": the name of a namespace declaration.

    std::string written; // "fdt:Tag"
    std::string uri;
    std::size_t local; // Where the local part begins.
};

struct XmlPrefix
{
    std::string prefix;
    std::string uri;
};

struct XmlNode::Node
{
    explicit Node(Type kind, std::shared_ptr<const XmlName> nodeName = nullptr, std::string_view text = {});

    // Counts the handles of this node, and one more for each child or attribute whose own count is not 0. So the count
    // of a root tells whether anybody still uses its tree, and a subtree takes its handles along when it moves.
    std::atomic<std::uint32_t> holders = 0;
    Type type;
    bool isDefault = false;   // An attribute that a schema filled in: read and selected, but not written.
    bool isDeclared = false;  // A document that began with an XML declaration.
    std::int32_t line = 0;    // Of an element, in the text that it was loaded from.
    Node* parent = nullptr;   // Of an attribute, its element.
    Node* previous = nullptr; // Attributes are siblings of one another, and so are children.
    Node* next = nullptr;
    Node* firstChild = nullptr;
    Node* lastChild = nullptr;
    Node* firstAttribute = nullptr;
    Node* lastAttribute = nullptr;
    std::shared_ptr<const XmlName> name;                    // Null but for elements, attributes and instructions.
    std::string value;                                      // Empty for elements and documents.
    std::shared_ptr<const std::vector<XmlPrefix>> prefixes; // Of a root: those that selections in its tree may use.

    void Hold();
    void Release(); // The last release of a tree destroys it.

    Node* Root();
    Node* FindAttribute(std::string_view writtenName) const; // Null if missing.
    std::string InnerText() const;

    // The next node of the tree below `top` in document order, attributes left out; null at its end.
    Node* Following(const Node* top) const;

    // Places a node that hangs nowhere before `before`, or last if that is null; an attribute among the attributes.
    void Insert(Node* node, Node* before = nullptr);
    void Unlink(); // Needs a holder, who then owns the node and all below it.
    void Drop();   // Unlinks the node, and destroys it unless somebody holds it.
};
