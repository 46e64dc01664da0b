// Proxies for the interfaces that frames implement for DTMs.
#include "fdt/IDtmAuditTrailEvents.h"
#include "fdt/IDtmEvents.h"
#include "fdt/IDtmEvents2.h"
#include "fdt/IExplorerEvents.h"
#include "fdt/IFdtActiveX.h"
#include "fdt/IFdtContainer.h"
#include "fdt/IFdtDialog.h"
#include "fdt/IFdtTopology.h"
#include "fdt/IScanIdentificationEvents.h"

#include "platform/Proxy.h"

namespace {

class FdtContainerProxy final : public Proxy<IFdtContainer>
{
    using Proxy::Proxy;
    HRESULT GetXMLSchemaPath(BSTR* a) override { return Call(&Interface::GetXMLSchemaPath, a); }
    HRESULT LockDataSet(BSTR a, VARIANT_BOOL* b) override { return Call(&Interface::LockDataSet, a, b); }
    HRESULT SaveRequest(BSTR a, VARIANT_BOOL* b) override { return Call(&Interface::SaveRequest, a, b); }
    HRESULT UnlockDataSet(BSTR a, VARIANT_BOOL* b) override { return Call(&Interface::UnlockDataSet, a, b); }
};

class DtmEventsProxy final : public Proxy<IDtmEvents>
{
    using Proxy::Proxy;
    HRESULT OnApplicationClosed(BSTR a) override { return Call(&Interface::OnApplicationClosed, a); }
    HRESULT OnDownloadFinished(BSTR a, VARIANT_BOOL b) override { return Call(&Interface::OnDownloadFinished, a, b); }
    HRESULT OnErrorMessage(BSTR a, BSTR b) override { return Call(&Interface::OnErrorMessage, a, b); }
    HRESULT OnFunctionChanged(BSTR a) override { return Call(&Interface::OnFunctionChanged, a); }
    HRESULT OnChannelFunctionChanged(BSTR a) override { return Call(&Interface::OnChannelFunctionChanged, a); }
    HRESULT OnInvokedFunctionFinished(BSTR a, VARIANT_BOOL b) override
    {
        return Call(&Interface::OnInvokedFunctionFinished, a, b);
    }
    HRESULT OnNavigation(BSTR a) override { return Call(&Interface::OnNavigation, a); }
    HRESULT OnOnlineStateChanged(BSTR a, VARIANT_BOOL b) override
    {
        return Call(&Interface::OnOnlineStateChanged, a, b);
    }
    HRESULT OnParameterChanged(BSTR a, BSTR b) override { return Call(&Interface::OnParameterChanged, a, b); }
    HRESULT OnPreparedToRelease(BSTR a) override { return Call(&Interface::OnPreparedToRelease, a); }
    HRESULT OnPreparedToReleaseCommunication(BSTR a) override
    {
        return Call(&Interface::OnPreparedToReleaseCommunication, a);
    }
    HRESULT OnPrint(BSTR a, BSTR b) override { return Call(&Interface::OnPrint, a, b); }
    HRESULT OnProgress(BSTR a, BSTR b, std::int32_t c, VARIANT_BOOL d) override
    {
        return Call(&Interface::OnProgress, a, b, c, d);
    }
    HRESULT OnScanResponse(BSTR a, BSTR b) override { return Call(&Interface::OnScanResponse, a, b); }
    HRESULT OnUploadFinished(BSTR a, VARIANT_BOOL b) override { return Call(&Interface::OnUploadFinished, a, b); }
};

class DtmEvents2Proxy final : public Proxy<IDtmEvents2>
{
    using Proxy::Proxy;
    HRESULT OnStateTransition(BSTR a, BSTR b) override { return Call(&Interface::OnStateTransition, a, b); }
};

class DtmAuditTrailEventsProxy final : public Proxy<IDtmAuditTrailEvents>
{
    using Proxy::Proxy;
    HRESULT OnStartTransaction(BSTR a, VARIANT_BOOL* b) override { return Call(&Interface::OnStartTransaction, a, b); }
    HRESULT OnAuditTrailEvent(BSTR a, BSTR b) override { return Call(&Interface::OnAuditTrailEvent, a, b); }
    HRESULT OnEndTransaction(BSTR a, VARIANT_BOOL* b) override { return Call(&Interface::OnEndTransaction, a, b); }
};

class ScanIdentificationEventsProxy final : public Proxy<IScanIdentificationEvents>
{
    using Proxy::Proxy;
    HRESULT OnScanResponse(BSTR a, BSTR b) override { return Call(&Interface::OnScanResponse, a, b); }
};

class ExplorerEventsProxy final : public Proxy<IExplorerEvents>
{
    using Proxy::Proxy;
    HRESULT Slot7(BSTR a, BSTR b) override { return Call(&Interface::Slot7, a, b); }
    HRESULT Slot8() override { return Call(&Interface::Slot8); }
    HRESULT Slot9(BSTR a, BSTR b) override { return Call(&Interface::Slot9, a, b); }
    HRESULT Slot10(BSTR a, BSTR b) override { return Call(&Interface::Slot10, a, b); }
};

class FdtActiveXProxy final : public Proxy<IFdtActiveX>
{
    using Proxy::Proxy;
    HRESULT OpenActiveXControlRequest(BSTR a, BSTR b, VARIANT_BOOL* c) override
    {
        return Call(&Interface::OpenActiveXControlRequest, a, b, c);
    }
    HRESULT CloseActiveXControlRequest(BSTR a, VARIANT_BOOL* b) override
    {
        return Call(&Interface::CloseActiveXControlRequest, a, b);
    }
};

class FdtDialogProxy final : public Proxy<IFdtDialog>
{
    using Proxy::Proxy;
    HRESULT UserDialog(BSTR a, BSTR b, BSTR* c) override { return Call(&Interface::UserDialog, a, b, c); }
};

class FdtTopologyProxy final : public Proxy<IFdtTopology>
{
    using Proxy::Proxy;
    HRESULT GetChildren(BSTR a, BSTR b, BSTR* c) override { return Call(&Interface::GetChildren, a, b, c); }
    HRESULT CreateChild(BSTR a, BSTR b, BSTR* c) override { return Call(&Interface::CreateChild, a, b, c); }
    HRESULT DeleteChild(BSTR a, BSTR b, VARIANT_BOOL* c) override { return Call(&Interface::DeleteChild, a, b, c); }
    HRESULT Slot10() override { return Call(&Interface::Slot10); }
    HRESULT GetDtm(BSTR a, IUnknown** b) override { return Call(&Interface::GetDtm, a, b); }
    HRESULT Slot12() override { return Call(&Interface::Slot12); }
    HRESULT Slot13() override { return Call(&Interface::Slot13); }
    HRESULT ReleaseDtm(BSTR a, VARIANT_BOOL* b) override { return Call(&Interface::ReleaseDtm, a, b); }
};

const ProxyRegistration<FdtContainerProxy, DtmEventsProxy, DtmEvents2Proxy, DtmAuditTrailEventsProxy,
                        ScanIdentificationEventsProxy, ExplorerEventsProxy, FdtActiveXProxy, FdtDialogProxy,
                        FdtTopologyProxy>
    proxies;

} // namespace
