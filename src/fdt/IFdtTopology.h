// Implemented by the frame application. A DTM uses this interface to find, create and delete its child DTMs.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IFdtTopology : IDispatch
{
    static constexpr GUID iid = u"036D147A-387B-11D4-86E1-00E0987270B9"_guid;

    virtual HRESULT GetChildren(BSTR systemTag, BSTR channelPath, BSTR* children) = 0;
    virtual HRESULT CreateChild(BSTR child, BSTR channelPath, BSTR* result) = 0;
    virtual HRESULT DeleteChild(BSTR child, BSTR channelPath, VARIANT_BOOL* result) = 0;
    virtual HRESULT Reserved10() { return E_NOTIMPL; }
    virtual HRESULT GetDtm(BSTR systemTag, IUnknown** dtm) = 0; // The caller must release the DTM with ReleaseDtm().
    virtual HRESULT Reserved12() { return E_NOTIMPL; }
    virtual HRESULT Reserved13() { return E_NOTIMPL; }
    virtual HRESULT ReleaseDtm(BSTR systemTag, VARIANT_BOOL* result) = 0;

protected:
    ~IFdtTopology() = default;
};
