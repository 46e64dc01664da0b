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

    // Creates a channel, which must then be added with AddChannel. `features` is a combination of CChannel::Feature
    // flags. The channel passes `channelNumber` to the job handler with each request, so the pointer must remain valid
    // until the DTM releases its channels.
    virtual ComPtr<IFdtChannel> CreateChannel(std::uint32_t features, CDTMBase* owner, IJobHandlerBase* jobHandler,
                                              CChannelCallbackBase* callback, std::uint32_t* channelNumber) = 0;

    virtual ComPtr<IChannelDictionary> GetChannelDictionary() const = 0;

    // Calls IEditableChannelDictionary::UnnamedMethod8. The effect of this method depends on the class of the
    // dictionary.
    virtual void CallUnnamedDictionaryMethod() = 0;

protected:
    ~IChannelAdministration() = default;
};
