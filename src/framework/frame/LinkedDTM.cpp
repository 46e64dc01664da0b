#include "framework/frame/LinkedDTM.h"

#include "framework/base/BaseException.h"
#include "framework/base/XMLUtilities.h"
#include "framework/data/DTMParameterDocument.h"
#include "framework/frame/DTMProxy.h"

bool CLinkedDTM::Initialize(std::u16string_view systemTag, std::unique_ptr<CBusInformation> busInformation,
                            IContainerServices& frameServices)
{
    m_systemTag = systemTag;
    m_busInformation = std::move(busInformation);
    m_frameServices = &frameServices;
    return ReadDtmData();
}

bool CLinkedDTM::ReadDtmData()
try {
    CDTMParameterDocument document;
    CDTMProxy(*m_frameServices, m_systemTag).GetParameterDocument(document);
    m_deviceTag = CXMLUtilities::GetNodeValue(document.GetDocument(), u"//DtmDevice/@fdt:tag");
    m_deviceTypeName =
        CXMLUtilities::GetNodeValue(document.GetDocument(), u"//fdt:DtmDeviceType/fdt:VersionInformation/@name");
    document.GetBusInformation(*m_busInformation);
    return true;
} catch (...) {
    LogException({});
    return false;
}

void CLinkedDTM::SetBusInformation(std::u16string_view xml)
{
    const std::unique_ptr<CBusInformation> wanted = m_busInformation->Clone();
    wanted->Parse(xml);
    CDTMProxy(*m_frameServices, m_systemTag).SetBusInformation(*wanted);
    ReadDtmData();
}
