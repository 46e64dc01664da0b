// The devices on a channel that need a bus address.
#pragma once

#include "platform/Xml.h"

#include <vector>

class CDtmDeviceList
{
public:
    // If `xml` is invalid, clears the list and throws CBaseException (InvalidXml).
    void LoadFromXML(std::u16string_view xml);

    Text GetXML() const; // Throws CBaseException (NotInitialized) if no list has been loaded.

    // Returns the XML elements of the devices. To assign bus addresses, write them into these elements.
    const std::vector<XmlNode>& GetDevices() const { return m_devices; }

private:
    XmlDocument m_document;
    std::vector<XmlNode> m_devices;
};
