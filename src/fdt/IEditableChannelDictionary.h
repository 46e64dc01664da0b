// Adds channels to a channel dictionary. Only the DTM that owns the dictionary uses this interface.
#pragma once

#include "platform/Unknown.h"
#include "platform/Variant.h"

struct IEditableChannelDictionary : IDispatch
{
    static constexpr GUID iid = u"230EF792-64B5-4769-8777-704D4C9E8265"_guid;

    virtual HRESULT Add(BSTR channelId, IUnknown* channel) = 0;
    virtual HRESULT Slot8() { return E_NOTIMPL; } // What this method does depends on the dictionary.

protected:
    ~IEditableChannelDictionary() = default;
};
