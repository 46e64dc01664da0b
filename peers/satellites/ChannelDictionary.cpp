/*
 * Keeps channels in a list and finds them by id or by position. Add does not check for duplicate
 * ids, and a lookup by id returns the first match.
 */
#include "peers/satellites/ChannelDictionary.h"

#include <algorithm>

HRESULT ChannelDictionary::GetItem(const VARIANT* key, IFdtChannel** channel)
{
    if (!key || !channel) return E_POINTER;
    *channel = nullptr;
    auto item = m_items.end();
    if (key->vt == VT_BSTR) item = std::ranges::find(m_items, View(key->bstr), &ChannelEntry::id);
    // Index 1 maps to the first element, and 0, negative or too large values end in E_INVALIDARG,
    // as do other variant types.
    if (key->vt == VT_I4 && key->i4 >= 1 && static_cast<std::size_t>(key->i4) <= m_items.size())
        item = m_items.begin() + (key->i4 - 1);
    if (item == m_items.end()) return E_INVALIDARG;
    *channel = ComPtr(item->channel).Detach();
    return S_OK;
}

HRESULT ChannelDictionary::GetCount(std::int32_t* count)
{
    if (!count) return E_POINTER;
    *count = static_cast<std::int32_t>(m_items.size());
    return S_OK;
}

HRESULT ChannelDictionary::Add(BSTR channelId, IUnknown* channel)
try {
    // The object is stored only if it offers IFdtChannel.
    ComPtr<IFdtChannel> item = ComPtr<IUnknown>(channel).As<IFdtChannel>();
    if (!item) return E_INVALIDARG;
    m_items.push_back({ToText(channelId), std::move(item)});
    return S_OK;
} catch (...) {
    return ResultOfCurrentException();
}
