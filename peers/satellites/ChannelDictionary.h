// The channels of a DTM, in the order in which they were added.
#pragma once

#include "fdt/IChannelDictionary.h"
#include "fdt/IEditableChannelDictionary.h"
#include "platform/ComObject.h"

#include <vector>

class ChannelDictionary final : public ComObject<IChannelDictionary, IEditableChannelDictionary>
{
    // `key` is the channel's id or index. Indexes start at 1.
    HRESULT GetItem(const VARIANT* key, IFdtChannel** channel) override;
    HRESULT GetCount(std::int32_t* count) override;
    HRESULT Add(BSTR channelId, IUnknown* channel) override;

    struct ChannelEntry
    {
        Text id;
        ComPtr<IFdtChannel> channel;
    };
    std::vector<ChannelEntry> m_items;
};
