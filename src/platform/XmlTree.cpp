#include "platform/XmlTree.h"

#include <mutex>
#include <utility>

namespace {
// A node that is in use counts as a handle to its parent. Lock this mutex when a node's handleCount changes from 0 to 1
// or from 1 to 0, because the parent's handleCount must change at the same time.
std::mutex s_handleCountMutex;

// Deletes the tree in a loop, because recursion could overflow the stack.
void Destroy(XmlNode::Node* root)
{
    root->next = nullptr;
    while (root) {
        // `root` is the first node in the list of nodes to delete. Insert its children and attributes right behind it.
        if (root->firstChild) root->lastChild->next = std::exchange(root->next, root->firstChild);
        if (root->firstAttribute) root->lastAttribute->next = std::exchange(root->next, root->firstAttribute);
        delete std::exchange(root, root->next);
    }
}
} // namespace

XmlName::XmlName(std::string name, std::string namespaceUri)
    : qualifiedName(std::move(name)),
      uri(std::move(namespaceUri)),
      localPosition(qualifiedName.find(':') + 1)
{
}

bool XmlName::IsNamespaceDeclaration() const { return qualifiedName == "xmlns" || Prefix() == "xmlns"; }

XmlNode::Node::Node(Type kind, std::shared_ptr<const XmlName> nodeName, std::string_view text)
    : type(kind),
      name(std::move(nodeName)),
      value(text)
{
}

void XmlNode::Node::AddHandle()
{
    for (std::uint32_t count = handleCount; count > 0;)
        if (handleCount.compare_exchange_weak(count, count + 1)) return;

    const std::lock_guard lock(s_handleCountMutex);
    for (Node* node = this; node && node->handleCount++ == 0;)
        node = node->parent;
}

void XmlNode::Node::ReleaseHandle()
{
    for (std::uint32_t count = handleCount; count > 1;)
        if (handleCount.compare_exchange_weak(count, count - 1)) return;

    Node* node = this;
    {
        const std::lock_guard lock(s_handleCountMutex);
        while (--node->handleCount == 0 && node->parent)
            node = node->parent;
        if (node->handleCount > 0) return;
    }
    Destroy(node);
}

XmlNode::Node* XmlNode::Node::Root()
{
    Node* node = this;
    while (node->parent)
        node = node->parent;
    return node;
}

XmlNode::Node* XmlNode::Node::FindAttribute(std::string_view qualifiedName) const
{
    Node* attribute = firstAttribute;
    while (attribute && attribute->name->qualifiedName != qualifiedName)
        attribute = attribute->next;
    return attribute;
}

std::string XmlNode::Node::InnerText() const
{
    if (type != Type::Element && type != Type::Document) return value;
    std::string text;
    for (const Node* node = NextInDocumentOrder(this); node; node = node->NextInDocumentOrder(this)) {
        if (node->type == Type::TextNode || node->type == Type::CData) text += node->value;
    }
    return text;
}

XmlNode::Node* XmlNode::Node::NextInDocumentOrder(const Node* top) const
{
    if (firstChild) return firstChild;
    const Node* node = this;
    while (node != top && !node->next)
        node = node->parent;
    return node == top ? nullptr : node->next;
}

void XmlNode::Node::Insert(Node* node, Node* before)
{
    const bool isAttribute = node->type == Type::Attribute;
    Node*& first = isAttribute ? firstAttribute : firstChild;
    Node*& last = isAttribute ? lastAttribute : lastChild;

    node->parent = this;
    node->next = before;
    node->previous = before ? before->previous : last;
    (node->previous ? node->previous->next : first) = node;
    (before ? before->previous : last) = node;

    node->declaredPrefixes = nullptr;
    if (node->handleCount > 0) AddHandle();
}

void XmlNode::Node::Unlink()
{
    if (!parent) return;
    const bool isAttribute = type == Type::Attribute;
    (previous ? previous->next : isAttribute ? parent->firstAttribute : parent->firstChild) = next;
    (next ? next->previous : isAttribute ? parent->lastAttribute : parent->lastChild) = previous;

    declaredPrefixes = Root()->declaredPrefixes;
    previous = next = nullptr;
    // This node is in use, so it has counted as a handle to its parent. Release that handle now.
    std::exchange(parent, nullptr)->ReleaseHandle();
}

void XmlNode::Node::UnlinkAndRelease()
{
    AddHandle();
    Unlink();
    ReleaseHandle();
}
