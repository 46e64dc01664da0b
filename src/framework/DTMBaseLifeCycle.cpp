#include "framework/DTMBase.h"
#include "framework/DTMBaseImpl.h"

#include "common/Conversions.h"
#include "framework/base/LanguageSupport.h"
#include "framework/base/Logger.h"
#include "framework/base/SchemaVersion.h"
#include "framework/base/XMLLoader.h"
#include "framework/base/XMLUtilities.h"
#include "platform/Apartment.h"

// Implements IDtm2, IFdtEvents, and all methods of IDtm except GetFunctions().

namespace {

// Reads the frame application's FDT version from `xml`, the argument of Environment2(). The default is 1.2.1.
SchemaVersion ReadFrameVersion(std::u16string_view xml, std::u16string_view tag)
{
    SchemaVersion version{1, 2, 1, 0};
    if (xml.empty()) return version;
    try {
        const XmlDocument document = GetXMLLoader().LoadFromString(xml, false, GetFdtNamespaces());
        const auto read = [&](std::u16string_view path) -> std::uint32_t {
            return VariantToByte(CXMLUtilities::GetNodeValueVariant(document, path, true).Get());
        };
        version.major = read(u"//@major");
        version.minor = read(u"//@minor");
        version.release = read(u"//@release");
        version.build = read(u"//@build");
    } catch (...) {
        // Numbers that have not been read keep their defaults.
        LogException(tag);
    }
    return version;
}

} // namespace

void CDTMBase::ConnectToFrame(std::u16string_view systemTag, const ComPtr<IFdtContainer>& container)
{
    DTMStatus& status = m_impl->status;
    status.SetSystemTag(systemTag);
    m_impl->frame.SetContainer(container);
    const bool isNew = status.GetState() == DTMState::NewCreated;
    status.SetState(isNew ? DTMState::NewEnabled : DTMState::Running, false, {});
    m_impl->notification.SignalEarlyErrors();
}

HRESULT CDTMBase::_Environment(BSTR systemTag, ComPtr<IFdtContainer> container, VARIANT_BOOL* result)
{
    return HandleCall(u"CDTMBase::_Environment", DTMCondition::Environment, result,
                      [&] { ConnectToFrame(View(systemTag), container); });
}

HRESULT CDTMBase::_Environment2(BSTR systemTag, ComPtr<IFdtContainer> container, BSTR fdtVersion, VARIANT_BOOL* result)
{
    constexpr auto here = u"CDTMBase::_Environment2";
    return HandleCall(here, DTMCondition::Environment2, result, [&] {
        const SchemaVersion version = ReadFrameVersion(View(fdtVersion), m_impl->status.GetTag());
        if (version.major != 1 || version.minor != 2 || version.release > 1)
            throw CBaseException(here, BaseErrorCode::UnsupportedFdtVersion);
        SetFdtVersion(version.release == 0 ? FdtVersion::V1_2 : FdtVersion::V1_2_1);
        ConnectToFrame(View(systemTag), container);
    });
}

HRESULT CDTMBase::_InitNew(BSTR deviceType, VARIANT_BOOL* result)
{
    constexpr auto here = u"CDTMBase::_InitNew";
    return HandleCall(here, DTMCondition::InitNew, result, [&] {
        ThrowIfReleasing(here);
        const CDeviceType type(View(deviceType), &m_impl->status);
        if (!Callback_IsDeviceTypeSupported(type)) {
            SignalError({here, BaseErrorCode::DeviceTypeNotSupported});
            GetLogger().Log(LogLevel::Error, m_impl->status.GetTag(), here, u"Device type was not accepted!",
                            View(deviceType));
            return false;
        }
        Callback_Initialize(type);
        m_impl->SetDeviceType(type);
        GetStatus().SetState(DTMState::Running);
        return true;
    });
}

HRESULT CDTMBase::_Config(BSTR userInformation, VARIANT_BOOL* result)
{
    return HandleCall(u"CDTMBase::_Config", DTMCondition::Config, result, [&] {
        m_impl->SetUserInfo(View(userInformation));
        GetStatus().SetState(DTMState::Configured);
    });
}

HRESULT CDTMBase::_SetCommunication(ComPtr<IFdtCommunication> communication, VARIANT_BOOL* result)
{
    constexpr auto here = u"CDTMBase::_SetCommunication";
    return HandleCall(here, DTMCondition::SetCommunication, result, [&] {
        ThrowIfReleasing(here);
        m_impl->frame.SetCommunication(communication);
        GetStatus().SetState(DTMState::CommunicationSet);
        bool isAccepted = false;
        try {
            isAccepted = Callback_SetCommunication();
        } catch (...) {
            LogException(m_impl->status.GetTag());
        }
        if (isAccepted) return true;
        m_impl->frame.SetCommunication(nullptr);
        GetStatus().SetState(DTMState::Configured);
        return false;
    });
}

void CDTMBase::ThrowIfBusy(const SourceLocation& here)
{
    if (GetStatus().IsBusy()) throw CBaseException(here, BaseErrorCode::Busy);
}

// COM methods that change the DTM's state must fail while the DTM is shutting down.
void CDTMBase::ThrowIfReleasing(const SourceLocation& here)
{
    if (m_impl->isReleasing) throw CBaseException(here, BaseErrorCode::Busy);
}

HRESULT CDTMBase::_PrepareToRelease(VARIANT_BOOL* result)
{
    return HandleCall(u"CDTMBase::_PrepareToRelease", DTMCondition::PrepareToRelease, result, [&] {
        constexpr auto here = u"CDTMBase::PrepareToRelease";
        ThrowIfBusy(here);
        // A second call must not release the DTM before the first call has saved and unlocked the data set.
        ThrowIfReleasing(here);
        // The frame application may call this function while it locks the data set, for example for a new window. The
        // DTM could then neither save nor unlock the data set.
        if (GetPersistenceManager().IsCalledDuringLockRequest()) throw CBaseException(here, BaseErrorCode::Busy);
        // The frame application may release the DTM during the shutdown, so hold a reference until this function
        // returns.
        const ComPtr<IUnknown> self = GetComObject();
        if (!Callback_PrepareToRelease()) return false;
        m_impl->isReleasing = true;
        const bool isReleased = TryRun(c_anyState, [&] { ShutDownForRelease(); });
        m_impl->isReleasing = false;
        return isReleased;
    });
}

void CDTMBase::ShutDownForRelease()
{
    GetUIManager().BeginShutdown();
    if (GetStatus().GetState() == DTMState::Configured) {
        GetPersistenceManager().SaveRequest();
        // Open windows cannot unlock the data set after the shutdown, so release their locks now.
        while (GetPersistenceManager().UnlockDataSet()) {
        }
    }
    // A second PrepareToRelease() call may have completed the shutdown during Callback_PrepareToRelease().
    if (GetStatus().GetState() == DTMState::Zombie) return;
    GetStatus().SetState(DTMState::Zombie);
    Trace(u"CDTMBase::PrepareToRelease", u"DTM is in zombie state");
    m_impl->decoupler.PostDecoupledCall(GetComObject());
}

HRESULT CDTMBase::_PrepareToReleaseCommunication(VARIANT_BOOL* result)
{
    constexpr auto here = u"CDTMBase::_PrepareToReleaseCommunication";
    return HandleCall(here, DTMCondition::PrepareToReleaseCommunication, result, [&] {
        ThrowIfBusy(here);
        bool signalLater = false;
        if (!Callback_PrepareToReleaseCommunication(signalLater)) return false;
        if (!signalLater) GetNotification().SignalPreparedToReleaseCommunication();
        return true;
    });
}

HRESULT CDTMBase::_ReleaseCommunication(VARIANT_BOOL* result)
{
    return HandleCall(u"CDTMBase::_ReleaseCommunication", DTMCondition::ReleaseCommunication, result, [&] {
        if (!Callback_ReleaseCommunication()) return false;
        m_impl->frame.SetCommunication(nullptr);
        GetStatus().SetState(DTMState::Configured);
        return true;
    });
}

HRESULT CDTMBase::_PrepareToDelete(VARIANT_BOOL* result)
{
    return HandleCall(u"CDTMBase::_PrepareToDelete", DTMCondition::PrepareToDelete, result, [&] {
        constexpr auto here = u"CDTMBase::PrepareToDelete";
        ThrowIfBusy(here);
        ThrowIfReleasing(here);
        if (!Callback_PrepareToDelete()) return false;
        if (GetUIManager().HasOpenControls()) throw CBaseException(here, BaseErrorCode::ControlsStillOpen);
        GetStatus().SetState(DTMState::Destroyed);
        return true;
    });
}

void CDTMBase::ChangeLanguage(const Text& localeId)
{
    Callback_SetLanguage(localeId);
    m_impl->status.SetLanguageText(localeId);
    m_impl->lastLoadedTextLanguage = GetLanguageSupport().GetLanguage();
}

HRESULT CDTMBase::_SetLanguage(std::int32_t languageId, VARIANT_BOOL* result)
{
    return HandleCall(u"CDTMBase::_SetLanguage", DTMCondition::SetLanguage, result, [&] {
        const Text id = CConversions::long_to_string(languageId);
        // All DTMs share the translated texts, so another DTM may have loaded the texts in a different language.
        const bool isLanguageUnchanged = GetLanguageSupport().GetLanguage() == m_impl->lastLoadedTextLanguage;
        if (id == GetStatus().GetLanguage() && isLanguageUnchanged) return;
        ChangeLanguage(id);
        GetNotification().SignalFunctionChanged(); // The labels of the DTM functions depend on the language.
    });
}

HRESULT CDTMBase::_InvokeFunctionRequest(BSTR invokeId, BSTR functionCall, VARIANT_BOOL* result)
{
    return HandleCall(u"CDTMBase::_InvokeFunctionRequest", DTMCondition::InvokeFunctionRequest, result,
                      [&] { GetFunctionManager().ExecuteFunction(View(invokeId), View(functionCall)); });
}

HRESULT CDTMBase::_PrivateDialogEnabled(VARIANT_BOOL enabled, VARIANT_BOOL* result)
{
    return HandleCall(u"CDTMBase::_PrivateDialogEnabled", DTMCondition::PrivateDialogEnabled, result,
                      [&] { GetStatus().CanOpenPrivateDialog(enabled == VARIANT_TRUE); });
}

HRESULT CDTMBase::_SetSystemGuiLabel(BSTR label, VARIANT_BOOL* result)
{
    return HandleCall(u"CDTMBase::_SetSystemGuiLabel", DTMCondition::SetSystemGuiLabel, result,
                      [&] { GetStatus().SetSystemGuiLabel(View(label)); });
}

HRESULT CDTMBase::_OnChildParameterChanged(BSTR text)
{
    Trace(u"CDTMBase::_OnChildParameterChanged");
    TryRun(c_anyState, [&] { Callback_OnChildParameterChanged(View(text)); });
    return S_OK;
}

HRESULT CDTMBase::_OnParameterChanged(BSTR, BSTR)
{
    Trace(u"CDTMBase::_OnParameterChanged");
    return S_OK;
}

HRESULT CDTMBase::_OnLockDataSet(BSTR, BSTR)
{
    Trace(u"CDTMBase::_OnLockDataSet");
    TryRun(c_anyState, [&] { GetPersistenceManager().SetExternallyLocked(true); });
    return S_OK;
}

HRESULT CDTMBase::_OnUnlockDataSet(BSTR, BSTR, VARIANT_BOOL* result)
{
    return HandleCall(u"CDTMBase::_OnUnlockDataSet", c_anyState, result, [&] {
        GetPersistenceManager().SetExternallyLocked(false);
        // Return false even on success. Older versions did the same, and frame applications may rely on it.
        return false;
    });
}
