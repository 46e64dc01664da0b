#include "framework/base/XMLComparer.h"

#include <algorithm>

namespace {
// An entry for each attribute: its path, name and value. How paths are made decides which trees are equal, so it must
// stay: a child's path has its name twice, as its prefix already ends with it, and the name of the first element is
// part of its own path alone.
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
