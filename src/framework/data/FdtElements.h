// Creates the XML elements for device values, such as units and ranges. They are the same in the parameter document and
// in the document for printing.
#pragma once

#include "platform/Xml.h"

// Adds nested elements to `parent`, the first name being the outermost. Returns the innermost element.
XmlNode AppendNestedFdtElements(XmlNode parent, std::initializer_list<std::u16string_view> names);

XmlNode MakeUnitElement(std::u16string_view unit);
XmlNode MakeRangeElement(std::u16string_view lower, std::u16string_view upper);
