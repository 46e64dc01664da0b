// Functions that read and change the nodes of an XML document. `path` is relative to `node`. An empty path selects
// `node` itself.
//
// If no node matches the path, the Set functions do nothing, and the Get functions return an empty string. If
// `mustExist` is true, the Get functions throw CBaseException (InvalidXPath or MissingAttribute) instead.
#pragma once

#include "platform/Variant.h"
#include "platform/Xml.h"

#include <span>

// Both functions return an attribute with a leading space, such as ` name="value"`. Use them to build XML as text.
// Special characters in `value` are escaped.
Text FormatXmlAttribute(std::u16string_view name, std::u16string_view value);
Text FormatXmlAttribute(std::u16string_view name, std::uint32_t value);

class CXMLUtilities
{
public:
    // These functions access the value of an attribute or a text node. An element has no value: if the path selects
    // one, GetNodeValue() throws ComError, and GetNodeValueVariant() returns VT_NULL.
    static Text GetNodeValue(const XmlNode& node, std::u16string_view path, bool mustExist = false);
    static Variant GetNodeValueVariant(const XmlNode& node, std::u16string_view path, bool mustExist = false);
    static void SetNodeValue(const XmlNode& node, std::u16string_view path, std::u16string_view value);
    static bool HasNode(const XmlNode& node, std::u16string_view path);

    // Both functions access the attribute `name` of the element at `path`. GetAttributeValue() also finds the attribute
    // if `name` lacks its namespace prefix.
    static Text GetAttributeValue(const XmlNode& node, std::u16string_view path, std::u16string_view name,
                                  bool mustExist = false);
    static void SetAttributeValue(const XmlNode& node, std::u16string_view path, std::u16string_view name,
                                  std::u16string_view value);

    // Throws CBaseException (InvalidArgument) if `element` is null or not an element.
    static void RemoveXMLAttribute(XmlNode element, std::u16string_view name);

    // Both functions throw CBaseException (InvalidArgument) if a node is null, or if the node to remove or replace has
    // no parent.
    static void RemoveXMLElement(XmlNode node);
    static void ReplaceXMLElement(const XmlNode& old, const XmlNode& replacement);

    enum class Place
    {
        Last,
        First
    };

    // Inserts `child` into `parent`. If `child` already has a parent, it is moved. To insert a copy, pass
    // child.Clone(). Throws ComError if `parent` is null.
    static void AddChildNode(XmlNode parent, const XmlNode& child, Place place = Place::Last);

    // Like AddChildNode(), but `parentPath` selects the parent.
    static void InsertNode(const XmlNode& node, std::u16string_view parentPath, const XmlNode& child,
                           Place place = Place::Last);

    // Inserts `child` after any leading children whose names are in `precedingNames`. Use this function if the schema
    // requires these elements to come first.
    static void AddChildNodeAfter(XmlNode parent, const XmlNode& child,
                                  std::span<const std::u16string_view> precedingNames);

    // Returns a copy of an element and its children. The copy has no parent. If `newName` is not empty, the copy gets
    // this name.
    static XmlNode CloneNode(const XmlNode& source, std::u16string_view newName = {});
};
