#include "framework/channels/DTMChannels.h"

#include "fdt/IChannelConfiguration.h"
#include "fdt/IEditableChannelDictionary.h"
#include "framework/base/BaseException.h"
#include "platform/ClassRegistry.h"
#include "platform/Library.h"

#include <utility>

namespace {

constexpr std::u16string_view c_satellites[] = {u"TroskSatellite_01.dll", u"TroskSatellite_02.dll"};

ComPtr<IChannelDictionary> MakeDictionary()
try {
    return ClassRegistry::Create(CLSID_ChannelDictionary).As<IChannelDictionary>();
} catch (const ComError&) {
    return nullptr;
}

HRESULT RegisterSatellite(std::u16string_view name, const std::filesystem::path& folder)
try {
    return RegisterLibrary(name, folder);
} catch (...) {
    ReportException({});
    return E_FAIL;
}

} // namespace

void DTMChannels::CreateDictionary(const std::filesystem::path& libraryFolder)
{
    ComPtr<IChannelDictionary> dictionary = MakeDictionary();
    if (!dictionary && !libraryFolder.empty()) {
        for (const std::u16string_view name : c_satellites) {
            if (Failed(RegisterSatellite(name, libraryFolder)))
                throw CBaseException(u"CDTMBaseImpl::SelfRegistration", BaseErrorCode::ComObjectNotCreated);
        }
        dictionary = MakeDictionary();
    }
    if (!dictionary)
        throw CBaseException(u"CDTMBaseImpl::Initialize", BaseErrorCode::ComObjectNotCreated, u"CChannelDictionary");
    m_dictionary = CRegisteredInterface(dictionary.Get());
}

void DTMChannels::Release()
{
    m_dictionary = {};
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
    const auto dictionary = GetDictionary().As<IEditableChannelDictionary>();
    if (!dictionary) return;
    const Bstr id(channelId);
    if (const auto configuration = channel.As<IChannelConfiguration>()) configuration->SetChannelId(id.Get());
    dictionary->Add(id.Get(), channel.Get());
}

ComPtr<IFdtChannel> DTMChannels::FindChannelByName(std::u16string_view channelId) const
{
    ComPtr<IFdtChannel> channel;
    const HRESULT result = GetDictionary()->GetItem(&Variant(channelId).Get(), channel.Out());
    if (Succeeded(result) && channel) return channel;
    throw CBaseException(u" CDTMBaseImpl::FindChannelByName", BaseErrorCode::ChannelNotFound);
}
