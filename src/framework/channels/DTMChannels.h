// The channels of a DTM, by their ids. The dictionary that holds them comes from two satellite libraries.
#pragma once

#include "fdt/IChannelDictionary.h"
#include "framework/base/RegisteredInterface.h"
#include "framework/channels/Channel.h"

#include <filesystem>
#include <vector>

class DTMChannels
{
public:
    // Registers the satellite libraries if the class of the dictionary is missing. They lie in the system folder or in
    // this one. Throws CBaseException 534.
    void CreateDictionary(const std::filesystem::path& libraryFolder);
    // Lets go of dictionary and channels. Whoever still has a channel gets nothing more from it.
    void Release();
    ComPtr<IChannelDictionary> GetDictionary() const { return m_dictionary.Get(); } // For the calling thread.

    ComPtr<IFdtChannel> CreateChannel(std::uint32_t features, CDTMBase& owner, IJobHandlerBase* jobHandler,
                                      CChannelCallbackBase* callback, const std::uint32_t* number);
    void AddChannel(const ComPtr<IUnknown>& channel, std::u16string_view channelId) const;
    ComPtr<IFdtChannel> FindChannelByName(std::u16string_view channelId) const; // Throws CBaseException 582.

private:
    CRegisteredInterface<IChannelDictionary> m_dictionary;
    std::vector<ComPtr<CChannel>> m_channels; // All that were created here.
};
