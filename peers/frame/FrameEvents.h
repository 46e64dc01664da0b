// The interfaces that DTMs use to call the frame. Logs notifications, and leaves requests to the derived class Frame.
#pragma once

#include "peers/frame/Peer.h"

#include "fdt/IDtmAuditTrailEvents.h"
#include "fdt/IDtmEvents.h"
#include "fdt/IDtmEvents2.h"
#include "fdt/IExplorerEvents.h"
#include "fdt/IFdtActiveX.h"
#include "fdt/IFdtContainer.h"
#include "fdt/IFdtDialog.h"
#include "fdt/IFdtTopology.h"
#include "fdt/IScanIdentificationEvents.h"

#include "platform/ComObject.h"

// IDtmEvents and IScanIdentificationEvents both declare OnScanResponse(). Rename the methods, so that one class can
// implement both.
struct TopologyScanEvents : IDtmEvents
{
    HRESULT OnScanResponse(BSTR reference, BSTR response) final { return OnTopologyScan(reference, response); }
    virtual HRESULT OnTopologyScan(BSTR reference, BSTR response) = 0;

protected:
    ~TopologyScanEvents() = default;
};
struct IdentificationScanEvents : IScanIdentificationEvents
{
    HRESULT OnScanResponse(BSTR reference, BSTR response) final { return OnIdentificationScan(reference, response); }
    virtual HRESULT OnIdentificationScan(BSTR reference, BSTR response) = 0;

protected:
    ~IdentificationScanEvents() = default;
};

class FrameEvents : public ComObject<IFdtContainer, IFdtActiveX, IFdtDialog, IFdtTopology, TopologyScanEvents,
                                     IDtmEvents2, IDtmAuditTrailEvents, IdentificationScanEvents, IExplorerEvents>,
                    public Peer
{
protected:
    using Peer::Peer;

private:
    bool OffersInterface(const GUID& interfaceId) const override { return HasInterface(interfaceId); }

    HRESULT OnApplicationClosed(BSTR invokeId) override { return HandleCall(u"OnApplicationClosed", {invokeId}); }
    HRESULT OnDownloadFinished(BSTR invokeId, VARIANT_BOOL success) override
    {
        return HandleCall(u"OnDownloadFinished", {invokeId, success});
    }
    HRESULT OnErrorMessage(BSTR systemTag, BSTR message) override
    {
        return HandleCall(u"OnErrorMessage", {systemTag, message});
    }
    HRESULT OnFunctionChanged(BSTR systemTag) override { return HandleCall(u"OnFunctionChanged", {systemTag}); }
    HRESULT OnChannelFunctionChanged(BSTR text) override { return HandleCall(u"OnChannelFunctionChanged", {text}); }
    HRESULT OnInvokedFunctionFinished(BSTR invokeId, VARIANT_BOOL success) override
    {
        return HandleCall(u"OnInvokedFunctionFinished", {invokeId, success});
    }
    HRESULT OnNavigation(BSTR text) override { return HandleCall(u"OnNavigation", {text}); }
    HRESULT OnOnlineStateChanged(BSTR systemTag, VARIANT_BOOL online) override
    {
        return HandleCall(u"OnOnlineStateChanged", {systemTag, online});
    }
    HRESULT OnParameterChanged(BSTR systemTag, BSTR text) override
    {
        return HandleCall(u"OnParameterChanged", {systemTag, text});
    }
    HRESULT OnPreparedToRelease(BSTR systemTag) override { return HandleCall(u"OnPreparedToRelease", {systemTag}); }
    HRESULT OnPreparedToReleaseCommunication(BSTR systemTag) override
    {
        return HandleCall(u"OnPreparedToReleaseCommunication", {systemTag});
    }
    HRESULT OnPrint(BSTR systemTag, BSTR functionCall) override
    {
        return HandleCall(u"OnPrint", {systemTag, functionCall});
    }
    HRESULT OnProgress(BSTR systemTag, BSTR title, std::int32_t percent, VARIANT_BOOL show) override
    {
        return HandleCall(u"OnProgress", {systemTag, title, percent, show});
    }
    HRESULT OnTopologyScan(BSTR reference, BSTR response) override
    {
        return HandleCall(u"OnScanResponse", {reference, response});
    }
    HRESULT OnUploadFinished(BSTR invokeId, VARIANT_BOOL success) override
    {
        return HandleCall(u"OnUploadFinished", {invokeId, success});
    }

    HRESULT OnStateTransition(BSTR systemTag, BSTR transition) override
    {
        return HandleCall(u"OnStateTransition", {systemTag, transition});
    }

    HRESULT OnStartTransaction(BSTR systemTag, VARIANT_BOOL* result) override
    {
        return HandleCall(u"OnStartTransaction", {systemTag}, result, [] { return true; });
    }
    HRESULT OnAuditTrailEvent(BSTR systemTag, BSTR event) override
    {
        return HandleCall(u"OnAuditTrailEvent", {systemTag, event});
    }
    HRESULT OnEndTransaction(BSTR systemTag, VARIANT_BOOL* result) override
    {
        return HandleCall(u"OnEndTransaction", {systemTag}, result, [] { return true; });
    }

    HRESULT OnIdentificationScan(BSTR reference, BSTR response) override
    {
        return HandleCall(u"IScanIdentificationEvents::OnScanResponse", {reference, response});
    }

    HRESULT OnExplorerEvent1(BSTR first, BSTR second) override
    {
        return HandleCall(u"IExplorerEvents::Slot7", {first, second});
    }
    HRESULT OnExplorerEvent3(BSTR first, BSTR second) override
    {
        return HandleCall(u"IExplorerEvents::Slot9", {first, second});
    }
    HRESULT OnExplorerEvent4(BSTR first, BSTR second) override
    {
        return HandleCall(u"IExplorerEvents::Slot10", {first, second});
    }
};
