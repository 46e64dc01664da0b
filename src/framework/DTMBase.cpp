#include "framework/DTMBase.h"

#include "fdt/IEditableChannelDictionary.h"
#include "framework/DTMBaseImpl.h"
#include "framework/base/LanguageSupport.h"
#include "framework/base/Logger.h"

// The COM methods of CDTMBase are in DTMBaseLifeCycle.cpp, DTMBaseDocuments.cpp and DTMBaseServices.cpp.

CDTMBase::CDTMBase() : m_impl(std::make_unique<CDTMBaseImpl>(*this)) {}

CDTMBase::~CDTMBase() { GetLogger().Log(LogLevel::LibraryTrace, {}, u"CDTMBase::~CDTMBase", {}); }

bool CDTMBase::Initialize(const std::filesystem::path& libraryFolder, IDtm& self)
{
    m_comObject = &self;
    m_impl->decoupler.Create(*this);
    m_impl->notification.OpenEventQueue(self);
    try {
        Callback_ConfigureLogging();
        m_impl->Initialize(libraryFolder, self, *this);
        m_isInitialized = true;
        // All DTMs in the process share the translated texts, so keep the language that is already selected.
        Text language = GetLanguageSupport().GetLanguage();
        if (language.empty()) language = u"1033"; // English
        ChangeLanguage(language);
    } catch (...) {
        LogException(m_impl->status.GetTag());
    }
    Trace(u"CDTMBase::Initialize");
    return m_isInitialized;
}

void CDTMBase::Terminate()
{
    Trace(u"CDTMBase::Terminate");
    if (m_isInitialized) {
        try {
            m_impl->Terminate();
        } catch (...) {
            LogException(m_impl->status.GetTag());
        }
    }
    m_isInitialized = false;
    m_impl->notification.CloseEventQueue();
    m_impl->decoupler.Close();
}

void CDTMBase::SetFdtVersion(FdtVersion version) { m_impl->status.SetFdtVersion(version); }

void CDTMBase::OnDecoupledMessage(Text invokeId)
{
    const ComPtr<IUnknown> self = GetComObject();
    m_impl->frameServices.CloseActiveXRequest(invokeId, false);
}

void CDTMBase::AsynchronousReleaseDTM()
{
    Trace(u"CDTMBase::AsynchronousReleaseDTM");
    m_impl->notification.SignalPreparedToRelease();
    RunAfterIncomingCalls([this, self = GetComObject()] { Terminate(); });
}

void CDTMBase::WaitUntilFrameNotified(std::chrono::milliseconds timeout) { m_impl->WaitUntilFrameNotified(timeout); }
IDTMStatus& CDTMBase::GetStatus() { return m_impl->status; }
IDTMNotification& CDTMBase::GetNotification() { return m_impl->notification; }
IContainerServices& CDTMBase::GetContainerServices() { return m_impl->frameServices; }
IFdtInterfaceAccess& CDTMBase::GetInterfaceAccess() { return m_impl->frame; }
CUIManager& CDTMBase::GetUIManager() { return m_impl->userInterfaces; }
CFunctionManager& CDTMBase::GetFunctionManager() { return m_impl->functions; }
CPersistenceManager& CDTMBase::GetPersistenceManager() { return m_impl->persistence; }
CDTMStateMachine& CDTMBase::GetStateMachine() { return m_impl->status.GetStateMachine(); }
CDeviceType& CDTMBase::GetDeviceType() { return m_impl->deviceType; }
CUserInfo& CDTMBase::GetUserInfo() { return m_impl->userInfo; }

void CDTMBase::AddChannel(const ComPtr<IUnknown>& channel, std::u16string_view channelId)
{
    m_impl->channels.AddChannel(channel, channelId);
}

ComPtr<IFdtChannel> CDTMBase::CreateChannel(std::uint32_t features, CDTMBase* owner, IJobHandlerBase* jobHandler,
                                            CChannelCallbackBase* callback, std::uint32_t* channelNumber)
{
    return m_impl->channels.CreateChannel(features, *owner, jobHandler, callback, channelNumber);
}

ComPtr<IChannelDictionary> CDTMBase::GetChannelDictionary() const { return m_impl->channels.GetChannelDictionary(); }

void CDTMBase::CallUnnamedDictionaryMethod()
{
    if (const auto dictionary = GetChannelDictionary().As<IEditableChannelDictionary>()) dictionary->UnnamedMethod8();
}

void CDTMBase::Trace(const SourceLocation& here, std::u16string_view message, std::u16string_view detail) const
{
    GetLogger().Log(LogLevel::LibraryTrace, m_impl->status.GetTag(), here, message, detail);
}

void CDTMBase::ThrowIfNotInitialized() const
{
    if (!m_isInitialized) throw CBaseException(u"CDTMBase", BaseErrorCode::NotInitialized);
}

bool CDTMBase::TryRun(std::optional<DTMCondition> condition, const std::function<void()>& work)
try {
    ThrowIfNotInitialized();
    if (condition) m_impl->status.VerifyCondition(*condition);
    work();
    return true;
} catch (...) {
    LogException(m_impl->status.GetTag());
    return false;
}

HRESULT CDTMBase::HandleCallWithBoolResult(const SourceLocation& here, std::optional<DTMCondition> condition,
                                           VARIANT_BOOL* result, const std::function<bool()>& work,
                                           std::u16string_view message)
{
    Trace(here, message);
    if (!result) return E_POINTER;
    *result = VARIANT_FALSE;
    bool isSuccessful = false;
    if (TryRun(condition, [&] { isSuccessful = work(); })) *result = ToVariantBool(isSuccessful);
    return S_OK;
}

HRESULT CDTMBase::HandleCall(const SourceLocation& here, std::optional<DTMCondition> condition, BSTR* result,
                             const std::function<void(Text& output)>& work)
{
    Trace(here);
    if (!result) return E_POINTER;
    Text output;
    TryRun(condition, [&] { work(output); });
    // Return the string even if `work` threw an exception after writing it.
    *result = Bstr(output).Detach();
    return S_OK;
}
