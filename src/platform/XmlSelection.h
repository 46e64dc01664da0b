// Implements XmlNode::Select. Internal to the platform library.
#pragma once

#include "platform/XmlTree.h"

#include <span>

// Returns the nodes that `path` selects, in document order and without duplicates. The search starts at `from`.
// `values` replace the "{}" in the path. If `onlyFirst` is true, the search may stop after the first of these nodes.
std::vector<XmlNode::Node*> SelectNodes(XmlNode::Node& from, std::u16string_view path,
                                        std::span<const std::u16string_view> values, bool onlyFirst);
