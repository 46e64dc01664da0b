// Functions that read and change XML documents.
#pragma once

#include "platform/Variant.h"
#include "platform/Xml.h"

#include <span>

// Formats an attribute with a leading space, such as ` name="value"`, and escapes special characters in `value`.
Text FormatXmlAttribute(std::u16string_view name, std::u16string_view value);
Text FormatXmlAttribute(std::u16string_view name, std::uint32_t value);

// Reads and changes the nodes of an XML document. `path` is relative to `node`, and an empty path selects `node`
// itself. If `path` matches nothing, setters do nothing. Getters return an empty string, or throw CBaseException if
// `mustExist` is true.
class CXMLUtilities
{
public:
    // Reads an attribute or a text node. Throws ComError if `path` selects an element.
    static Text GetNodeValue(const XmlNode& node, std::u16string_view path, bool mustExist = false);

    // Like GetNodeValue(), but returns VT_NULL if `path` selects an element.
    static Variant GetNodeValueVariant(const XmlNode& node, std::u16string_view path, bool mustExist = false);

    static void SetNodeValue(const XmlNode& node, std::u16string_view path, std::u16string_view value);
    static bool HasNode(const XmlNode& node, std::u16string_view path);

    // You can leave out the namespace prefix in `name`.
    static Text GetAttributeValue(const XmlNode& node, std::u16string_view path, std::u16string_view name,
                                  bool mustExist = false);

    static void SetAttributeValue(const XmlNode& node, std::u16string_view path, std::u16string_view name,
                                  std::u16string_view value);

    // These functions throw CBaseException (InvalidArgument) if a node is null, or if the node to remove or
    // replace has no parent.
    static void RemoveXMLAttribute(XmlNode element, std::u16string_view name);
    static void RemoveXMLElement(XmlNode node);
    static void ReplaceXMLElement(const XmlNode& old, const XmlNode& replacement);

    enum class Place
    {
        Last,
        First
    };

    // Moves `child` to `parent`. To keep the original, pass child.Clone(). Throws ComError if `parent` is null.
    static void AddChildNode(XmlNode parent, const XmlNode& child, Place place = Place::Last);

    // Like AddChildNode(), but adds `child` to the node at `parentPath`. Throws ComError if there is no such node.
    static void InsertNode(const XmlNode& node, std::u16string_view parentPath, const XmlNode& child,
                           Place place = Place::Last);

    // Inserts `child` after the elements in `precedingNames`. Use this if the schema requires a fixed order.
    // `precedingNames` must list all elements that may come before `child`.
    static void AddChildNodeAfter(XmlNode parent, const XmlNode& child,
                                  std::span<const std::u16string_view> precedingNames);

    // Returns a copy of `source` and its descendants. The copy has no parent.
    static XmlNode CloneNode(const XmlNode& source, std::u16string_view newName = {});
};
