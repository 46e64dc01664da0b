/*
 * Reads and edits XML trees, mostly through a start node and an XPath relative to it. FindNode()
 * resolves that pair for all functions that take a path, and FindNodeToRead() adds the error
 * checks that the reading functions share. Functions without a path work directly on the nodes
 * they are given. Edits change the caller's tree in place, except in CloneNode(), which builds a
 * separate element.
 */
#include "framework/base/XMLUtilities.h"

#include "framework/base/BaseException.h"
#include "platform/Numbers.h"

#include <algorithm>

Text FormatXmlAttribute(std::u16string_view name, std::u16string_view value)
{
    // The leading space separates the attribute from whatever precedes it in the tag. Only the
    // value is escaped, so `name` must already be a valid XML name.
    return u" " + Text(name) + u"=\"" + EscapeXml(value) + u"\"";
}

Text FormatXmlAttribute(std::u16string_view name, std::uint32_t value)
{
    return FormatXmlAttribute(name, NumberToText(value));
}

static XmlNode FindNode(const XmlNode& node, std::u16string_view path)
{
    // An empty path selects the start node itself. A null node is passed through, so callers only
    // need to check the result.
    if (!node || path.empty()) return node;
    return node.SelectOne(path);
}

static XmlNode FindNodeToRead(const XmlNode& node, std::u16string_view path, bool mustExist,
                              const SourceLocation& location)
{
    // A null start node throws even if `mustExist` is false. That flag only decides whether a path
    // without a match is an error.
    if (!node) throw CBaseException(location, BaseErrorCode::InvalidArgument);
    XmlNode found = FindNode(node, path);
    if (!found && mustExist) throw CBaseException(location, BaseErrorCode::InvalidXPath, path);
    return found;
}

static Variant GetValue(const XmlNode& node)
{
    // A missing node gives empty text, but an existing node without a value gives VT_NULL. Callers
    // of GetNodeValueVariant() can thus tell the two cases apart.
    if (!node) return u"";
    if (const std::optional<Text> value = node.Value()) return std::u16string_view(*value);
    return Variant::ZeroOrNull(VT_NULL);
}

Text CXMLUtilities::GetNodeValue(const XmlNode& node, std::u16string_view path, bool mustExist)
{
    return VariantToText(GetValue(FindNodeToRead(node, path, mustExist, u"CXMLUtilities::GetNodeValue")));
}

Variant CXMLUtilities::GetNodeValueVariant(const XmlNode& node, std::u16string_view path, bool mustExist)
{
    return GetValue(FindNodeToRead(node, path, mustExist, u"CXMLUtilities::GetNodeValueVariant"));
}

void CXMLUtilities::SetNodeValue(const XmlNode& node, std::u16string_view path, std::u16string_view value)
{
    // A null node or a path without a match is ignored. Call HasNode() first if the caller must
    // know.
    if (XmlNode found = FindNode(node, path)) found.SetText(value);
}

bool CXMLUtilities::HasNode(const XmlNode& node, std::u16string_view path)
{
    return static_cast<bool>(FindNode(node, path));
}

Text CXMLUtilities::GetAttributeValue(const XmlNode& node, std::u16string_view path, std::u16string_view name,
                                      bool mustExist)
{
    constexpr auto here = u"CXMLUtilities::GetAttributeValue";
    const XmlNode element = FindNodeToRead(node, path, mustExist, here);
    // The path may also select something other than an element, such as an attribute or text. That
    // is treated like a missing element.
    if (!element || element.Kind() != XmlNode::Type::Element) {
        if (mustExist) throw CBaseException(here, BaseErrorCode::InvalidXPath, path);
        return {};
    }
    // The name "id" matches both "id" and "x:id", whereas "x:id" matches only with that prefix. If
    // several attributes match, the first one is returned.
    for (const XmlNode& attribute : element.Attributes())
        if (attribute.LocalName() == name || attribute.Name() == name) return attribute.InnerText();
    if (mustExist) throw CBaseException(here, BaseErrorCode::MissingAttribute, name);
    return {};
}

void CXMLUtilities::SetAttributeValue(const XmlNode& node, std::u16string_view path, std::u16string_view name,
                                      std::u16string_view value)
{
    if (!node) throw CBaseException(u"CXMLUtilities::SetAttributeValue", BaseErrorCode::InvalidArgument);
    XmlNode element = FindNode(node, path);
    // Unlike a null start node, a path without a match is not an error here, and nothing is
    // changed.
    if (!element) return;

    // The document may use a different namespace prefix than `name`. SelectOne() still finds the attribute, whereas
    // SetAttribute() would add a duplicate.
    if (XmlNode attribute = element.SelectOne(Text(u"./@").append(name)))
        attribute.SetText(value);
    else
        element.SetAttribute(name, value);
}

void CXMLUtilities::RemoveXMLAttribute(XmlNode element, std::u16string_view name)
{
    if (!element || element.Kind() != XmlNode::Type::Element)
        throw CBaseException(u"CXMLUtilities::RemoveXMLAttribute", BaseErrorCode::InvalidArgument);
    element.RemoveAttribute(name);
}

void CXMLUtilities::RemoveXMLElement(XmlNode node)
{
    // A node without a parent belongs to no tree from which it could be removed, so it is rejected
    // like null.
    if (!node || !node.Parent())
        throw CBaseException(u"CXMLUtilities::RemoveXMLElement", BaseErrorCode::InvalidArgument);
    node.Remove();
}

void CXMLUtilities::ReplaceXMLElement(const XmlNode& old, const XmlNode& replacement)
{
    if (!old || !replacement || !old.Parent())
        throw CBaseException(u"CXMLUtilities::ReplaceXMLElement", BaseErrorCode::InvalidArgument);
    // Replace() takes the new node first, the reverse of this function's own parameters.
    old.Parent().Replace(replacement, old);
}

void CXMLUtilities::AddChildNode(XmlNode parent, const XmlNode& child, Place place)
{
    if (place == Place::First)
        parent.InsertBefore(child, parent.FirstChild());
    else
        parent.Append(child);
}

void CXMLUtilities::InsertNode(const XmlNode& node, std::u16string_view parentPath, const XmlNode& child, Place place)
{
    // With an empty path, the child goes directly into `node`. Otherwise, the path must match an
    // existing node, because the result becomes the parent.
    AddChildNode(FindNode(node, parentPath), child, place);
}

void CXMLUtilities::AddChildNodeAfter(XmlNode parent, const XmlNode& child,
                                      std::span<const std::u16string_view> precedingNames)
{
    // A name may be listed with or without its prefix, because both forms are compared.
    const auto isListed = [&](const XmlNode& node) {
        return std::ranges::find(precedingNames, node.Name()) != precedingNames.end() ||
               std::ranges::find(precedingNames, node.LocalName()) != precedingNames.end();
    };
    // Skips the leading children that are listed and inserts before the first other node. With the
    // children A, B and C and the names A and B, the new child goes between B and C. Listed nodes
    // further on are not considered. If every child is listed, `next` ends as null, and the new
    // child goes last.
    XmlNode next = parent.FirstChild();
    while (next && isListed(next))
        next = next.NextSibling();
    parent.InsertBefore(child, next);
}

XmlNode CXMLUtilities::CloneNode(const XmlNode& source, std::u16string_view newName)
{
    if (!source) throw CBaseException(u"CXMLUtilities::CloneNode", BaseErrorCode::InvalidArgument);
    // Only the name can differ: the copy keeps the source's namespace, even with a new name. It
    // has no parent yet, so the caller must insert it.
    XmlNode copy = XmlNode::CreateElement(newName.empty() ? source.Name() : Text(newName), source.NamespaceUri());
    for (const XmlNode& attribute : source.Attributes())
        copy.SetAttribute(attribute.Name(), attribute.InnerText(), attribute.NamespaceUri());
    // Appends clones, because appending the children themselves would move them out of `source`.
    for (const XmlNode& child : source.Children())
        copy.Append(child.Clone());
    return copy;
}
