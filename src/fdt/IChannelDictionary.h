// The list of a DTM's channels. The DTM fills the dictionary through IEditableChannelDictionary and passes it to the
// frame.
#pragma once

#include "fdt/IFdtChannel.h"

#include "platform/Unknown.h"
#include "platform/Variant.h"

// The class that implements IChannelDictionary and IEditableChannelDictionary.
inline constexpr GUID CLSID_ChannelDictionary = u"1F876E6A-6836-4A46-A725-71C7CC9E8772"_guid;

struct IChannelDictionary : IDispatch
{
    static constexpr GUID iid = u"E4F31A10-45BF-11D4-BBB3-0060080993FF"_guid;

    // `key` contains either the id of the channel as a string, or its 1-based position as a VT_I4.
    virtual HRESULT GetItem(const VARIANT* key, IFdtChannel** channel) = 0;
    virtual HRESULT GetCount(std::int32_t* count) = 0;

protected:
    ~IChannelDictionary() = default;
};
