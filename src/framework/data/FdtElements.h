// Creates the XML elements that describe the unit and the range of a device value.
#pragma once

#include "platform/Xml.h"

// Adds a chain of nested elements to `parent`, outermost first. Returns the innermost element.
XmlNode AppendNestedFdtElements(XmlNode parent, std::initializer_list<std::u16string_view> names);

XmlNode MakeUnitElement(std::u16string_view unit);
XmlNode MakeRangeElement(std::u16string_view lower, std::u16string_view upper);
