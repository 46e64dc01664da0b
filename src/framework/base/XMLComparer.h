// Compare() returns true if two XML trees contain the same attributes with the same values. The order of the elements
// and of the attributes does not matter, and text between the tags is ignored.
#pragma once

#include "platform/Xml.h"

class CXMLComparer
{
public:
    static bool Compare(const XmlNode& first, const XmlNode& second);
};
