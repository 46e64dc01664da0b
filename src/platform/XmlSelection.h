// Implements XmlNode::Select. Internal to the platform library.
#pragma once

#include "platform/XmlTree.h"

#include <span>

// Returns the nodes that `path` selects, in document order and without duplicates. Relative paths start at `from`. Each
// "{}" in the path stands for the next element of `values`. If `onlyFirst` is true, the search may stop at the first
// node, so the caller must not use the others.
std::vector<XmlNode::Node*> SelectNodes(XmlNode::Node& from, std::u16string_view path,
                                        std::span<const std::u16string_view> values, bool onlyFirst);
