// Implements XmlNode::Select. Internal to the platform library.
#pragma once

#include "platform/XmlTree.h"

#include <span>

// Returns the selected nodes in document order, without duplicates. If `onlyFirst` is true, the search may stop after
// the first node.
std::vector<XmlNode::Node*> SelectNodes(XmlNode::Node& from, std::u16string_view path,
                                        std::span<const std::u16string_view> values, bool onlyFirst);
