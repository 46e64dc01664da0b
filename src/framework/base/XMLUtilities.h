// Functions that read and change the nodes of an XML document. `path` is relative to `node`, and selects `node` itself
// if empty.
#pragma once

#include "platform/Variant.h"
#include "platform/Xml.h"

#include <span>

// Both functions return an attribute with a leading space, such as ` name="value"`. Special characters in `value` are
// escaped.
Text FormatXmlAttribute(std::u16string_view name, std::u16string_view value);
Text FormatXmlAttribute(std::u16string_view name, std::uint32_t value);

// If no node matches `path`, the Set functions do nothing. The Get functions return an empty string, or throw
// CBaseException if `mustExist` is true.
class CXMLUtilities
{
public:
    // `path` must select an attribute or a text node. Throws ComError if it selects an element.
    static Text GetNodeValue(const XmlNode& node, std::u16string_view path, bool mustExist = false);

    // Like GetNodeValue(), but returns VT_NULL instead of throwing if `path` selects an element.
    static Variant GetNodeValueVariant(const XmlNode& node, std::u16string_view path, bool mustExist = false);

    static void SetNodeValue(const XmlNode& node, std::u16string_view path, std::u16string_view value);
    static bool HasNode(const XmlNode& node, std::u16string_view path);

    // `name` does not need a namespace prefix.
    static Text GetAttributeValue(const XmlNode& node, std::u16string_view path, std::u16string_view name,
                                  bool mustExist = false);

    static void SetAttributeValue(const XmlNode& node, std::u16string_view path, std::u16string_view name,
                                  std::u16string_view value);

    // Throws CBaseException (InvalidArgument) if `element` is null or not an element.
    static void RemoveXMLAttribute(XmlNode element, std::u16string_view name);

    // RemoveXMLElement() and ReplaceXMLElement() throw CBaseException (InvalidArgument) if an argument is null, or if
    // `node` or `old` has no parent.
    static void RemoveXMLElement(XmlNode node);
    static void ReplaceXMLElement(const XmlNode& old, const XmlNode& replacement);

    enum class Place
    {
        Last,
        First
    };

    // Moves `child` if it already has a parent, so pass child.Clone() to insert a copy. Throws ComError if `parent` is
    // null.
    static void AddChildNode(XmlNode parent, const XmlNode& child, Place place = Place::Last);

    // Like AddChildNode(), but `parentPath` selects the parent.
    static void InsertNode(const XmlNode& node, std::u16string_view parentPath, const XmlNode& child,
                           Place place = Place::Last);

    // Some schemas prescribe the order of the elements. In `precedingNames`, pass the names of the elements that must
    // come before `child`.
    static void AddChildNodeAfter(XmlNode parent, const XmlNode& child,
                                  std::span<const std::u16string_view> precedingNames);

    // Returns a detached deep copy of `source`. The copy is named `newName`, or keeps its old name if `newName` is
    // empty.
    static XmlNode CloneNode(const XmlNode& source, std::u16string_view newName = {});
};
