// The COM object of the multiplexer DTM, which frames create as "Tavrel.DTMCore".
#pragma once

#include "core/DTMCoreImpl.h"
#include "fdt/IDTMCore.h"
#include "fdt/IFdtCommunicationEvents.h"
#include "fdt/ITavrelAccess.h"
#include "framework/DTMObject.h"

class CDTMCore final : public DTMObject<CDTMCoreImpl, IDTMCore, IFdtCommunicationEvents, ITavrelAccess>
{
private:
    // The answers of the parent come to objects of their own, one for each connection.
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

    // Not offered yet.
    HRESULT SetDTMShortAddress(std::int16_t, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT GetDTMShortAddress(std::int16_t*, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT IsPrivateDialogEnabled(VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT ReadEventLog(std::uint8_t, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT ResetMuxDevice(VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT IsReadEventLogSupported(VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT IsMuxKX10(VARIANT_BOOL*) override { return E_NOTIMPL; }
};
