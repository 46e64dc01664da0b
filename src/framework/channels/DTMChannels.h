// Creates the channels of a DTM and stores them by id in a dictionary.
#pragma once

#include "fdt/IChannelDictionary.h"
#include "framework/base/RegisteredInterface.h"
#include "framework/channels/Channel.h"

#include <filesystem>
#include <vector>

class DTMChannels
{
public:
    // Creates the dictionary. If its COM class is not registered yet, first registers the required libraries, which can
    // be in the system folder or in `libraryFolder`. Throws CBaseException on failure.
    void CreateChannelDictionary(const std::filesystem::path& libraryFolder);

    // Releases the channels. The frame application may still hold references to them, so this function also detaches
    // them from the DTM.
    void ReleaseChannels();

    // Returns null if there is no dictionary. Use the pointer only on the calling thread.
    ComPtr<IChannelDictionary> GetChannelDictionary() const { return m_channelDictionary.Get(); }

    ComPtr<IFdtChannel> CreateChannel(std::uint32_t features, CDTMBase& owner, IJobHandlerBase* jobHandler,
                                      CChannelCallbackBase* callback, const std::uint32_t* channelNumber);
    void AddChannel(const ComPtr<IUnknown>& channel, std::u16string_view channelId) const;

    // Throws CBaseException (ChannelNotFound) if the dictionary does not contain the channel.
    ComPtr<IFdtChannel> FindChannelByName(std::u16string_view channelId) const;

private:
    CRegisteredInterface<IChannelDictionary> m_channelDictionary;

    // All channels that CreateChannel() has created, so that ReleaseChannels() can detach them.
    std::vector<ComPtr<CChannel>> m_channels;
};
