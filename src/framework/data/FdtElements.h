// Creates the XML elements that describe a value. Several document types contain these elements.
#pragma once

#include "platform/Xml.h"

// Appends nested elements: each element is a child of the previous one. Returns the innermost element.
XmlNode AppendFdtElements(XmlNode parent, std::initializer_list<std::u16string_view> names);

XmlNode MakeUnitElement(std::u16string_view unit);
XmlNode MakeRangeElement(std::u16string_view lower, std::u16string_view upper);
