/*
 * Connects the components of a DTM with each other at start-up and cuts them off from the frame
 * application at the end. A count of initialized DTMs decides how long the shared XML schemas and
 * translated texts live: the Terminate() call that brings it to 0 clears them. Initialize() raises
 * the count before the first step that can fail, so its error path through Terminate() lowers it
 * again and the two stay balanced.
 */
#include "framework/DTMBaseImpl.h"

#include "framework/base/LanguageSupport.h"
#include "framework/base/Logger.h"
#include "framework/base/XMLLoader.h"

namespace {

// Guards g_dtmCount.
std::mutex g_mutex;
std::uint32_t g_dtmCount = 0;

void IncrementDtmCount()
{
    const std::scoped_lock lock(g_mutex);
    ++g_dtmCount;
}

// Returns false and leaves the count alone if it is already 0, which would otherwise wrap around.
// With two DTMs, the first call goes from 2 to 1 and keeps the shared data; the second reaches 0
// and clears it.
bool DecrementDtmCount()
{
    const std::scoped_lock lock(g_mutex);
    if (g_dtmCount == 0) return false;
    if (--g_dtmCount == 0) {
        // Keep the lock so that no new DTM loads these schemas and texts while they are being deleted.
        GetXMLLoader().Reset();
        GetLanguageSupport().Clear();
    }
    return true;
}

} // namespace

void CDTMBaseImpl::Initialize(const std::filesystem::path& libraryFolder, IUnknown& self, IParameterDocumentOwner& dtm)
{
    IncrementDtmCount();
    try {
        channels.CreateChannelDictionary(libraryFolder);
        persistence.SetCallbacks(status, notification, frameServices, m_callback, deviceType);
        linkedDTMs.SetContainerServices(frameServices);
        parameters.Initialize(&dtm);
        functions.Initialize(status, notification, userInterfaces, m_callback);
        userInterfaces.Initialize(frameServices, notification);
        m_onlineStateObserver.Initialize(self, status.GetStateMachine().GetStateTracker(), frameServices, status,
                                         userInterfaces);
    } catch (...) {
        // Any of the steps above may have failed, so Terminate() has to cope with components that
        // have not been initialized yet.
        Terminate();
        throw;
    }
}

void CDTMBaseImpl::Terminate()
{
    userInterfaces.Terminate(); // Stop the user interfaces first, because their threads use the other components.

    constexpr auto here = u"CDTMBaseImpl::Terminate";
    const Text tag = status.GetTag();
    GetLogger().Log(LogLevel::LibraryTrace, tag, here, {});
    m_onlineStateObserver.Terminate();
    frame.SetContainer(nullptr);
    frame.SetCommunication(nullptr);
    status.GetStateMachine().GetStateTracker().RemoveAllObservers();
    if (!DecrementDtmCount())
        GetLogger().Log(LogLevel::Warning, tag, here, u"Imbalance between Initialize and Terminate detected!");
    if (FrameServices::GetUnreleasedLookupCount() != 0)
        GetLogger().Log(LogLevel::Warning, tag, here,
                        u"Imbalance between GetDTMForSystemTag and ReleaseDTMForSystemTag detected!");
    channels.ReleaseChannels();
}

void CDTMBaseImpl::SetUserInfo(std::u16string_view xml)
try {
    userInfo.LoadFromXML(xml);
} catch (...) {
    RethrowException(u"CDTMBaseImpl::SetUserInfo");
}

void CDTMBaseImpl::SetDeviceType(const CDeviceType& type)
{
    GetLogger().Log(LogLevel::LibraryTrace, status.GetTag(), u"CDTMBaseImpl::SetDeviceType", {});
    deviceType = type;
}
