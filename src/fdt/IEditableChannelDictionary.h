// The side of the channel dictionary that only the DTM uses, to fill it.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IEditableChannelDictionary : IDispatch
{
    static constexpr GUID iid = u"230EF792-64B5-4769-8777-704D4C9E8265"_guid;

    virtual HRESULT Add(BSTR channelId, IUnknown* channel) = 0;
    virtual HRESULT Slot8() { return E_NOTIMPL; } // What it does is up to the dictionary.

protected:
    ~IEditableChannelDictionary() = default;
};
