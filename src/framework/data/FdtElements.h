// Creates XML elements that describe device values in several types of documents.
#pragma once

#include "platform/Xml.h"

// Appends a chain of nested elements to `parent`, one for each name. Returns the innermost element.
XmlNode AppendNestedFdtElements(XmlNode parent, std::initializer_list<std::u16string_view> names);

XmlNode MakeUnitElement(std::u16string_view unit);
XmlNode MakeRangeElement(std::u16string_view lower, std::u16string_view upper);
