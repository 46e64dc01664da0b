// Proxies for the interfaces that DTMs implement for frames and other DTMs.
#include "fdt/IDTMCore.h"
#include "fdt/IDtm.h"
#include "fdt/IDtm2.h"
#include "fdt/IDtmActiveXInformation.h"
#include "fdt/IDtmChannel.h"
#include "fdt/IDtmDocumentation.h"
#include "fdt/IDtmInformation.h"
#include "fdt/IDtmInformation2.h"
#include "fdt/IDtmParameter.h"
#include "fdt/IFdtEvents.h"

#include "platform/Proxy.h"

namespace {

class DtmProxy final : public Proxy<IDtm>
{
    using Proxy::Proxy;
    HRESULT Environment(BSTR a, IFdtContainer* b, VARIANT_BOOL* c) override
    {
        return Call(&Interface::Environment, a, b, c);
    }
    HRESULT InitNew(BSTR a, VARIANT_BOOL* b) override { return Call(&Interface::InitNew, a, b); }
    HRESULT Config(BSTR a, VARIANT_BOOL* b) override { return Call(&Interface::Config, a, b); }
    HRESULT SetCommunication(IFdtCommunication* a, VARIANT_BOOL* b) override
    {
        return Call(&Interface::SetCommunication, a, b);
    }
    HRESULT PrepareToRelease(VARIANT_BOOL* a) override { return Call(&Interface::PrepareToRelease, a); }
    HRESULT PrepareToReleaseCommunication(VARIANT_BOOL* a) override
    {
        return Call(&Interface::PrepareToReleaseCommunication, a);
    }
    HRESULT ReleaseCommunication(VARIANT_BOOL* a) override { return Call(&Interface::ReleaseCommunication, a); }
    HRESULT PrepareToDelete(VARIANT_BOOL* a) override { return Call(&Interface::PrepareToDelete, a); }
    HRESULT SetLanguage(std::int32_t a, VARIANT_BOOL* b) override { return Call(&Interface::SetLanguage, a, b); }
    HRESULT GetFunctions(BSTR a, BSTR* b) override { return Call(&Interface::GetFunctions, a, b); }
    HRESULT InvokeFunctionRequest(BSTR a, BSTR b, VARIANT_BOOL* c) override
    {
        return Call(&Interface::InvokeFunctionRequest, a, b, c);
    }
    HRESULT PrivateDialogEnabled(VARIANT_BOOL a, VARIANT_BOOL* b) override
    {
        return Call(&Interface::PrivateDialogEnabled, a, b);
    }
};

class Dtm2Proxy final : public Proxy<IDtm2>
{
    using Proxy::Proxy;
    HRESULT Environment2(BSTR a, IFdtContainer* b, BSTR c, VARIANT_BOOL* d) override
    {
        return Call(&Interface::Environment2, a, b, c, d);
    }
    HRESULT SetSystemGuiLabel(BSTR a, VARIANT_BOOL* b) override { return Call(&Interface::SetSystemGuiLabel, a, b); }
};

class DtmActiveXInformationProxy final : public Proxy<IDtmActiveXInformation>
{
    using Proxy::Proxy;
    HRESULT GetActiveXGuid(BSTR a, BSTR* b) override { return Call(&Interface::GetActiveXGuid, a, b); }
    HRESULT GetActiveXProgId(BSTR a, BSTR* b) override { return Call(&Interface::GetActiveXProgId, a, b); }
};

class DtmInformationProxy final : public Proxy<IDtmInformation>
{
    using Proxy::Proxy;
    HRESULT GetInformation(BSTR* a) override { return Call(&Interface::GetInformation, a); }
};

class DtmInformation2Proxy final : public Proxy<IDtmInformation2>
{
    using Proxy::Proxy;
    HRESULT GetDeviceIdentificationInformation(BSTR a, BSTR b, BSTR* c) override
    {
        return Call(&Interface::GetDeviceIdentificationInformation, a, b, c);
    }
};

class DtmParameterProxy final : public Proxy<IDtmParameter>
{
    using Proxy::Proxy;
    HRESULT GetParameters(BSTR a, BSTR* b) override { return Call(&Interface::GetParameters, a, b); }
    HRESULT SetParameters(BSTR a, BSTR b, VARIANT_BOOL* c) override { return Call(&Interface::SetParameters, a, b, c); }
};

class FdtEventsProxy final : public Proxy<IFdtEvents>
{
    using Proxy::Proxy;
    HRESULT OnChildParameterChanged(BSTR a) override { return Call(&Interface::OnChildParameterChanged, a); }
    HRESULT OnParameterChanged(BSTR a, BSTR b) override { return Call(&Interface::OnParameterChanged, a, b); }
    HRESULT OnLockDataSet(BSTR a, BSTR b) override { return Call(&Interface::OnLockDataSet, a, b); }
    HRESULT OnUnlockDataSet(BSTR a, BSTR b, VARIANT_BOOL* c) override
    {
        return Call(&Interface::OnUnlockDataSet, a, b, c);
    }
};

class DtmChannelProxy final : public Proxy<IDtmChannel>
{
    using Proxy::Proxy;
    HRESULT GetChannels(IChannelDictionary** a) override { return Call(&Interface::GetChannels, a); }
};

class DtmDocumentationProxy final : public Proxy<IDtmDocumentation>
{
    using Proxy::Proxy;
    HRESULT GetDocumentation(BSTR a, BSTR* b) override { return Call(&Interface::GetDocumentation, a, b); }
};

const ProxyRegistration<Proxy<IDTMCore>, DtmProxy, Dtm2Proxy, DtmActiveXInformationProxy, DtmInformationProxy,
                        DtmInformation2Proxy, DtmParameterProxy, FdtEventsProxy, DtmChannelProxy, DtmDocumentationProxy>
    proxies;

} // namespace
