// Creates the channels of a DTM and stores them in a dictionary, with the channel id as the key. The dictionary is a
// COM object. Its class is not part of the DTM, but of two separate libraries, which are called satellite libraries.
#pragma once

#include "fdt/IChannelDictionary.h"
#include "framework/base/RegisteredInterface.h"
#include "framework/channels/Channel.h"

#include <filesystem>
#include <vector>

class DTMChannels
{
public:
    // Creates an empty dictionary. If its class has not been registered yet, first registers the satellite libraries
    // from the system folder or from `libraryFolder`. Throws CBaseException (ComObjectNotCreated) on failure.
    void CreateChannelDictionary(const std::filesystem::path& libraryFolder);

    // Releases the dictionary and all channels. Also detaches the channels from the DTM, because other objects may keep
    // them alive.
    void ReleaseChannels();

    // Returns a pointer for the calling thread, or null if there is no dictionary.
    ComPtr<IChannelDictionary> GetChannelDictionary() const { return m_dictionary.Get(); }

    ComPtr<IFdtChannel> CreateChannel(std::uint32_t features, CDTMBase& owner, IJobHandlerBase* jobHandler,
                                      CChannelCallbackBase* callback, const std::uint32_t* channelNumber);
    void AddChannel(const ComPtr<IUnknown>& channel, std::u16string_view channelId) const;

    // Throws CBaseException (ChannelNotFound) if the dictionary does not contain the channel.
    ComPtr<IFdtChannel> FindChannelByName(std::u16string_view channelId) const;

private:
    CRegisteredInterface<IChannelDictionary> m_dictionary;
    std::vector<ComPtr<CChannel>> m_channels; // All channels that CreateChannel has returned.
};
