// Checks whether two XML trees have the same attributes, regardless of order. Text between the tags is ignored.
#pragma once

#include "platform/Xml.h"

class CXMLComparer
{
public:
    static bool Compare(const XmlNode& first, const XmlNode& second);
};
