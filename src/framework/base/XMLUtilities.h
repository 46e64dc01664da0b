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

    // Like GetNodeValue(), but does not throw if `path` selects an element. Elements have no value, so the function
    // returns VT_NULL for them.
    static Variant GetNodeValueVariant(const XmlNode& node, std::u16string_view path, bool mustExist = false);

    static void SetNodeValue(const XmlNode& node, std::u16string_view path, std::u16string_view value);
    static bool HasNode(const XmlNode& node, std::u16string_view path);

    // You can leave out the namespace prefix in `name`.
    static Text GetAttributeValue(const XmlNode& node, std::u16string_view path, std::u16string_view name,
                                  bool mustExist = false);

    static void SetAttributeValue(const XmlNode& node, std::u16string_view path, std::u16string_view name,
                                  std::u16string_view value);

    // Throws CBaseException (InvalidArgument) if `element` is null or not an element.
    static void RemoveXMLAttribute(XmlNode element, std::u16string_view name);

    // Throws CBaseException (InvalidArgument) if `node` is null or has no parent.
    static void RemoveXMLElement(XmlNode node);

    // Throws CBaseException (InvalidArgument) if an argument is null, or if `old` has no parent.
    static void ReplaceXMLElement(const XmlNode& old, const XmlNode& replacement);

    enum class Place
    {
        Last,
        First
    };

    // Moves `child` to `parent`. To keep the original, pass child.Clone(). Throws ComError if `parent` is null.
    static void AddChildNode(XmlNode parent, const XmlNode& child, Place place = Place::Last);

    // Like AddChildNode(), but finds the parent by its path, starting at `node`.
    static void InsertNode(const XmlNode& node, std::u16string_view parentPath, const XmlNode& child,
                           Place place = Place::Last);

    // Inserts `child` into `parent` at the position that the schema requires. `precedingNames` lists the elements that
    // the schema places before `child`. The function skips the elements with these names at the start of `parent`, and
    // inserts `child` after them.
    static void AddChildNodeAfter(XmlNode parent, const XmlNode& child,
                                  std::span<const std::u16string_view> precedingNames);

    // Returns a copy of `source` with all its descendants, but without a parent. Pass `newName` to rename the copy.
    static XmlNode CloneNode(const XmlNode& source, std::u16string_view newName = {});
};
