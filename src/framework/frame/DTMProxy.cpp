#include "framework/frame/DTMProxy.h"

#include "fdt/IDtmParameter.h"
#include "framework/base/BaseException.h"
#include "framework/data/BusInformation.h"
#include "framework/data/DTMParameterDocument.h"
#include "framework/frame/IContainerServices.h"

ComPtr<IUnknown> CDTMProxy::LoadDTM()
{
    if (!m_dtm) m_dtm = m_frameServices.GetDTMForSystemTag(m_systemTag);
    if (!m_dtm) throw CBaseException(u"CDTMProxy::LoadDTM", BaseErrorCode::NotInTopology);
    return m_dtm;
}

void CDTMProxy::ReleaseDTM()
{
    if (!m_dtm) return;
    m_frameServices.ReleaseDTMForSystemTag(m_systemTag);
    m_dtm = nullptr;
}

ComPtr<IDtmParameter> CDTMProxy::LoadParameterInterface(const SourceLocation& here)
{
    ComPtr<IDtmParameter> parameter = LoadDTM().As<IDtmParameter>();
    if (!parameter) throw CBaseException(here, BaseErrorCode::InterfaceNotSupported, u"IDtmParameter");
    return parameter;
}

void CDTMProxy::GetParameterDocument(CDTMParameterDocument& document)
{
    const auto parameter = LoadParameterInterface(u"CDTMProxy::GetParameterDocument");
    Bstr xml;
    parameter->GetParameters(Bstr(u"FDT").Get(), xml.Out());
    document.LoadTemplate(xml);
}

void CDTMProxy::SetParameterDocument(const CDTMParameterDocument& document)
{
    constexpr auto here = u"CDTMProxy::SetParameterDocument";
    const auto parameter = LoadParameterInterface(here);
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    const HRESULT result = parameter->SetParameters(Bstr(u"FDT").Get(), Bstr(document.GetXML()).Get(), &isAccepted);
    if (Failed(result) || isAccepted != VARIANT_TRUE) throw CBaseException(here, BaseErrorCode::ParametersNotAccepted);
}

void CDTMProxy::GetBusInformation(CBusInformation& busInformation)
try {
    CDTMParameterDocument document;
    GetParameterDocument(document);
    document.GetBusInformation(busInformation);
} catch (...) {
    RethrowException(u"CDTMProxy::GetBusInformation");
}

void CDTMProxy::SetBusInformation(const CBusInformation& busInformation)
try {
    CDTMParameterDocument document;
    GetParameterDocument(document);
    document.SetBusInformation(busInformation);
    SetParameterDocument(document);

    const std::unique_ptr<CBusInformation> accepted = busInformation.Clone();
    GetBusInformation(*accepted);
    if (!accepted->IsEqual(busInformation))
        throw CBaseException(u"CDTMProxy::SetBusInformation", BaseErrorCode::ParametersNotAccepted);
} catch (...) {
    RethrowException(u"CDTMProxy::SetBusInformation");
}
