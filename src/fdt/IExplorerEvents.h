// DTMs use this interface to send events to the frame application's explorer view.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IExplorerEvents : IDispatch
{
    static constexpr GUID iid = u"2357691C-E69A-4E0A-A8AA-EB7F1D080CEF"_guid;

    // Do not change the order of these methods, because existing frame applications rely on it.
    virtual HRESULT OnExplorerEvent1(BSTR first, BSTR second) = 0;
    virtual HRESULT Reserved8() { return E_NOTIMPL; }
    virtual HRESULT OnExplorerEvent3(BSTR first, BSTR second) = 0;
    virtual HRESULT OnExplorerEvent4(BSTR first, BSTR second) = 0;

protected:
    ~IExplorerEvents() = default;
};
