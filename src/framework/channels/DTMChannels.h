// Creates the channels of a DTM and stores them in a dictionary, with the channel id as the key. The dictionary's class
// is implemented in separate satellite libraries.
#pragma once

#include "fdt/IChannelDictionary.h"
#include "framework/base/RegisteredInterface.h"
#include "framework/channels/Channel.h"

#include <filesystem>
#include <vector>

class DTMChannels
{
public:
    // If the dictionary's class is not registered yet, first registers the satellite libraries, which are in the system
    // folder or in `libraryFolder`. Throws CBaseException (ComObjectNotCreated) on failure.
    void CreateDictionary(const std::filesystem::path& libraryFolder);

    // Releases the dictionary and detaches all channels, because other objects may still have references to them.
    void Release();

    // Returns a pointer for the calling thread, or null if there is no dictionary.
    ComPtr<IChannelDictionary> GetDictionary() const { return m_dictionary.Get(); }

    ComPtr<IFdtChannel> CreateChannel(std::uint32_t features, CDTMBase& owner, IJobHandlerBase* jobHandler,
                                      CChannelCallbackBase* callback, const std::uint32_t* number);
    void AddChannel(const ComPtr<IUnknown>& channel, std::u16string_view channelId) const;

    // Throws CBaseException (ChannelNotFound).
    ComPtr<IFdtChannel> FindChannelByName(std::u16string_view channelId) const;

private:
    CRegisteredInterface<IChannelDictionary> m_dictionary;
    std::vector<ComPtr<CChannel>> m_channels; // All channels that CreateChannel has returned.
};
