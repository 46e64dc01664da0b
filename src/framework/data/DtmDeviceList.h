// The list of devices that are connected to a channel and need a bus address. To set an address, change the device's
// element, which GetDevices returns. GetXML returns the document with all changes.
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
