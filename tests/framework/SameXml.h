// EXPECT_SAME_XML compares two XML documents. Prefixes, attribute order and white space between elements do not matter.
#pragma once

#include "platform/Xml.h"

#include <gtest/gtest.h>

#include <algorithm>

inline void AppendNormalizedNode(std::string& output, const XmlNode& node)
{
    const auto name = [](const XmlNode& named) {
        return "{" + ToUtf8(named.NamespaceUri()) + "}" + ToUtf8(named.LocalName());
    };
    if (node.Kind() != XmlNode::Type::Element) {
        output += ToUtf8(node.InnerText()) + "\n";
        return;
    }
    std::vector<std::string> attributes;
    for (const XmlNode& attribute : node.Attributes())
        if (!attribute.Name().starts_with(u"xmlns"))
            attributes.push_back(" " + name(attribute) + "='" + ToUtf8(attribute.InnerText()) + "'");
    std::ranges::sort(attributes);

    output += "<" + name(node);
    for (const std::string& attribute : attributes)
        output += attribute;
    output += ">\n";
    for (const XmlNode& child : node.Children())
        AppendNormalizedNode(output, child);
    output += "</>\n";
}

// Returns the same string for all documents that EXPECT_SAME_XML treats as equal.
inline std::string NormalizeXml(std::u16string_view xml)
{
    const XmlLoadResult load = LoadXml(xml);
    if (!load) return "no XML: " + ToUtf8(xml);
    std::string output;
    AppendNormalizedNode(output, load.document.RootElement());
    return output;
}

#define EXPECT_SAME_XML(xml, expected) EXPECT_EQ(NormalizeXml(xml), NormalizeXml(expected))
