// A list of devices that are connected to a channel and need a bus address. To set the address of a device, change the
// device's XML element, which GetDevices returns. GetXML then returns the list with the new addresses.
#pragma once

#include "platform/Xml.h"

#include <vector>

class CDtmDeviceList
{
public:
    void LoadFromXML(std::u16string_view xml); // Throws CBaseException (InvalidXml). The list is then empty.
    Text GetXML() const;                       // Throws CBaseException (NotInitialized) if no list has been loaded.

    const std::vector<XmlNode>& GetDevices() const { return m_devices; }

private:
    XmlDocument m_document;
    std::vector<XmlNode> m_devices;
};
