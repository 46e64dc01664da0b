// The devices on a channel that need a bus address.
#pragma once

#include "platform/Xml.h"

#include <vector>

class CDtmDeviceList
{
public:
    // Throws CBaseException (InvalidXml) if `xml` is invalid.
    void LoadFromXML(std::u16string_view xml);
    Text GetXML() const;

    // To assign bus addresses, write them into these elements.
    const std::vector<XmlNode>& GetDevices() const { return m_devices; }

private:
    XmlDocument m_document;
    std::vector<XmlNode> m_devices;
};
