// Creates the channels of a DTM and stores them by id in a dictionary.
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

    // `features` is a combination of CChannel::Feature flags. The channel keeps the `channelNumber` pointer, so the
    // number must exist until the DTM has released the channel. Call AddChannel() to put the channel into the
    // dictionary.
    virtual ComPtr<IFdtChannel> CreateChannel(std::uint32_t features, CDTMBase* owner, IJobHandlerBase* jobHandler,
                                              CChannelCallbackBase* callback, std::uint32_t* channelNumber) = 0;

    virtual ComPtr<IChannelDictionary> GetChannelDictionary() const = 0;

    // Calls IEditableChannelDictionary::UnnamedMethod8(), whose purpose is unknown. This program never calls
    // CallUnnamedDictionaryMethod(), but the function is part of the interface.
    virtual void CallUnnamedDictionaryMethod() = 0;

protected:
    ~IChannelAdministration() = default;
};
