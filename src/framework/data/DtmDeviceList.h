// The devices below a channel whose addresses are to be set. Whoever works on them changes the elements, and the list
// answers its document with those changes.
#pragma once

#include "platform/Xml.h"

#include <vector>

class CDtmDeviceList
{
public:
    void LoadFromXML(std::u16string_view xml); // Throws CBaseException InvalidXml; the list is then empty.
    Text GetXML() const;                       // Throws CBaseException NotInitialized before a load.

    const std::vector<XmlNode>& GetDevices() const { return m_devices; }

private:
    XmlDocument m_document;
    std::vector<XmlNode> m_devices;
};
