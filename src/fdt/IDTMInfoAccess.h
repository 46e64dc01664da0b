// Some third-party DTMs implement this interface. Controls use it to get translated texts and the DTM's state. For
// other DTMs, controls use IDTMBaseServices.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IDTMInfoAccess : IDispatch
{
    static constexpr GUID iid = u"6563A3BC-9DCE-4D6C-8435-B9C4932192A7"_guid;

    virtual HRESULT Reserved7() { return E_NOTIMPL; }
    virtual HRESULT Reserved8() { return E_NOTIMPL; }
    virtual HRESULT Reserved9() { return E_NOTIMPL; }
    virtual HRESULT GetTranslatedText(BSTR key, BSTR* text) = 0;
    virtual HRESULT Reserved11() { return E_NOTIMPL; }
    virtual HRESULT Reserved12() { return E_NOTIMPL; }
    virtual HRESULT Reserved13() { return E_NOTIMPL; }
    virtual HRESULT GetDtmStatus(BSTR* status) = 0;

protected:
    ~IDTMInfoAccess() = default;
};
