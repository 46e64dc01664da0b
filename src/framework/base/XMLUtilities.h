// Reads and changes documents by path. An empty path means the node itself. What is missing is an empty text or, with
// `mustExist`, a CBaseException InvalidXPath or MissingAttribute; setters without a target do nothing.
#pragma once

#include "platform/Variant.h"
#include "platform/Xml.h"

#include <span>

// ` name="value"`, for documents that are written as text.
Text XmlAttribute(std::u16string_view name, std::u16string_view value);
Text XmlAttribute(std::u16string_view name, std::uint32_t value);

class CXMLUtilities
{
public:
    // Of attributes and texts. An element has no value: ComError for the one, VT_NULL for the other.
    static Text GetNodeValue(const XmlNode& node, std::u16string_view path, bool mustExist = false);
    static Variant GetNodeValueVariant(const XmlNode& node, std::u16string_view path, bool mustExist = false);
    static void SetNodeValue(const XmlNode& node, std::u16string_view path, std::u16string_view value);
    static bool HasNode(const XmlNode& node, std::u16string_view path);

    // Finds an attribute by its name with or without prefix.
    static Text GetAttributeValue(const XmlNode& node, std::u16string_view path, std::u16string_view name,
                                  bool mustExist = false);
    static void SetAttributeValue(const XmlNode& node, std::u16string_view path, std::u16string_view name,
                                  std::u16string_view value);

    // Throw InvalidArgument for a null node or one that hangs nowhere.
    static void RemoveXMLAttribute(XmlNode element, std::u16string_view name);
    static void RemoveXMLElement(XmlNode node);
    static void ReplaceXMLElement(const XmlNode& old, const XmlNode& replacement);

    enum class Place
    {
        Last,
        First
    };
    // Moves the child there; pass a Clone() to copy it.
    static void AddChildNode(XmlNode parent, const XmlNode& child, Place place = Place::Last);
    static void InsertNode(const XmlNode& node, std::u16string_view parentPath, const XmlNode& child,
                           Place place = Place::Last);
    // Right after the leading children that have one of these names, as a schema's order asks.
    static void AddChildNodeAfter(XmlNode parent, const XmlNode& child, std::span<const std::u16string_view> names);

    // A copy of an element with all below it, under a new name if one is given. It hangs nowhere.
    static XmlNode CloneNode(const XmlNode& source, std::u16string_view newName = {});
};
