// Compares the attributes of two XML trees. Ignores the order of the attributes and any text between the tags.
#pragma once

#include "platform/Xml.h"

class CXMLComparer
{
public:
    static bool Compare(const XmlNode& first, const XmlNode& second);
};
