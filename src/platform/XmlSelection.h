// Implements XmlNode::Select. Internal to the platform library.
#pragma once

#include "platform/XmlTree.h"

#include <span>

// Returns the nodes that `path` selects, in document order and without duplicates. Relative paths start at `from`. Each
// "{}" in the path stands for the next element of `values`. If `onlyFirst` is true, the search may stop early, so use
// only the first node of the result.
std::vector<XmlNode::Node*> SelectNodes(XmlNode::Node& from, std::u16string_view path,
                                        std::span<const std::u16string_view> values, bool onlyFirst);
