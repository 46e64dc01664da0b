#include "framework/channels/DTMChannels.h"

#include "fdt/IChannelConfiguration.h"
#include "fdt/IEditableChannelDictionary.h"
#include "framework/base/BaseException.h"
#include "platform/ClassRegistry.h"
#include "platform/Library.h"

#include <utility>

namespace {

constexpr std::u16string_view c_satelliteLibraries[] = {u"TroskSatellite_01.dll", u"TroskSatellite_02.dll"};

ComPtr<IChannelDictionary> TryCreateDictionary()
try {
    return ClassRegistry::Create(CLSID_ChannelDictionary).As<IChannelDictionary>();
} catch (const ComError&) {
    return nullptr;
}

HRESULT RegisterSatelliteLibrary(std::u16string_view name, const std::filesystem::path& folder)
try {
    return RegisterLibrary(name, folder);
} catch (...) {
    LogException({});
    return E_FAIL;
}

} // namespace

void DTMChannels::CreateChannelDictionary(const std::filesystem::path& libraryFolder)
{
    ComPtr<IChannelDictionary> dictionary = TryCreateDictionary();
    if (!dictionary && !libraryFolder.empty()) {
        for (const std::u16string_view name : c_satelliteLibraries) {
            if (Failed(RegisterSatelliteLibrary(name, libraryFolder)))
                throw CBaseException(u"CDTMBaseImpl::SelfRegistration", BaseErrorCode::ComObjectNotCreated);
        }
        dictionary = TryCreateDictionary();
    }
    if (!dictionary)
        throw CBaseException(u"CDTMBaseImpl::Initialize", BaseErrorCode::ComObjectNotCreated, u"CChannelDictionary");
    m_channelDictionary = CRegisteredInterface(dictionary.Get());
}

void DTMChannels::ReleaseChannels()
{
    m_channelDictionary = {};
    for (const ComPtr<CChannel>& channel : std::exchange(m_channels, {}))
        channel->Detach();
}

ComPtr<IFdtChannel> DTMChannels::CreateChannel(std::uint32_t features, CDTMBase& owner, IJobHandlerBase* jobHandler,
                                               CChannelCallbackBase* callback, const std::uint32_t* channelNumber)
{
    m_channels.push_back(MakeObject<CChannel>(features, owner, jobHandler, callback, channelNumber));
    return m_channels.back();
}

void DTMChannels::AddChannel(const ComPtr<IUnknown>& channel, std::u16string_view channelId) const
{
    const auto dictionary = GetChannelDictionary().As<IEditableChannelDictionary>();
    if (!dictionary) return;
    const Bstr id(channelId);
    if (const auto configuration = channel.As<IChannelConfiguration>()) configuration->SetChannelId(id.Get());
    dictionary->Add(id.Get(), channel.Get());
}

ComPtr<IFdtChannel> DTMChannels::FindChannelByName(std::u16string_view channelId) const
{
    ComPtr<IFdtChannel> channel;
    const HRESULT result = GetChannelDictionary()->GetItem(&Variant(channelId).Get(), channel.Out());
    if (Succeeded(result) && channel) return channel;
    throw CBaseException(u" CDTMBaseImpl::FindChannelByName", BaseErrorCode::ChannelNotFound);
}
