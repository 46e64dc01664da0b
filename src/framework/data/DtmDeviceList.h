// The devices on a channel that need a bus address. Write the new addresses into the XML elements from GetDevices();
// GetXML() then returns the list for the frame.
#pragma once

#include "platform/Xml.h"

#include <vector>

class CDtmDeviceList
{
public:
    // Replaces the device list. If `xml` is invalid, the list is left empty and the function throws CBaseException
    // (InvalidXml).
    void LoadFromXML(std::u16string_view xml);

    Text GetXML() const; // Throws CBaseException (NotInitialized) if no list has been loaded.

    const std::vector<XmlNode>& GetDevices() const { return m_devices; }

private:
    XmlDocument m_document;
    std::vector<XmlNode> m_devices;
};
