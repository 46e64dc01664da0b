// Creates XML elements that describe device values, such as units and ranges. The DTM uses them to export values to the
// frame and to print them.
#pragma once

#include "platform/Xml.h"

// Adds nested elements to `parent`, the first name being the outermost. Returns the innermost element.
XmlNode AppendNestedFdtElements(XmlNode parent, std::initializer_list<std::u16string_view> names);

XmlNode MakeUnitElement(std::u16string_view unit);
XmlNode MakeRangeElement(std::u16string_view lower, std::u16string_view upper);
