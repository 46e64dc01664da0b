// Wraps a DTM in a COM object:
//
//     class CLamp : public CDTMBase { ... };
//     class Lamp final : public DTMObject<CLamp> {};
//     ComPtr<Lamp> lamp = MakeObject<Lamp>();
#pragma once

#include "fdt/IDTMBaseServices.h"
#include "fdt/IDtm2.h"
#include "fdt/IDtmActiveXInformation.h"
#include "fdt/IDtmChannel.h"
#include "fdt/IDtmInformation.h"
#include "fdt/IDtmInformation2.h"
#include "fdt/IDtmParameter.h"
#include "fdt/IFdtEvents.h"
#include "framework/DTMBase.h"
#include "platform/Apartment.h"
#include "platform/ComObject.h"
#include "platform/Library.h"

// `Others` are additional interfaces of the DTM, which the derived class must implement.
template <typename Dtm, typename... Others>
class DTMObject
    : public ComObject<IDtm, IDtm2, IDtmActiveXInformation, IDTMBaseServices, IDtmInformation, IDtmParameter,
                       IFdtEvents, IPersistStreamInit, IDtmChannel, IDtmInformation2, Others...>
{
    using Base = typename DTMObject::ComObject;

protected:
    // Gives derived classes access to the DTM, for example to implement the interfaces in
    // `Others`. The reference is valid only as long as this object exists.
    Dtm& GetDtm() { return m_dtm; }

private:
    void FinishConstruction() override
    {
        // Initialize() reports failure as false, which is turned into an exception here so that
        // the failure is not lost. The DTM also receives this object itself; during the
        // constructor of this class, virtual calls on it would not yet reach a derived class.
        if (!m_dtm.Initialize(FolderOfThisLibrary(), *this)) throw ComError(E_FAIL, {});
    }
    // Ends the work of the DTM but does not destroy it: `m_dtm` exists until the destructor of
    // this object runs.
    void PrepareDestruction() override { m_dtm.Terminate(); }

    // Destroys the object only after all incoming COM calls have returned. Otherwise, there could be a deadlock: the
    // destructor waits for the worker thread, which may itself be waiting for one of these calls to return.
    void DestroyObject() override
    {
        // The qualified name selects the inherited version. A plain DestroyObject() would call
        // this override again and only schedule another attempt.
        RunAfterIncomingCalls([this] { Base::DestroyObject(); });
    }

    // This method and the ones below only forward their arguments. Checks, error handling and
    // state changes belong in the underscore methods, so that they do not depend on this template.
    // Where such a method takes a ComPtr, one is created from the raw interface pointer for the
    // call.
    HRESULT Environment(BSTR systemTag, IFdtContainer* container, VARIANT_BOOL* result) override
    {
        return m_dtm._Environment(systemTag, container, result);
    }
    // Not to be confused with the InitNew() of IPersistStreamInit below, which has no parameters.
    // The argument list alone decides which of the two is called.
    HRESULT InitNew(BSTR deviceType, VARIANT_BOOL* result) override { return m_dtm._InitNew(deviceType, result); }
    HRESULT Config(BSTR userInformation, VARIANT_BOOL* result) override
    {
        return m_dtm._Config(userInformation, result);
    }
    // If the DTM refuses the communication or its callback throws, the pointer is dropped again,
    // the state returns to Configured and the result is false.
    HRESULT SetCommunication(IFdtCommunication* communication, VARIANT_BOOL* result) override
    {
        return m_dtm._SetCommunication(communication, result);
    }
    HRESULT PrepareToRelease(VARIANT_BOOL* result) override { return m_dtm._PrepareToRelease(result); }
    // When the result is true, the frame application has either been notified already, or the
    // callback has set `signalLater` and the DTM must send the notification itself.
    HRESULT PrepareToReleaseCommunication(VARIANT_BOOL* result) override
    {
        return m_dtm._PrepareToReleaseCommunication(result);
    }
    // The communication pointer is dropped only if the callback agrees; otherwise the pointer and
    // the state stay as they are.
    HRESULT ReleaseCommunication(VARIANT_BOOL* result) override { return m_dtm._ReleaseCommunication(result); }
    // The callback is asked before open controls are looked for, so the call can still fail after
    // the callback has agreed.
    HRESULT PrepareToDelete(VARIANT_BOOL* result) override { return m_dtm._PrepareToDelete(result); }
    // The number is used as text, so 1033 becomes "1033". Requesting the current language again
    // does nothing, unless another DTM has meanwhile loaded the shared texts in a different
    // language; then they are set up anew.
    HRESULT SetLanguage(std::int32_t languageId, VARIANT_BOOL* result) override
    {
        return m_dtm._SetLanguage(languageId, result);
    }
    HRESULT GetFunctions(BSTR operationPhase, BSTR* functions) override
    {
        return m_dtm._GetFunctions(operationPhase, functions);
    }
    HRESULT InvokeFunctionRequest(BSTR invokeId, BSTR functionCall, VARIANT_BOOL* result) override
    {
        return m_dtm._InvokeFunctionRequest(invokeId, functionCall, result);
    }
    // Only VARIANT_TRUE, which is -1, enables the dialogs. Any other value, even 1, disables them.
    HRESULT PrivateDialogEnabled(VARIANT_BOOL enabled, VARIANT_BOOL* result) override
    {
        return m_dtm._PrivateDialogEnabled(enabled, result);
    }
    // Version 1.2.0 selects V1_2, and 1.2.1 or an empty argument selects V1_2_1. Versions such as
    // 1.2.2 or 1.3.0 are refused before the system tag and the container are stored.
    HRESULT Environment2(BSTR systemTag, IFdtContainer* container, BSTR fdtVersion, VARIANT_BOOL* result) override
    {
        return m_dtm._Environment2(systemTag, container, fdtVersion, result);
    }
    HRESULT SetSystemGuiLabel(BSTR label, VARIANT_BOOL* result) override
    {
        return m_dtm._SetSystemGuiLabel(label, result);
    }

    HRESULT GetClassID(GUID* id) override { return m_dtm._GetClassID(id); }
    // By the contract of IPersistStreamInit, the HRESULT itself is the answer: S_OK means changed
    // and S_FALSE means unchanged, so S_FALSE must not be treated as an error.
    HRESULT IsDirty() override { return m_dtm._IsDirty(); }
    HRESULT Load(IStream* stream) override { return m_dtm._Load(stream); }
    HRESULT Save(IStream* stream, std::int32_t clearDirty) override { return m_dtm._Save(stream, clearDirty); }
    HRESULT GetSizeMax(std::uint64_t* size) override { return m_dtm._GetSizeMax(size); }
    HRESULT InitNew() override { return m_dtm._InitNew(); }

    HRESULT GetInformation(BSTR* information) override { return m_dtm._GetInformation(information); }
    HRESULT GetDeviceIdentificationInformation(BSTR deviceType, BSTR protocolId, BSTR* information) override
    {
        return m_dtm._GetDeviceIdentificationInformation(deviceType, protocolId, information);
    }
    HRESULT GetParameters(BSTR parameterPath, BSTR* parameters) override
    {
        return m_dtm._GetParameters(parameterPath, parameters);
    }
    HRESULT SetParameters(BSTR parameterPath, BSTR parameters, VARIANT_BOOL* result) override
    {
        return m_dtm._SetParameters(parameterPath, parameters, result);
    }
    HRESULT GetChannels(IChannelDictionary** channels) override { return m_dtm._GetChannels(channels); }
    HRESULT GetActiveXGuid(BSTR functionCall, BSTR* classId) override
    {
        return m_dtm._GetActiveXGuid(functionCall, classId);
    }
    HRESULT GetActiveXProgId(BSTR functionCall, BSTR* progId) override
    {
        return m_dtm._GetActiveXProgId(functionCall, progId);
    }

    HRESULT OnChildParameterChanged(BSTR text) override { return m_dtm._OnChildParameterChanged(text); }
    // The DTM only traces this event and does not react to it.
    HRESULT OnParameterChanged(BSTR ignored1, BSTR ignored2) override
    {
        return m_dtm._OnParameterChanged(ignored1, ignored2);
    }
    // Neither argument is examined, so any such event marks the data set of this DTM as locked
    // from outside, until OnUnlockDataSet() removes the mark.
    HRESULT OnLockDataSet(BSTR ignored1, BSTR ignored2) override { return m_dtm._OnLockDataSet(ignored1, ignored2); }
    HRESULT OnUnlockDataSet(BSTR ignored1, BSTR ignored2, VARIANT_BOOL* result) override
    {
        return m_dtm._OnUnlockDataSet(ignored1, ignored2, result);
    }

    HRESULT CloseRequest(BSTR invokeId) override { return m_dtm._CloseRequest(invokeId); }
    HRESULT GetTranslatedText(BSTR key, BSTR* text) override { return m_dtm._GetTranslatedText(key, text); }
    HRESULT LockDataSet(VARIANT_BOOL* result) override { return m_dtm._LockDataSet(result); }
    HRESULT UnlockDataSet(VARIANT_BOOL* result) override { return m_dtm._UnlockDataSet(result); }
    HRESULT GetVersionInfo(BSTR* version) override { return m_dtm._GetVersionInfo(version); }
    HRESULT GetDTMInfo(BSTR* information) override { return m_dtm._GetDTMInfo(information); }
    HRESULT GetItem(BSTR name, VARIANT* value) override { return m_dtm._GetItem(name, value); }
    // `value` still belongs to the caller and is passed on by reference, so a DTM that wants to
    // keep it must make its own copy.
    HRESULT SetItem(BSTR name, VARIANT value, VARIANT_BOOL* result) override
    {
        return m_dtm._SetItem(name, value, result);
    }
    HRESULT RegisterActiveXControl(BSTR progId, BSTR invokeId, IDispatch* control, VARIANT_BOOL lockDataSet,
                                   VARIANT_BOOL* result) override
    {
        return m_dtm._RegisterActiveXControl(progId, invokeId, control, lockDataSet, result);
    }
    // Needs the `invokeId` used for the registration. For an unknown one, the result is true and
    // the data set is not unlocked, even if `unlockDataSet` is VARIANT_TRUE.
    HRESULT UnregisterActiveXControl(BSTR invokeId, VARIANT_BOOL unlockDataSet, VARIANT_BOOL* result) override
    {
        return m_dtm._UnregisterActiveXControl(invokeId, unlockDataSet, result);
    }

    // Held by value, so it is destroyed together with this object, before the base class part. Any
    // wait in its destructor therefore happens inside the destruction that DestroyObject()
    // postpones.
    Dtm m_dtm;
};
