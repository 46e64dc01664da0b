// The base class of DTMs. DTMObject wraps a derived class in a COM object.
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

    // Overrides of these functions must call the CDTMBase function. Overrides of Terminate() must first stop their own
    // threads, and must allow repeated calls.
    virtual bool Initialize(const std::filesystem::path& libraryFolder, IDtm& self);
    virtual void Terminate();
    virtual void SetFdtVersion(FdtVersion version);

    // Waits until the frame application has received all queued notifications. There are two queues, and `timeout`
    // applies to each queue. Do not call this on the DTM's thread, because that thread sends the notifications.
    void WaitUntilFrameNotified(std::chrono::milliseconds timeout);

    ComPtr<IUnknown> GetComObject() const { return ComPtr<IUnknown>(m_comObject); }

    // These objects live as long as the DTM, but cannot call the frame application after Terminate().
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

    // Functions with a leading "_" implement COM methods. They run on the DTM's thread and must not throw. Do not
    // rename them, because people search the logs for their names.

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

    // These functions implement IDTMBaseServices. The DTM's own user interfaces can call them in any DTM state.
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
    // `condition` determines which DTM states allow the call. If the DTM's current state does not allow the call, or if
    // `work` throws, HandleCall() sets `*result` to VARIANT_FALSE, but still returns S_OK.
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

    // Use this overload for COM methods that return a string.
    HRESULT HandleCall(const SourceLocation& here, std::optional<DTMCondition> condition, BSTR* result,
                       const std::function<void(Text& output)>& work);

    static constexpr std::optional<DTMCondition> c_anyState = std::nullopt;

    // Logs a call to a COM method. Methods that use HandleCall() do not need this, because HandleCall() calls Trace().
    void Trace(const SourceLocation& here, std::u16string_view message = {}, std::u16string_view detail = {}) const;

    // If `condition` is not met or `work` throws, logs the error and returns false.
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

    // The COM object that owns this object. A ComPtr would create a reference cycle.
    IDtm* m_comObject = nullptr;
};
