// Controls use this interface to call the multiplexer DTM. Results from the device arrive through IUpdateUI.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct ITavrelAccess : IDispatch
{
    static constexpr GUID iid = u"6B0D3B76-830C-404A-A9D1-FF896C3C397D"_guid;

    virtual HRESULT SetDTMShortAddress(std::int16_t pollingAddress, VARIANT_BOOL* result) = 0;
    virtual HRESULT GetDTMShortAddress(std::int16_t* pollingAddress, VARIANT_BOOL* result) = 0;
    virtual HRESULT OpenOnlineHelp(BSTR helpContext) = 0;
    virtual HRESULT IsPrivateDialogEnabled(VARIANT_BOOL* enabled) = 0;
    virtual HRESULT GetCachedInstrumentList(BSTR* instrumentList) = 0;
    virtual HRESULT RefreshInstrumentList(VARIANT_BOOL* result) = 0;
    virtual HRESULT CancelRefreshInstrumentList(VARIANT_BOOL* result) = 0;

    // Reads the next event. If `eventToAcknowledge` is not 0, acknowledges that event first.
    virtual HRESULT ReadEventLog(std::uint8_t eventToAcknowledge, VARIANT_BOOL* result) = 0;
    virtual HRESULT ResetMuxDevice(VARIANT_BOOL* result) = 0;
    virtual HRESULT IsReadEventLogSupported(VARIANT_BOOL* supported) = 0;
    virtual HRESULT IsMuxKX10(VARIANT_BOOL* isMuxKX10) = 0;

protected:
    ~ITavrelAccess() = default;
};
