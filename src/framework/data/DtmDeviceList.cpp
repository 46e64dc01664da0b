/*
 * Keeps a device list document together with its Device elements, found with or without the schema
 * namespace.
 */
#include "framework/data/DtmDeviceList.h"

#include "framework/base/BaseException.h"
#include "framework/base/XMLLoader.h"

void CDtmDeviceList::LoadFromXML(std::u16string_view xml)
{
    // Drop the old content first, so that a failed load does not leave the previous devices
    // behind.
    m_document = {};
    m_devices.clear();
    CNamespaceManager namespaces;
    namespaces.AddNamespace(u"devList", u"x-schema:DTMDeviceListSchema.xml");
    m_document = GetXMLLoader().LoadFromString(xml, true, namespaces);
    m_devices = m_document.Select(u"/FDT/DeviceList/Device|/devList:FDT/devList:DeviceList/devList:Device");
}

Text CDtmDeviceList::GetXML() const
{
    if (!m_document) throw CBaseException(u"CDtmDeviceList::GetXML", BaseErrorCode::NotInitialized);
    return m_document.ToXml();
}
