// Creates XML elements that describe the values of a device. Several types of documents contain these elements.
#pragma once

#include "platform/Xml.h"

// Appends one element for each name. The first element becomes a child of `parent`, and each further element a child of
// the previous element. Returns the innermost element.
XmlNode AppendNestedFdtElements(XmlNode parent, std::initializer_list<std::u16string_view> names);

XmlNode MakeUnitElement(std::u16string_view unit);
XmlNode MakeRangeElement(std::u16string_view lower, std::u16string_view upper);
