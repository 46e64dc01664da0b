// The generic DTM. A particular one derives from it and overrides its hooks (IDTMBaseCallback.h); DTMObject makes a COM
// object of it.
//
// What the frame and the user interfaces call arrives here, on the DTM's own thread, in a function named after the
// method with a "_" before it, as the log names it, too. Each checks the state of the DTM first. A failure ends up in
// the log and in the answer, never in the caller.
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

    // The first and the last step of a DTM's life. Who overrides them calls these, too, and ends its own threads before
    // Terminate. `libraryFolder` is where the DTM's library lies, `self` its COM object. False if the DTM cannot live.
    // Terminate runs when the frame releases the DTM, and once more when the object ends.
    virtual bool Initialize(const std::filesystem::path& libraryFolder, IDtm& self);
    virtual void Terminate();
    virtual void SetFdtVersion(FdtVersion version);

    // On another thread than the DTM's: until the frame has heard of all that has happened. It gets this time for its
    // messages, and again for its states, because it may be showing its user something.
    void WaitUntilTold(std::chrono::milliseconds longest);

    // Its COM object. Whoever works with the DTM while others are called holds it: the frame may let go meanwhile.
    ComPtr<IUnknown> GetObject() const { return ComPtr<IUnknown>(m_self); }

    // The parts of the DTM. They live as long as it does; after Terminate they know no frame any more.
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

    // IChannelAdministration
    void AddChannel(const ComPtr<IUnknown>& channel, std::u16string_view channelId) override;
    ComPtr<IFdtChannel> CreateChannel(std::uint32_t features, CDTMBase* owner, IJobHandlerBase* jobHandler,
                                      CChannelCallbackBase* callback, std::uint32_t* number) override;
    ComPtr<IChannelDictionary> GetChannelDictionary() const override;
    void CallDictionarySlot8() override;

    // IDtm and IDtm2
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

    // IPersistStreamInit
    HRESULT _GetClassID(GUID* id);
    HRESULT _IsDirty();
    HRESULT _Load(IStream* stream);
    HRESULT _Save(IStream* stream, std::int32_t clearDirty);
    HRESULT _GetSizeMax(std::uint64_t* size);
    HRESULT _InitNew();

    // IDtmInformation, IDtmInformation2, IDtmParameter, IDtmChannel and IDtmActiveXInformation
    HRESULT _GetInformation(BSTR* information);
    HRESULT _GetDeviceIdentificationInformation(BSTR deviceType, BSTR protocolId, BSTR* information);
    HRESULT _GetParameters(BSTR parameterPath, BSTR* parameters);
    HRESULT _SetParameters(BSTR parameterPath, BSTR parameters, VARIANT_BOOL* result);
    HRESULT _GetChannels(IChannelDictionary** channels);
    HRESULT _GetActiveXGuid(BSTR functionCall, BSTR* classId);
    HRESULT _GetActiveXProgId(BSTR functionCall, BSTR* progId);

    // IFdtEvents
    HRESULT _OnChildParameterChanged(BSTR text);
    HRESULT _OnParameterChanged(BSTR first, BSTR second);
    HRESULT _OnLockDataSet(BSTR first, BSTR second);
    HRESULT _OnUnlockDataSet(BSTR first, BSTR second, VARIANT_BOOL* result);

    // IDTMBaseServices, for the user interfaces, in every state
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
    // The road that every call of the frame takes, also on the interfaces that only a particular DTM has:
    //
    //     return Enter(u"CLamp::_TurnOn", DTMCondition::DtmParameter, result, [&] { m_bulb.TurnOn(); });
    //
    // It leaves a trace, checks the pointer for the answer and the state of the DTM, does the work, and logs a failure.
    // Work that answers nothing has succeeded when it returns. What the caller gets after a failure:
    //
    //     Enter, EnterForAnswer   S_OK, and VARIANT_FALSE or the text as far as the work got
    //     Run                     false
    //     RunAndTell              the failure itself
    template <typename Work>
    HRESULT Enter(const SourceLocation& here, std::optional<DTMCondition> condition, VARIANT_BOOL* result, Work work)
    {
        return EnterForAnswer(here, condition, result, [&] {
            if constexpr (std::is_same_v<decltype(work()), bool>) {
                return work();
            } else {
                work();
                return true;
            }
        });
    }
    HRESULT Enter(const SourceLocation& here, std::optional<DTMCondition> condition, BSTR* result,
                  const std::function<void(Text& answer)>& work);
    static constexpr std::optional<DTMCondition> c_anyState = std::nullopt;

    // The parts of that road, for calls with other answers.
    void Trace(const SourceLocation& here, std::u16string_view message = {}, std::u16string_view detail = {}) const;
    bool Run(std::optional<DTMCondition> condition, const std::function<void()>& work); // False after a failure.

private:
    HRESULT EnterForAnswer(const SourceLocation& here, std::optional<DTMCondition> condition, VARIANT_BOOL* result,
                           const std::function<bool()>& work, std::u16string_view message = {});
    void RefuseAfterEnd() const;
    HRESULT RunAndTell(const SourceLocation& here, const std::function<void()>& work);

    void TakeFrame(std::u16string_view systemTag, const ComPtr<IFdtContainer>& container);
    void ChangeLanguage(const Text& id);
    void RefuseIfBusy(const SourceLocation& here);
    void RefuseIfReleasing(const SourceLocation& here);
    void Release();
    void RefuseUnknownVariables(const XmlDocument& parameters);
    bool AcceptParameters(CDTMParameterDocument& parameters);
    Text GetInformationDocument();
    void SignalError(const CBaseException& error);

    // IDecoupledMessages
    void OnDecoupledMessage(Text invokeId) override;
    void AsynchronousReleaseDTM() override;

    const std::unique_ptr<CDTMBaseImpl> m_impl;
    bool m_isInitialized = false;
    IDtm* m_self = nullptr; // The COM object that this belongs to.
};
