// Compares the content of XML documents. Prefixes, the order of attributes, and white space between elements are
// ignored.
#pragma once

#include "platform/Xml.h"

#include <gtest/gtest.h>

#include <algorithm>

inline void AppendComparable(std::string& text, const XmlNode& node)
{
    const auto name = [](const XmlNode& named) {
        return "{" + ToUtf8(named.NamespaceUri()) + "}" + ToUtf8(named.LocalName());
    };
    if (node.Kind() != XmlNode::Type::Element) {
        text += ToUtf8(node.InnerText()) + "\n";
        return;
    }
    std::vector<std::string> attributes;
    for (const XmlNode& attribute : node.Attributes())
        if (!attribute.Name().starts_with(u"xmlns"))
            attributes.push_back(" " + name(attribute) + "='" + ToUtf8(attribute.InnerText()) + "'");
    std::ranges::sort(attributes);

    text += "<" + name(node);
    for (const std::string& attribute : attributes)
        text += attribute;
    text += ">\n";
    for (const XmlNode& child : node.Children())
        AppendComparable(text, child);
    text += "</>\n";
}

inline std::string Comparable(std::u16string_view xml)
{
    const XmlLoadResult load = LoadXml(xml);
    if (!load) return "no XML: " + ToUtf8(xml);
    std::string text;
    AppendComparable(text, load.document.RootElement());
    return text;
}

#define EXPECT_SAME_XML(xml, expected) EXPECT_EQ(Comparable(xml), Comparable(expected))
