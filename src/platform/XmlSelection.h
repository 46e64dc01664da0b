// The pattern language of XmlNode::Select. For the platform's own files.
#pragma once

#include "platform/XmlTree.h"

#include <span>

// What a path leads to from a node, in document order and each once; only the first of it if asked so.
std::vector<XmlNode::Node*> SelectNodes(XmlNode::Node& from, std::u16string_view path,
                                        std::span<const std::u16string_view> values, bool onlyFirst);
