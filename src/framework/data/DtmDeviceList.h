// The devices on a channel that need a bus address. To assign an address, change the device's XML element in
// GetDevices().
#pragma once

#include "platform/Xml.h"

#include <vector>

class CDtmDeviceList
{
public:
    // If `xml` is invalid, clears the list and throws CBaseException (InvalidXml).
    void LoadFromXML(std::u16string_view xml);

    Text GetXML() const; // Throws CBaseException (NotInitialized) if no list has been loaded.

    const std::vector<XmlNode>& GetDevices() const { return m_devices; }

private:
    XmlDocument m_document;
    std::vector<XmlNode> m_devices;
};
