// The COM object of the multiplexer DTM. The frame application creates it with the ProgID "Tavrel.DTMCore".
#pragma once

#include "core/DTMCoreImpl.h"
#include "fdt/IDTMCore.h"
#include "fdt/IDtmDocumentation.h"
#include "fdt/IFdtCommunicationEvents.h"
#include "fdt/IMethodInteraction.h"
#include "fdt/IParameterAccess.h"
#include "fdt/ITavrelAccess.h"
#include "fdt/ITavrelAccess2.h"
#include "fdt/IUserInteraction.h"
#include "framework/DTMObject.h"

class CDTMCore final
    : public DTMObject<CDTMCoreImpl, IDTMCore, IDtmDocumentation, IFdtCommunicationEvents, IParameterAccess,
                       IMethodInteraction, IUserInteraction, ITavrelAccess, ITavrelAccess2>
{
private:
    // Never called, because each connection has its own receiver for the parent DTM's events.
    HRESULT OnAbort(BSTR) override { return S_OK; }
    HRESULT OnConnectResponse(BSTR, BSTR) override { return S_OK; }
    HRESULT OnDisconnectResponse(BSTR, BSTR) override { return S_OK; }
    HRESULT OnTransactionResponse(BSTR, BSTR) override { return S_OK; }

    HRESULT OpenOnlineHelp(BSTR helpContext) override { return GetDtm()._OpenOnlineHelp(helpContext); }
    HRESULT GetCachedInstrumentList(BSTR* instrumentList) override
    {
        return GetDtm()._GetCachedInstrumentList(instrumentList);
    }
    HRESULT RefreshInstrumentList(VARIANT_BOOL* result) override { return GetDtm()._RefreshInstrumentList(result); }
    HRESULT CancelRefreshInstrumentList(VARIANT_BOOL* result) override
    {
        return GetDtm()._CancelRefreshInstrumentList(result);
    }

    HRESULT SetDTMShortAddress(std::int16_t address, VARIANT_BOOL* result) override
    {
        return GetDtm()._SetDTMShortAddress(address, result);
    }
    HRESULT GetDTMShortAddress(std::int16_t* address, VARIANT_BOOL* result) override
    {
        return GetDtm()._GetDTMShortAddress(address, result);
    }
    HRESULT IsPrivateDialogEnabled(VARIANT_BOOL* enabled) override { return GetDtm()._IsPrivateDialogEnabled(enabled); }
    HRESULT ReadEventLog(std::uint8_t acknowledgedEvent, VARIANT_BOOL* result) override
    {
        return GetDtm()._ReadEventLog(acknowledgedEvent, result);
    }
    HRESULT ResetMuxDevice(VARIANT_BOOL* result) override { return GetDtm()._ResetMuxDevice(result); }
    HRESULT IsReadEventLogSupported(VARIANT_BOOL*) override { return E_NOTIMPL; } // Replaced by GetEventLogPageType.
    HRESULT IsMuxKX10(VARIANT_BOOL*) override { return E_NOTIMPL; }

    HRESULT GetDeviceType(BSTR* deviceType) override { return GetDtm()._GetDeviceType(deviceType); }
    HRESULT GetDTMShortAddressRange(std::int16_t* lowest, std::int16_t* highest) override
    {
        return GetDtm()._GetDTMShortAddressRange(lowest, highest);
    }
    HRESULT GetEventLogPageType(std::uint32_t* pageType) override { return GetDtm()._GetEventLogPageType(pageType); }

    HRESULT GetLayoutDescription(BSTR progId, std::int32_t store, BSTR* layout) override
    {
        return GetDtm()._GetLayoutDescription(progId, store, layout);
    }
    HRESULT GetViewDataEx(BSTR progId, std::int32_t store, std::int32_t viewId, BSTR* viewData) override
    {
        return GetDtm()._GetViewDataEx(progId, store, viewId, viewData);
    }
    HRESULT GetViewData(std::int32_t store, BSTR listOfControls, BSTR* viewData) override
    {
        return GetDtm()._GetViewData(store, listOfControls, viewData);
    }
    HRESULT GetParameterDescription(std::int32_t store, std::int32_t parameterId, std::int32_t* descriptionType,
                                    BSTR* controlData) override
    {
        return GetDtm()._GetParameterDescription(store, parameterId, descriptionType, controlData);
    }
    HRESULT SetEngineeringValue(std::int32_t store, std::int32_t parameterId, BSTR value, BSTR* error) override
    {
        return GetDtm()._SetEngineeringValue(store, parameterId, value, error);
    }
    HRESULT QueueParameterRequest(std::int32_t store, BSTR requester, std::int32_t parameterId, BSTR, BSTR) override
    {
        return GetDtm()._QueueParameterRequest(store, requester, parameterId);
    }
    HRESULT FlushEditRequests(BSTR requester, VARIANT_BOOL allRequesters, VARIANT_BOOL* result) override
    {
        return GetDtm()._FlushEditRequests(EditRequestKind::ReadParameter, requester, allRequesters, result);
    }
    HRESULT FlushWriteEditRequests(BSTR requester, VARIANT_BOOL allRequesters, VARIANT_BOOL* result) override
    {
        return GetDtm()._FlushEditRequests(EditRequestKind::WriteParameter, requester, allRequesters, result);
    }
    HRESULT ManageEditSession(std::int32_t store, std::int32_t requestKind, BSTR argument,
                              VARIANT_BOOL* result) override
    {
        return GetDtm()._ManageEditSession(store, requestKind, argument, result);
    }
    HRESULT GetFunctionId(BSTR functionCall, std::int32_t* storeId) override
    {
        return GetDtm()._GetFunctionId(functionCall, storeId);
    }
    HRESULT GetViewLayoutDescription(BSTR progId, std::int32_t store, std::int32_t viewId, BSTR* layout) override
    {
        return GetDtm()._GetViewLayoutDescription(progId, store, viewId, layout);
    }

    HRESULT StartMethod(BSTR progId, BSTR method, VARIANT_BOOL* result) override
    {
        return GetDtm()._StartMethod(progId, method, result);
    }
    HRESULT AbortMethod(BSTR, VARIANT_BOOL* result) override { return GetDtm()._AbortMethod(result); }
    HRESULT SetMethodResponse(BSTR page, VARIANT_BOOL* result) override
    {
        return GetDtm()._SetMethodResponse(page, result);
    }

    HRESULT ShowMessage(FdtMessageType type, BSTR title, BSTR text) override
    {
        return GetDtm()._ShowMessage(type, title, text);
    }
    HRESULT ShowDialog(FdtMessageType type, BSTR title, BSTR text, FdtMessageButtons buttons,
                       FdtMessageButton defaultButton, FdtPressedButton* answer) override
    {
        return GetDtm()._ShowDialog(type, title, text, buttons, defaultButton, answer);
    }

    HRESULT GetDocumentation(BSTR functionCall, BSTR* documentation) override
    {
        return GetDtm()._GetDocumentation(functionCall, documentation);
    }
};
