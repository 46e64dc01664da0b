// The functions that a DTM uses to manage its channels. CDTMBase implements them with DTMChannels.
#pragma once

#include "fdt/IChannelDictionary.h"
#include "platform/ComPtr.h"

class CChannelCallbackBase;
class CDTMBase;
class IJobHandlerBase;

class IChannelAdministration
{
public:
    // Create the channel with CreateChannel() first.
    virtual void AddChannel(const ComPtr<IUnknown>& channel, std::u16string_view channelId) = 0;

    // `features` is a combination of CChannel::Feature flags. `channelNumber` must stay valid until the DTM releases
    // the channel.
    virtual ComPtr<IFdtChannel> CreateChannel(std::uint32_t features, CDTMBase* owner, IJobHandlerBase* jobHandler,
                                              CChannelCallbackBase* callback, std::uint32_t* channelNumber) = 0;

    virtual ComPtr<IChannelDictionary> GetChannelDictionary() const = 0;

    // Calls the channel dictionary's UnnamedMethod8(), whose purpose is unknown. This function is part of the
    // interface, but this program does not use it.
    virtual void CallUnnamedDictionaryMethod() = 0;

protected:
    ~IChannelAdministration() = default;
};
