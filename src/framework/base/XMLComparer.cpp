#include "framework/base/XMLComparer.h"

#include <algorithm>

namespace {
// Appends "path/attribute:value" to `entries` for each attribute, skipping namespace declarations.
void CollectEntries(const XmlNode& node, const Text& prefix, std::vector<Text>& entries)
{
    const Text path = prefix + node.Name();
    for (const XmlNode& attribute : node.Attributes()) {
        const Text name = attribute.Name();
        if (name.find(u"xmlns") == name.npos) entries.push_back(path + u'/' + name + u':' + attribute.InnerText());
    }
    // Do not change the form of these paths, because the result of Compare() depends on it. For example, the paths of
    // child elements do not contain the root's name, so two trees with different root names can be equal.
    for (const XmlNode& child : node.Children())
        if (child.Kind() == XmlNode::Type::Element) CollectEntries(child, prefix + u'/' + child.Name(), entries);
}

std::vector<Text> SortedEntries(const XmlNode& node)
{
    std::vector<Text> entries;
    CollectEntries(node, {}, entries);
    std::ranges::sort(entries);
    return entries;
}
} // namespace

bool CXMLComparer::Compare(const XmlNode& first, const XmlNode& second)
{
    return SortedEntries(first) == SortedEntries(second);
}
