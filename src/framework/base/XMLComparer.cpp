#include "framework/base/XMLComparer.h"

#include <algorithm>

namespace {
// Adds one entry for each attribute in the tree, except for namespace declarations. An entry consists of the path of
// the element, the name of the attribute, and its value.
//
// The paths have an unusual format: the path of a child element contains the child's name twice, and does not contain
// the name of the root element. Do not correct this, because the paths determine which trees are considered equal.
void CollectEntries(const XmlNode& node, const Text& prefix, std::vector<Text>& entries)
{
    const Text path = prefix + node.Name();
    for (const XmlNode& attribute : node.Attributes()) {
        const Text name = attribute.Name();
        if (name.find(u"xmlns") == name.npos) entries.push_back(path + u'/' + name + u':' + attribute.InnerText());
    }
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
