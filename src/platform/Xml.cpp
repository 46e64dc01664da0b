/*
 * Implements handles through which callers read, edit, copy and search an XML tree. Each non-null
 * handle registers itself with its node and signs off when it is destroyed, so nodes are passed
 * around as handles rather than deleted by hand. Text arrives as UTF-16 and is stored as UTF-8;
 * characters that XML forbids are dropped from values but make a name invalid. Moving a node runs
 * the checks first, then unlinks it from its old place and inserts it in the new one, so a refused
 * move changes neither tree.
 */
#include "platform/Xml.h"

#include "platform/ComError.h"
#include "platform/XmlSelection.h"
#include "platform/XmlText.h"
#include "platform/XmlTree.h"

#include <set>
#include <utility>

namespace {
using Node = XmlNode::Node;
using Type = XmlNode::Type;

void Require(bool condition)
{
    if (!condition) throw ComError(E_INVALIDARG);
}

Node& RequireNode(Node* node)
{
    if (!node) throw ComError(E_POINTER);
    return *node;
}

// A null node throws E_POINTER, and a node of another type throws E_INVALIDARG.
Node& RequireElement(Node* node)
{
    Require(RequireNode(node).type == Type::Element);
    return *node;
}

std::shared_ptr<const XmlName> MakeName(std::u16string_view name, std::u16string_view uri)
{
    Require(FindForbiddenCharacter(name) == name.npos);
    const std::string written = ToUtf8(name);
    Require(IsXmlName(written));
    return std::make_shared<XmlName>(written, ToXmlUtf8(uri));
}

std::vector<XmlNode> ListSiblings(Node* first)
{
    std::vector<XmlNode> nodes;
    for (Node* node = first; node; node = node->next)
        nodes.emplace_back(node);
    return nodes;
}

// Returns a node without a parent, which the caller must insert or wrap in a handle. Attributes
// are copied along with it, and the recursion for them goes just one level deep.
Node* CopyWithoutChildren(const Node& node)
{
    auto* copy = new Node(node.type, node.name, node.value);
    copy->isSchemaDefault = node.isSchemaDefault;
    copy->hasXmlDeclaration = node.hasXmlDeclaration;
    for (const Node* attribute = node.firstAttribute; attribute; attribute = attribute->next) {
        copy->Insert(CopyWithoutChildren(*attribute));
    }
    return copy;
}

// Throws ComError if `parent` cannot contain `child`. `replaced` is the node that `child` will replace, or null.
void RequireInsertable(Node& parent, const Node& child, const Node* replaced = nullptr)
{
    Require(parent.type == Type::Element || parent.type == Type::Document);
    Require(child.type != Type::Attribute && child.type != Type::Document);
    // A node must not end up inside its own subtree, so `child` may not be an ancestor of
    // `parent`. A childless node cannot be an ancestor, so the walk is skipped for it, and the
    // check after the loop covers inserting it into itself.
    for (const Node* node = &parent; node && child.firstChild; node = node->parent)
        Require(node != &child);
    Require(&parent != &child);
    if (parent.type == Type::Element) return;

    Require(child.type != Type::TextNode && child.type != Type::CData);
    for (const Node* other = parent.firstChild; other; other = other->next) {
        // A document holds at most one element. With root <a>, appending <b> throws, but appending
        // <a> again just moves it, and replacing <a> with <b> passes because <a> is about to
        // leave.
        Require(child.type != Type::Element || other->type != Type::Element || other == &child || other == replaced);
    }
}
} // namespace

XmlNode::XmlNode(Node* node) : m_node(node)
{
    if (m_node) m_node->AddHandle();
}

XmlNode::XmlNode(const XmlNode& other) : XmlNode(other.m_node) {}

XmlNode::XmlNode(XmlNode&& other) noexcept : m_node(std::exchange(other.m_node, nullptr)) {}

// The parameter is a separate handle, so after the swap its destructor releases the old node.
// Assigning a handle to itself also works.
XmlNode& XmlNode::operator=(XmlNode other) noexcept
{
    std::swap(m_node, other.m_node);
    return *this;
}

XmlNode::~XmlNode()
{
    if (m_node) m_node->ReleaseHandle();
}

XmlNode XmlNode::CreateElement(std::u16string_view name, std::u16string_view uri)
{
    return XmlNode(new Node(Type::Element, MakeName(name, uri)));
}

XmlNode XmlNode::CreateTextNode(std::u16string_view text)
{
    return XmlNode(new Node(Type::TextNode, nullptr, ToXmlUtf8(text)));
}

XmlNode::Type XmlNode::Kind() const { return RequireNode(m_node).type; }

Text XmlNode::Name() const { return RequireNode(m_node).name ? FromUtf8(m_node->name->qualifiedName) : Text(); }

Text XmlNode::LocalName() const { return RequireNode(m_node).name ? FromUtf8(m_node->name->Local()) : Text(); }

Text XmlNode::NamespaceUri() const { return RequireNode(m_node).name ? FromUtf8(m_node->name->uri) : Text(); }

std::optional<Text> XmlNode::Value() const
{
    if (Kind() == Type::Element || Kind() == Type::Document) return std::nullopt;
    return FromUtf8(m_node->value);
}

Text XmlNode::InnerText() const { return FromUtf8(RequireNode(m_node).InnerText()); }

void XmlNode::SetText(std::u16string_view text) const
{
    // Forbidden characters are dropped before the checks below, because dropping one can join its
    // neighbours: two hyphens with a control character between them become "--", which a comment
    // must not contain.
    std::string value = ToXmlUtf8(text);
    switch (Kind()) {
    case Type::Document:
        Require(false);
        break;
    case Type::Comment:
        Require(value.find("--") == value.npos && !value.ends_with('-'));
        break;
    case Type::Instruction:
        Require(value.find("?>") == value.npos);
        break;
    case Type::Element:
        while (m_node->firstChild)
            m_node->firstChild->UnlinkAndRelease();
        // Empty text leaves the element without children, not with an empty text node.
        if (!value.empty()) m_node->Insert(new Node(Type::TextNode, nullptr, value));
        return;
    default:
        break;
    }
    m_node->value = std::move(value);
    // The value now comes from the caller, so ToXml() must no longer leave the attribute out as a
    // schema default.
    m_node->isSchemaDefault = false;
}

XmlNode XmlNode::Parent() const { return XmlNode(RequireNode(m_node).parent); }

XmlDocument XmlNode::Document() const
{
    Node* root = RequireNode(m_node).Root();
    // The topmost node of a detached tree can be an element, which must not be wrapped as a
    // document.
    return XmlDocument(root != m_node && root->type == Type::Document ? root : nullptr);
}

XmlNode XmlNode::FirstChild() const { return XmlNode(RequireNode(m_node).firstChild); }

XmlNode XmlNode::NextSibling() const { return XmlNode(RequireNode(m_node).next); }

std::vector<XmlNode> XmlNode::Children() const { return ListSiblings(RequireNode(m_node).firstChild); }

std::vector<XmlNode> XmlNode::Attributes() const { return ListSiblings(RequireNode(m_node).firstAttribute); }

XmlNode XmlNode::Attribute(std::u16string_view name) const
{
    return XmlNode(RequireNode(m_node).FindAttribute(ToUtf8(name)));
}

std::optional<Text> XmlNode::AttributeValue(std::u16string_view name) const
{
    const Node* attribute = RequireNode(m_node).FindAttribute(ToUtf8(name));
    return attribute ? std::optional(FromUtf8(attribute->value)) : std::nullopt;
}

void XmlNode::SetAttribute(std::u16string_view name, std::u16string_view value, std::u16string_view uri) const
{
    Node& element = RequireElement(m_node);
    Node* attribute = element.FindAttribute(ToUtf8(name));
    // MakeName() runs before Insert(), so an invalid name throws while the element is still
    // unchanged.
    if (!attribute) element.Insert(attribute = new Node(Type::Attribute, MakeName(name, uri)));
    attribute->value = ToXmlUtf8(value);
    attribute->isSchemaDefault = false;
}

void XmlNode::RemoveAttribute(std::u16string_view name) const
{
    if (Node* attribute = RequireElement(m_node).FindAttribute(ToUtf8(name))) attribute->UnlinkAndRelease();
}

XmlNode XmlNode::Append(XmlNode child) const { return InsertBefore(std::move(child), {}); }

XmlNode XmlNode::InsertBefore(XmlNode child, const XmlNode& next) const
{
    Node& parent = RequireNode(m_node);
    RequireInsertable(parent, RequireNode(child.m_node));
    if (next) Require(next.m_node->parent == &parent && next.Kind() != Type::Attribute);
    // Unlinking `child` would also take away the position to insert at if `next` is the same node.
    if (child == next) return child;
    // The `child` handle still refers to the node while it belongs to neither parent.
    child.m_node->Unlink();
    parent.Insert(child.m_node, next.m_node);
    return child;
}

XmlNode XmlNode::Replace(XmlNode child, const XmlNode& old) const
{
    Node& parent = RequireNode(m_node);
    RequireInsertable(parent, RequireNode(child.m_node), &RequireNode(old.m_node));
    Require(old.m_node->parent == &parent && old.Kind() != Type::Attribute);
    if (child == old) return child;
    child.m_node->Unlink();
    // `old` marks the position, so it is unlinked only after `child` is in front of it. In
    // between, a document may briefly hold two elements.
    parent.Insert(child.m_node, old.m_node);
    old.m_node->Unlink();
    return child;
}

void XmlNode::Remove() const { RequireNode(m_node).Unlink(); }

XmlNode XmlNode::Clone() const
{
    const Node* node = &RequireNode(m_node);
    const XmlNode clone(CopyWithoutChildren(*node));
    // The clone is the root of its own tree, so it takes over the prefixes declared at the root of
    // the source. Otherwise, paths that use them would select differently in the clone.
    clone.m_node->declaredPrefixes = m_node->Root()->declaredPrefixes;
    // Copy the descendants in a loop, because recursion could overflow the stack. At the start of each iteration,
    // `copy` is the copy of `node`.
    for (Node* copy = clone.m_node;;) {
        if (node->firstChild) {
            node = node->firstChild;
        } else {
            // Climbs to the nearest node with a next sibling, moving `copy` up in step. In
            // <a><b><c/></b><d/></a>, after <c> both climb to <b>; then `node` moves on to <d> and
            // `copy` to the copy of <a>, where <d> belongs. Testing for m_node first keeps the
            // walk from reaching siblings of the cloned node.
            for (; node != m_node && !node->next; node = node->parent)
                copy = copy->parent;
            if (node == m_node) return clone;
            node = node->next;
            copy = copy->parent;
        }
        Node* next = CopyWithoutChildren(*node);
        copy->Insert(next);
        copy = next;
    }
}

std::vector<XmlNode> XmlNode::Select(std::u16string_view path) const { return Select(path, {}); }

XmlNode XmlNode::SelectOne(std::u16string_view path) const { return SelectOne(path, {}); }

std::vector<XmlNode> XmlNode::Select(std::u16string_view path, std::initializer_list<std::u16string_view> values) const
{
    const std::vector<Node*> found = SelectNodes(RequireNode(m_node), path, {values.begin(), values.size()}, false);
    return {found.begin(), found.end()};
}

XmlNode XmlNode::SelectOne(std::u16string_view path, std::initializer_list<std::u16string_view> values) const
{
    const std::vector<Node*> found = SelectNodes(RequireNode(m_node), path, {values.begin(), values.size()}, true);
    return XmlNode(found.empty() ? nullptr : found.front());
}

XmlDocument XmlDocument::CreateEmpty() { return XmlDocument(new Node(Type::Document)); }

XmlNode XmlDocument::RootElement() const
{
    Node* child = RequireNode(m_node).firstChild;
    // Comments and instructions may come before the root element.
    while (child && child->type != Type::Element)
        child = child->next;
    return XmlNode(child);
}

void XmlDocument::DeclarePrefixes(const std::vector<PrefixDeclaration>& prefixes) const
{
    std::vector<Utf8PrefixDeclaration> declared;
    for (const PrefixDeclaration& prefix : prefixes)
        declared.push_back({ToUtf8(prefix.prefix), ToUtf8(prefix.uri)});
    // The new list is complete before it is assigned, so an exception while building it keeps the
    // old declarations. Assigning a new list instead of editing the old one also leaves clones
    // with the prefixes they had.
    RequireNode(m_node).declaredPrefixes =
        std::make_shared<const std::vector<Utf8PrefixDeclaration>>(std::move(declared));
}

std::vector<Text> XmlDocument::NamespaceUris() const
{
    std::vector<Text> uris;
    // Holds views of the attribute values in the tree, which stay valid because nothing changes
    // the tree during the loop.
    std::set<std::string_view> seen;
    for (const Node* node = &RequireNode(m_node); node; node = node->NextInDocumentOrder(m_node)) {
        for (const Node* attribute = node->firstAttribute; attribute; attribute = attribute->next) {
            // Ordinary attributes never reach insert(). If two prefixes are declared for the same
            // URI, the second insert() reports a duplicate, so the URI is listed once, at its
            // first place in document order.
            const bool isNew = attribute->name->IsNamespaceDeclaration() && seen.insert(attribute->value).second;
            if (isNew) uris.push_back(FromUtf8(attribute->value));
        }
    }
    return uris;
}
