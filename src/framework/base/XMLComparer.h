// Checks whether two trees contain the same data. Compares only attributes, and ignores the order of attributes and
// elements.
#pragma once

#include "platform/Xml.h"

class CXMLComparer
{
public:
    static bool Compare(const XmlNode& first, const XmlNode& second);
};
