// What documents of several kinds say about a value.
#pragma once

#include "platform/Xml.h"

// Each name becomes an element inside the one before. The innermost is returned.
XmlNode AppendFdtElements(XmlNode parent, std::initializer_list<std::u16string_view> names);

XmlNode MakeUnitElement(std::u16string_view unit);
XmlNode MakeRangeElement(std::u16string_view lower, std::u16string_view upper);
