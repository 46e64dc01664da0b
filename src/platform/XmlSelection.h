// Implements XmlNode::Select. Internal to the platform library.
#pragma once

#include "platform/XmlTree.h"

#include <span>

// Returns the selected nodes in document order, without duplicates. With `onlyFirst`, use only the first of them: the
// search may stop there.
std::vector<XmlNode::Node*> SelectNodes(XmlNode::Node& from, std::u16string_view path,
                                        std::span<const std::u16string_view> values, bool onlyFirst);
