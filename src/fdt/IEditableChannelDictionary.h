// A DTM uses this interface to add channels to its own channel dictionary.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IEditableChannelDictionary : IDispatch
{
    static constexpr GUID iid = u"230EF792-64B5-4769-8777-704D4C9E8265"_guid;

    virtual HRESULT Add(BSTR channelId, IUnknown* channel) = 0;
    virtual HRESULT UnnamedMethod8() { return E_NOTIMPL; } // Its purpose is unknown.

protected:
    ~IEditableChannelDictionary() = default;
};
