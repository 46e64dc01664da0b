// The channels of a DTM.
#pragma once

#include "fdt/IChannelDictionary.h"
#include "platform/ComPtr.h"

class CChannelCallbackBase;
class CDTMBase;
class IJobHandlerBase;

class IChannelAdministration
{
public:
    virtual void AddChannel(const ComPtr<IUnknown>& channel, std::u16string_view channelId) = 0;

    // The bits of `features` say what the channel can do. `number` stays the caller's and outlives the channel.
    virtual ComPtr<IFdtChannel> CreateChannel(std::uint32_t features, CDTMBase* owner, IJobHandlerBase* jobHandler,
                                              CChannelCallbackBase* callback, std::uint32_t* number) = 0;

    virtual ComPtr<IChannelDictionary> GetChannelDictionary() const = 0;
    virtual void CallDictionarySlot8() = 0; // What it does is up to the dictionary.

protected:
    ~IChannelAdministration() = default;
};
