// A minimal DTM for tests of the simulated frame. It logs the frame's calls and reports success.
#pragma once

#include "peers/frame/Peer.h"

#include "fdt/IDTMBaseServices.h"
#include "fdt/IDtm.h"
#include "fdt/IDtm2.h"
#include "fdt/IDtmActiveXControl.h"
#include "fdt/IDtmActiveXInformation.h"
#include "fdt/IDtmEvents.h"

#include "platform/Apartment.h"
#include "platform/ComObject.h"
#include "platform/InterfaceTable.h"
#include "platform/Stream.h"
#include "platform/Thread.h"

// Each method passes its name and arguments to HandleCall, which writes the log and applies a
// result set by the test. The DTM keeps little state: a table cookie for the frame, the control it
// was last given, and a worker thread. The frame must call Environment or Environment2 before the
// DTM can call back, because these calls store the cookie.
class MinimalDtm final : public ComObject<IDtm, IDtm2, IPersistStreamInit, IDTMBaseServices, IDtmActiveXInformation>,
                         public Peer
{
public:
    // The name "dtm" becomes the prefix of this object's entries in the shared log.
    explicit MinimalDtm(std::shared_ptr<CallLog> log) : Peer(std::move(log), u"dtm") {}

    // Calls the frame from a separate thread, as the worker threads of real DTMs do.
    template <typename Interface>
    void CallFrameFromWorker(std::function<void(Interface& frame)> call)
    {
        // Returns without waiting for the call, so whatever `call` captures by reference must
        // outlive the worker. The cookie is copied, so the thread does not read this object's
        // members.
        m_workerThread = Thread([call, cookie = m_frameCookie] {
            // The worker needs an apartment of its own before it can fetch the frame from the
            // table.
            const ApartmentScope apartment;
            // Only the container is registered, and other interfaces are queried from it. The
            // frame must implement the requested one.
            call(*InterfaceTable::Get<IFdtContainer>(cookie).As<Interface>());
        });
    }

    // Null unless a control is registered at the moment.
    const ComPtr<IDispatch>& Control() const { return m_control; }

private:
    void PrepareDestruction() override
    {
        // Logs the destruction of the object under the name End. The frame does not call a method
        // of that name here. Tests look for this entry to verify that the last reference is gone.
        HandleCall(u"End", {});
        // Removes the table's entry for the frame, which would otherwise outlast this DTM.
        InterfaceTable::Revoke(m_frameCookie);
    }
    bool OffersInterface(const GUID& interfaceId) const override { return HasInterface(interfaceId); }

    // Logs a call. Returns VARIANT_TRUE, unless the test has set another result.
    HRESULT SucceedByDefault(std::u16string_view method, Arguments arguments, VARIANT_BOOL* result)
    {
        // Success is the default for the value in `result`. A test that sets false changes this
        // value but not the HRESULT, so the call succeeds and still reports a refusal.
        return HandleCall(method, arguments, result, [] { return true; });
    }

    // Shares its log name with the overload below that takes a device type. Only the arguments
    // tell the two entries apart.
    HRESULT InitNew() override { return HandleCall(u"InitNew", {}); }
    HRESULT Load(IStream* stream) override
    {
        // Logs the whole stream as text, so a data set written by Save appears as Load(data).
        const std::vector<std::uint8_t> content = ReadAllBytes(*stream);
        return HandleCall(u"Load", {Bstr(FromUtf8(std::string(content.begin(), content.end()))).Get()});
    }
    HRESULT Save(IStream* stream, std::int32_t clearDirty) override
    {
        // Writes four bytes without a terminating zero. FrameTest expects the same text when the
        // data set is loaded again.
        stream->Write("data", 4, nullptr);
        return HandleCall(u"Save", {clearDirty});
    }

    HRESULT Environment(BSTR systemTag, IFdtContainer* container, VARIANT_BOOL* result) override
    {
        // Stores a cookie instead of the pointer, because the frame is called from worker threads
        // later.
        m_frameCookie = InterfaceTable::Register(container);
        return SucceedByDefault(u"Environment", {systemTag}, result);
    }
    HRESULT Environment2(BSTR systemTag, IFdtContainer* container, BSTR version, VARIANT_BOOL* result) override
    {
        // The frame calls this function or Environment, depending on its FDT version, so both must
        // register the container.
        m_frameCookie = InterfaceTable::Register(container);
        return SucceedByDefault(u"Environment2", {systemTag, version}, result);
    }
    HRESULT InitNew(BSTR deviceType, VARIANT_BOOL* result) override
    {
        return SucceedByDefault(u"InitNew", {deviceType}, result);
    }
    HRESULT Config(BSTR user, VARIANT_BOOL* result) override { return SucceedByDefault(u"Config", {user}, result); }
    // The communication channel is neither kept nor logged, since this DTM never communicates.
    HRESULT SetCommunication(IFdtCommunication*, VARIANT_BOOL* result) override
    {
        return SucceedByDefault(u"SetCommunication", {}, result);
    }
    HRESULT PrepareToReleaseCommunication(VARIANT_BOOL* result) override
    {
        // The event comes from a worker thread, so this function can return before the frame
        // handles it. The tag is fixed, so a test that shuts this DTM down must add it as T1.
        CallFrameFromWorker<IDtmEvents>(
            [](IDtmEvents& frame) { frame.OnPreparedToReleaseCommunication(Bstr(u"T1").Get()); });
        return SucceedByDefault(u"PrepareToReleaseCommunication", {}, result);
    }
    HRESULT ReleaseCommunication(VARIANT_BOOL* result) override
    {
        return SucceedByDefault(u"ReleaseCommunication", {}, result);
    }
    HRESULT PrepareToRelease(VARIANT_BOOL* result) override
    {
        // Works like PrepareToReleaseCommunication, and its thread takes the place of the earlier
        // one in m_workerThread.
        CallFrameFromWorker<IDtmEvents>([](IDtmEvents& frame) { frame.OnPreparedToRelease(Bstr(u"T1").Get()); });
        return SucceedByDefault(u"PrepareToRelease", {}, result);
    }

    HRESULT GetActiveXProgId(BSTR functionCall, BSTR* progId) override
    {
        // Gives the same control for each function call, so tests can pass any text as the
        // function.
        return HandleCall(u"GetActiveXProgId", {functionCall}, progId, [] { return Variant(u"House.Window"); });
    }
    HRESULT RegisterActiveXControl(BSTR progId, BSTR invokeId, IDispatch* control, VARIANT_BOOL lockDataSet,
                                   VARIANT_BOOL* result) override
    {
        // Keeps a reference to the control. If the control also refers to the DTM, the two keep
        // each other alive until UnregisterActiveXControl drops this reference.
        m_control = control;
        return SucceedByDefault(u"RegisterActiveXControl", {progId, invokeId, lockDataSet}, result);
    }
    HRESULT UnregisterActiveXControl(BSTR invokeId, VARIANT_BOOL unlockDataSet, VARIANT_BOOL* result) override
    {
        // Breaks that cycle, so the frame must unregister the control before it can expect the DTM
        // to be destroyed.
        m_control = nullptr;
        return SucceedByDefault(u"UnregisterActiveXControl", {invokeId, unlockDataSet}, result);
    }

    // The frame never calls the functions below.
    HRESULT GetClassID(GUID*) override { return E_NOTIMPL; }
    HRESULT IsDirty() override { return E_NOTIMPL; }
    HRESULT GetSizeMax(std::uint64_t*) override { return E_NOTIMPL; }
    HRESULT PrepareToDelete(VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT SetLanguage(std::int32_t, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT GetFunctions(BSTR, BSTR*) override { return E_NOTIMPL; }
    HRESULT InvokeFunctionRequest(BSTR, BSTR, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT PrivateDialogEnabled(VARIANT_BOOL, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT SetSystemGuiLabel(BSTR, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT GetActiveXGuid(BSTR, BSTR*) override { return E_NOTIMPL; }
    HRESULT CloseRequest(BSTR) override { return E_NOTIMPL; }
    HRESULT GetTranslatedText(BSTR, BSTR*) override { return E_NOTIMPL; }
    HRESULT LockDataSet(VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT UnlockDataSet(VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT GetVersionInfo(BSTR*) override { return E_NOTIMPL; }
    HRESULT GetDTMInfo(BSTR*) override { return E_NOTIMPL; }
    HRESULT GetItem(BSTR, VARIANT*) override { return E_NOTIMPL; }
    HRESULT SetItem(BSTR, VARIANT, VARIANT_BOOL*) override { return E_NOTIMPL; }

    // Stays 0 until the frame has called Environment or Environment2.
    std::uint32_t m_frameCookie = 0;
    ComPtr<IDispatch> m_control;
    // Holds the most recent worker thread. Each CallFrameFromWorker replaces it.
    Thread m_workerThread;
};
