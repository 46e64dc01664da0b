// Tells whether two trees carry the same data. Only attributes count; the order of attributes and elements does not.
#pragma once

#include "platform/Xml.h"

class CXMLComparer
{
public:
    static bool Compare(const XmlNode& first, const XmlNode& second);
};
