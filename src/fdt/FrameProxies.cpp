// Proxies that let a DTM call the frame application from another thread.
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

// Delivers the requests and events of a DTM to the frame application on its own thread. The
// overrides hand the interface method and the untouched arguments to Call and return its HRESULT,
// without keeping any state between calls. Events that merely inform have no output, whereas
// requests return a VARIANT_BOOL, a string or an interface pointer. Several events complete calls
// that the frame application made earlier through the proxies in DtmProxies.cpp and
// ChannelProxies.cpp, with an id or a system tag to link the two.
class FdtContainerProxy final : public Proxy<IFdtContainer>
{
    using Proxy::Proxy;
    HRESULT GetXMLSchemaPath(BSTR* path) override { return Call(&Interface::GetXMLSchemaPath, path); }
    HRESULT LockDataSet(BSTR systemTag, VARIANT_BOOL* result) override
    {
        return Call(&Interface::LockDataSet, systemTag, result);
    }
    HRESULT SaveRequest(BSTR systemTag, VARIANT_BOOL* result) override
    {
        return Call(&Interface::SaveRequest, systemTag, result);
    }
    HRESULT UnlockDataSet(BSTR systemTag, VARIANT_BOOL* result) override
    {
        return Call(&Interface::UnlockDataSet, systemTag, result);
    }
};

// These events have no result parameter, so a DTM cannot learn from them whether the frame
// application acted on an event. The first string is an invokeId in some methods and a system tag
// in others; both are BSTRs, so the compiler does not catch a mix-up.
class DtmEventsProxy final : public Proxy<IDtmEvents>
{
    using Proxy::Proxy;
    HRESULT OnApplicationClosed(BSTR invokeId) override { return Call(&Interface::OnApplicationClosed, invokeId); }
    HRESULT OnDownloadFinished(BSTR invokeId, VARIANT_BOOL success) override
    {
        return Call(&Interface::OnDownloadFinished, invokeId, success);
    }
    HRESULT OnErrorMessage(BSTR systemTag, BSTR message) override
    {
        return Call(&Interface::OnErrorMessage, systemTag, message);
    }
    HRESULT OnFunctionChanged(BSTR systemTag) override { return Call(&Interface::OnFunctionChanged, systemTag); }
    HRESULT OnChannelFunctionChanged(BSTR text) override { return Call(&Interface::OnChannelFunctionChanged, text); }
    // The invokeId is the one that the frame application gave to InvokeFunctionRequest, which
    // returned only whether the request was accepted. The success flag here describes how the
    // function ended.
    HRESULT OnInvokedFunctionFinished(BSTR invokeId, VARIANT_BOOL success) override
    {
        return Call(&Interface::OnInvokedFunctionFinished, invokeId, success);
    }
    HRESULT OnNavigation(BSTR text) override { return Call(&Interface::OnNavigation, text); }
    HRESULT OnOnlineStateChanged(BSTR systemTag, VARIANT_BOOL online) override
    {
        return Call(&Interface::OnOnlineStateChanged, systemTag, online);
    }
    HRESULT OnParameterChanged(BSTR systemTag, BSTR text) override
    {
        return Call(&Interface::OnParameterChanged, systemTag, text);
    }
    // Completes PrepareToRelease of IDtm. The frame application should not release the DTM before
    // this event.
    HRESULT OnPreparedToRelease(BSTR systemTag) override { return Call(&Interface::OnPreparedToRelease, systemTag); }
    HRESULT OnPreparedToReleaseCommunication(BSTR systemTag) override
    {
        return Call(&Interface::OnPreparedToReleaseCommunication, systemTag);
    }
    HRESULT OnPrint(BSTR systemTag, BSTR functionCall) override
    {
        return Call(&Interface::OnPrint, systemTag, functionCall);
    }
    // The show flag is separate from the percentage, so reaching 100 does not by itself tell the
    // frame application to remove the display.
    HRESULT OnProgress(BSTR systemTag, BSTR title, std::int32_t percent, VARIANT_BOOL show) override
    {
        return Call(&Interface::OnProgress, systemTag, title, percent, show);
    }
    // The scanId ties the response to an earlier ScanRequest on a channel. A caller with several
    // scans must compare the id, because the event names no channel.
    HRESULT OnScanResponse(BSTR scanId, BSTR response) override
    {
        return Call(&Interface::OnScanResponse, scanId, response);
    }
    HRESULT OnUploadFinished(BSTR invokeId, VARIANT_BOOL success) override
    {
        return Call(&Interface::OnUploadFinished, invokeId, success);
    }
};

class DtmEvents2Proxy final : public Proxy<IDtmEvents2>
{
    using Proxy::Proxy;
    HRESULT OnStateTransition(BSTR systemTag, BSTR transition) override
    {
        return Call(&Interface::OnStateTransition, systemTag, transition);
    }
};

// The start and the end of a transaction can be refused through result, but a single audit trail
// event cannot. The proxy does not check that the events lie between a start and an end.
class DtmAuditTrailEventsProxy final : public Proxy<IDtmAuditTrailEvents>
{
    using Proxy::Proxy;
    HRESULT OnStartTransaction(BSTR systemTag, VARIANT_BOOL* result) override
    {
        return Call(&Interface::OnStartTransaction, systemTag, result);
    }
    HRESULT OnAuditTrailEvent(BSTR systemTag, BSTR event) override
    {
        return Call(&Interface::OnAuditTrailEvent, systemTag, event);
    }
    HRESULT OnEndTransaction(BSTR systemTag, VARIANT_BOOL* result) override
    {
        return Call(&Interface::OnEndTransaction, systemTag, result);
    }
};

// The method has the same name and parameters as OnScanResponse of IDtmEvents. Only the interface
// tells them apart, so the target must implement this one as well to receive the call.
class ScanIdentificationEventsProxy final : public Proxy<IScanIdentificationEvents>
{
    using Proxy::Proxy;
    HRESULT OnScanResponse(BSTR scanId, BSTR response) override
    {
        return Call(&Interface::OnScanResponse, scanId, response);
    }
};

class ExplorerEventsProxy final : public Proxy<IExplorerEvents>
{
    using Proxy::Proxy;
    HRESULT OnExplorerEvent1(BSTR first, BSTR second) override
    {
        return Call(&Interface::OnExplorerEvent1, first, second);
    }
    // Has no arguments, unlike its neighbours, and is forwarded so that the target determines the
    // return code.
    HRESULT Reserved8() override { return Call(&Interface::Reserved8); }
    HRESULT OnExplorerEvent3(BSTR first, BSTR second) override
    {
        return Call(&Interface::OnExplorerEvent3, first, second);
    }
    HRESULT OnExplorerEvent4(BSTR first, BSTR second) override
    {
        return Call(&Interface::OnExplorerEvent4, first, second);
    }
};

class FdtActiveXProxy final : public Proxy<IFdtActiveX>
{
    using Proxy::Proxy;
    HRESULT OpenActiveXControlRequest(BSTR systemTag, BSTR functionCall, VARIANT_BOOL* result) override
    {
        return Call(&Interface::OpenActiveXControlRequest, systemTag, functionCall, result);
    }
    // Identifies the control by invokeId, although OpenActiveXControlRequest neither takes nor
    // returns one. The control receives its id in Init of IDtmActiveXControl.
    HRESULT CloseActiveXControlRequest(BSTR invokeId, VARIANT_BOOL* result) override
    {
        return Call(&Interface::CloseActiveXControlRequest, invokeId, result);
    }
};

class FdtDialogProxy final : public Proxy<IFdtDialog>
{
    using Proxy::Proxy;
    // The call has to bring back the user's answer, so it cannot usefully return before the dialog
    // is closed. The caller frees the answer.
    HRESULT UserDialog(BSTR systemTag, BSTR message, BSTR* answer) override
    {
        return Call(&Interface::UserDialog, systemTag, message, answer);
    }
};

class FdtTopologyProxy final : public Proxy<IFdtTopology>
{
    using Proxy::Proxy;
    HRESULT GetChildren(BSTR systemTag, BSTR channelPath, BSTR* children) override
    {
        return Call(&Interface::GetChildren, systemTag, channelPath, children);
    }
    // Returns a string, while DeleteChild returns a VARIANT_BOOL. The result pointers of the two
    // methods are therefore not interchangeable, although their inputs look the same.
    HRESULT CreateChild(BSTR child, BSTR channelPath, BSTR* result) override
    {
        return Call(&Interface::CreateChild, child, channelPath, result);
    }
    HRESULT DeleteChild(BSTR child, BSTR channelPath, VARIANT_BOOL* result) override
    {
        return Call(&Interface::DeleteChild, child, channelPath, result);
    }
    HRESULT Reserved10() override { return Call(&Interface::Reserved10); }
    // Hands out an IUnknown, so the caller must query it for IDtm or another interface and release
    // its references. ReleaseDtm is the counterpart for the frame application and takes the same
    // system tag instead of the pointer.
    HRESULT GetDtm(BSTR systemTag, IUnknown** dtm) override { return Call(&Interface::GetDtm, systemTag, dtm); }
    HRESULT Reserved12() override { return Call(&Interface::Reserved12); }
    HRESULT Reserved13() override { return Call(&Interface::Reserved13); }
    HRESULT ReleaseDtm(BSTR systemTag, VARIANT_BOOL* result) override
    {
        return Call(&Interface::ReleaseDtm, systemTag, result);
    }
};

// The order of the list does not have to follow the order of the classes, but each class has to be
// declared above it. A class that is removed must be removed here too, or the file no longer
// compiles.
const ProxyRegistration<FdtContainerProxy, DtmEventsProxy, DtmEvents2Proxy, DtmAuditTrailEventsProxy,
                        ScanIdentificationEventsProxy, ExplorerEventsProxy, FdtActiveXProxy, FdtDialogProxy,
                        FdtTopologyProxy>
    proxies;

} // namespace
