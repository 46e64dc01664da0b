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

    // Creates a channel. Call AddChannel() to add it to the dictionary.
    //
    // `features` is a combination of CChannel::Feature flags. The job handler receives `channelNumber` with each
    // request, so the pointer must stay valid until the DTM releases its channels.
    virtual ComPtr<IFdtChannel> CreateChannel(std::uint32_t features, CDTMBase* owner, IJobHandlerBase* jobHandler,
                                              CChannelCallbackBase* callback, std::uint32_t* channelNumber) = 0;

    virtual ComPtr<IChannelDictionary> GetChannelDictionary() const = 0;

    // Calls IEditableChannelDictionary::UnnamedMethod8(), whose purpose is unknown.
    virtual void CallUnnamedDictionaryMethod() = 0;

protected:
    ~IChannelAdministration() = default;
};
