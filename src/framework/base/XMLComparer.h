// Compares the attributes of two XML trees. The order of the attributes and any text between the tags do not matter.
#pragma once

#include "platform/Xml.h"

class CXMLComparer
{
public:
    static bool Compare(const XmlNode& first, const XmlNode& second);
};
