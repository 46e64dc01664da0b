// A collection of the channels of one DTM. The key of a channel is its id, or its index in the order in which the
// channels were added. The first index is 1.
#pragma once

#include "fdt/IChannelDictionary.h"
#include "fdt/IEditableChannelDictionary.h"
#include "platform/ComObject.h"

#include <vector>

class ChannelDictionary final : public ComObject<IChannelDictionary, IEditableChannelDictionary>
{
    HRESULT GetItem(const VARIANT* key, IFdtChannel** channel) override;
    HRESULT GetCount(std::int32_t* count) override;
    HRESULT Add(BSTR channelId, IUnknown* channel) override;

    struct Item
    {
        Text id;
        ComPtr<IFdtChannel> channel;
    };
    std::vector<Item> m_items;
};
