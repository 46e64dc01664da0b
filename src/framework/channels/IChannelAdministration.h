// Creates the channels of a DTM and gives access to them.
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

    // `features` is a combination of CChannel::Feature flags. The channel passes `number` to the job handler with each
    // request. `number` must remain valid until the DTM releases its channels.
    virtual ComPtr<IFdtChannel> CreateChannel(std::uint32_t features, CDTMBase* owner, IJobHandlerBase* jobHandler,
                                              CChannelCallbackBase* callback, std::uint32_t* number) = 0;

    virtual ComPtr<IChannelDictionary> GetChannelDictionary() const = 0;

    // Calls IEditableChannelDictionary::Slot8. The effect depends on the dictionary's class.
    virtual void CallDictionarySlot8() = 0;

protected:
    ~IChannelAdministration() = default;
};
