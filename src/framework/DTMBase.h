// The base class of DTMs. Override the hooks in IDTMBaseCallback.h, and wrap the DTM in a COM object with DTMObject.
#pragma once

#include "fdt/IDtm.h"
#include "framework/DTMState.h"
#include "framework/IDTMBaseCallback.h"
#include "framework/base/BaseException.h"
#include "framework/base/IDecoupledMessages.h"
#include "framework/channels/IChannelAdministration.h"
#include "framework/data/IParameterDocumentOwner.h"
#include "platform/Stream.h"

#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <type_traits>

class CDTMBaseImpl;
class CDTMStateMachine;
class CFunctionManager;
class CUIManager;
class CUserInfo;
class IContainerServices;
class IDTMNotification;
class IFdtInterfaceAccess;

class CDTMBase : public IDTMBaseCallback,
                 public IChannelAdministration,
                 public IDecoupledMessages,
                 public IParameterDocumentOwner
{
public:
    CDTMBase();
    CDTMBase(const CDTMBase&) = delete;
    CDTMBase& operator=(const CDTMBase&) = delete;
    virtual ~CDTMBase();

    // Returns false if the DTM cannot be used. Overrides must call CDTMBase::Initialize().
    virtual bool Initialize(const std::filesystem::path& libraryFolder, IDtm& self);

    // May be called twice. Overrides must stop the threads of the derived class and then call CDTMBase::Terminate().
    virtual void Terminate();

    // Overrides must call CDTMBase::SetFdtVersion().
    virtual void SetFdtVersion(FdtVersion version);

    // Waits until the frame has received all queued notifications. There are two queues, one of them for state changes,
    // and `timeout` applies to each. Must not be called on the DTM's thread, which sends the notifications.
    void WaitUntilFrameNotified(std::chrono::milliseconds timeout);

    // Returns the DTM's COM object. The pointer keeps the DTM alive, even if the frame releases the DTM in the
    // meantime.
    ComPtr<IUnknown> GetComObject() const { return ComPtr<IUnknown>(m_comObject); }

    // The returned objects live as long as the DTM, but Terminate() disconnects them from the frame.
    IDTMStatus& GetStatus() override;
    IDTMNotification& GetNotification();
    IContainerServices& GetContainerServices();
    IFdtInterfaceAccess& GetInterfaceAccess();
    CUIManager& GetUIManager();
    CFunctionManager& GetFunctionManager();
    CPersistenceManager& GetPersistenceManager() override;
    CDTMStateMachine& GetStateMachine();
    CDeviceType& GetDeviceType() override;
    CUserInfo& GetUserInfo();
    IDTMBaseCallback& GetCallback() override { return *this; }
    IChannelAdministration& GetChannelAdministration() override { return *this; }

    // These functions implement IChannelAdministration.
    void AddChannel(const ComPtr<IUnknown>& channel, std::u16string_view channelId) override;
    ComPtr<IFdtChannel> CreateChannel(std::uint32_t features, CDTMBase* owner, IJobHandlerBase* jobHandler,
                                      CChannelCallbackBase* callback, std::uint32_t* channelNumber) override;
    ComPtr<IChannelDictionary> GetChannelDictionary() const override;
    void CallUnnamedDictionaryMethod() override;

    // Functions with a leading "_" implement COM methods, which must not throw. Users search the logs for these names,
    // so they must not change.

    // These functions implement IDtm and IDtm2.
    HRESULT _Environment(BSTR systemTag, ComPtr<IFdtContainer> container, VARIANT_BOOL* result);
    HRESULT _InitNew(BSTR deviceType, VARIANT_BOOL* result);
    HRESULT _Config(BSTR userInformation, VARIANT_BOOL* result);
    HRESULT _SetCommunication(ComPtr<IFdtCommunication> communication, VARIANT_BOOL* result);
    HRESULT _PrepareToRelease(VARIANT_BOOL* result);
    HRESULT _PrepareToReleaseCommunication(VARIANT_BOOL* result);
    HRESULT _ReleaseCommunication(VARIANT_BOOL* result);
    HRESULT _PrepareToDelete(VARIANT_BOOL* result);
    HRESULT _SetLanguage(std::int32_t languageId, VARIANT_BOOL* result);
    HRESULT _GetFunctions(BSTR operationPhase, BSTR* functions);
    HRESULT _InvokeFunctionRequest(BSTR invokeId, BSTR functionCall, VARIANT_BOOL* result);
    HRESULT _PrivateDialogEnabled(VARIANT_BOOL enabled, VARIANT_BOOL* result);
    HRESULT _Environment2(BSTR systemTag, ComPtr<IFdtContainer> container, BSTR fdtVersion, VARIANT_BOOL* result);
    HRESULT _SetSystemGuiLabel(BSTR label, VARIANT_BOOL* result);

    // These functions implement IPersistStreamInit.
    HRESULT _GetClassID(GUID* id);
    HRESULT _IsDirty();
    HRESULT _Load(IStream* stream);
    HRESULT _Save(IStream* stream, std::int32_t clearDirty);
    HRESULT _GetSizeMax(std::uint64_t* size);
    HRESULT _InitNew();

    // These functions implement IDtmInformation, IDtmInformation2, IDtmParameter, IDtmChannel and
    // IDtmActiveXInformation.
    HRESULT _GetInformation(BSTR* information);
    HRESULT _GetDeviceIdentificationInformation(BSTR deviceType, BSTR protocolId, BSTR* information);
    HRESULT _GetParameters(BSTR parameterPath, BSTR* parameters);
    HRESULT _SetParameters(BSTR parameterPath, BSTR parameters, VARIANT_BOOL* result);
    HRESULT _GetChannels(IChannelDictionary** channels);
    HRESULT _GetActiveXGuid(BSTR functionCall, BSTR* classId);
    HRESULT _GetActiveXProgId(BSTR functionCall, BSTR* progId);

    // These functions implement IFdtEvents.
    HRESULT _OnChildParameterChanged(BSTR text);
    HRESULT _OnParameterChanged(BSTR ignored1, BSTR ignored2);
    HRESULT _OnLockDataSet(BSTR ignored1, BSTR ignored2);
    HRESULT _OnUnlockDataSet(BSTR ignored1, BSTR ignored2, VARIANT_BOOL* result);

    // IDTMBaseServices: the DTM's own user interfaces call these functions. They can be called in any state.
    HRESULT _CloseRequest(BSTR invokeId);
    HRESULT _GetTranslatedText(BSTR key, BSTR* text);
    HRESULT _LockDataSet(VARIANT_BOOL* result);
    HRESULT _UnlockDataSet(VARIANT_BOOL* result);
    HRESULT _GetVersionInfo(BSTR* version);
    HRESULT _GetDTMInfo(BSTR* information);
    HRESULT _GetItem(BSTR name, VARIANT* value);
    HRESULT _SetItem(BSTR name, const VARIANT& value, VARIANT_BOOL* result);
    HRESULT _RegisterActiveXControl(BSTR progId, BSTR invokeId, ComPtr<IDispatch> control, VARIANT_BOOL lockDataSet,
                                    VARIANT_BOOL* result);
    HRESULT _UnregisterActiveXControl(BSTR invokeId, VARIANT_BOOL unlockDataSet, VARIANT_BOOL* result);

protected:
    // Implements a COM method of a derived class:
    //
    //     return HandleCall(u"CLamp::_TurnOn", DTMCondition::DtmParameter, result, [&] { m_bulb.TurnOn(); });
    //
    // Runs `work` if the DTM's state allows `condition`, and logs exceptions. Reports a failure as VARIANT_FALSE in
    // `*result`, not as an HRESULT.
    template <typename Work>
    HRESULT HandleCall(const SourceLocation& here, std::optional<DTMCondition> condition, VARIANT_BOOL* result,
                       Work work)
    {
        return HandleCallWithBoolResult(here, condition, result, [&] {
            if constexpr (std::is_same_v<decltype(work()), bool>) {
                return work();
            } else {
                work();
                return true;
            }
        });
    }

    // This overload is for COM methods that return a string. `*result` receives the text that `work` writes to
    // `output`, even if `work` throws afterwards.
    HRESULT HandleCall(const SourceLocation& here, std::optional<DTMCondition> condition, BSTR* result,
                       const std::function<void(Text& output)>& work);

    static constexpr std::optional<DTMCondition> c_anyState = std::nullopt;

    // Logs that a COM method has been called. HandleCall() does this automatically.
    void Trace(const SourceLocation& here, std::u16string_view message = {}, std::u16string_view detail = {}) const;

    // Use this if HandleCall() does not support the method's result type. Returns false and logs the error if `work`
    // throws, or if the DTM's state does not allow `condition`.
    bool TryRun(std::optional<DTMCondition> condition, const std::function<void()>& work);

private:
    HRESULT HandleCallWithBoolResult(const SourceLocation& here, std::optional<DTMCondition> condition,
                                     VARIANT_BOOL* result, const std::function<bool()>& work,
                                     std::u16string_view message = {});
    void ThrowIfNotInitialized() const;
    HRESULT RunAndReturnError(const SourceLocation& here, const std::function<void()>& work);

    void ConnectToFrame(std::u16string_view systemTag, const ComPtr<IFdtContainer>& container);
    void ChangeLanguage(const Text& localeId);
    void ThrowIfBusy(const SourceLocation& here);
    void ThrowIfReleasing(const SourceLocation& here);
    void ShutDownForRelease();
    void ThrowIfAnyVariableIsUnknown(const XmlDocument& parameters);
    bool ApplyParameters(CDTMParameterDocument& parameters);
    Text GetInformationDocument();
    void SignalError(const CBaseException& error);

    // These functions implement IDecoupledMessages.
    void OnDecoupledMessage(Text invokeId) override;
    void AsynchronousReleaseDTM() override;

    const std::unique_ptr<CDTMBaseImpl> m_impl;
    bool m_isInitialized = false;
    // The COM object that owns this one. Not reference-counted, because that would keep the DTM alive forever.
    IDtm* m_comObject = nullptr;
};
