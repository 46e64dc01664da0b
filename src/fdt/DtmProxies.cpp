// Proxies that let the frame application and other DTMs call a DTM from another thread.
#include "fdt/IDTMCore.h"
#include "fdt/IDtm.h"
#include "fdt/IDtm2.h"
#include "fdt/IDtmActiveXInformation.h"
#include "fdt/IDtmChannel.h"
#include "fdt/IDtmDocumentation.h"
#include "fdt/IDtmInformation.h"
#include "fdt/IDtmInformation2.h"
#include "fdt/IDtmParameter.h"
#include "fdt/IFdtEvents.h"

#include "platform/Proxy.h"
#include "platform/Stream.h"

namespace {

// Passes calls on the interfaces of a DTM to the thread that owns it, and calls on a stream back
// to the frame application's side. The overrides add no state or checks: Call receives the
// interface method with the original arguments, and its HRESULT is returned. Setup passes the DTM
// pointers to its container and its communication channel, whose proxy classes are in
// FrameProxies.cpp and ChannelProxies.cpp. Loading and saving join two classes, because
// PersistStreamInitProxy carries a stream to the DTM, which then uses it through StreamProxy.
class DtmProxy final : public Proxy<IDtm>
{
    using Proxy::Proxy;
    HRESULT Environment(BSTR systemTag, IFdtContainer* container, VARIANT_BOOL* result) override
    {
        return Call(&Interface::Environment, systemTag, container, result);
    }
    HRESULT InitNew(BSTR deviceType, VARIANT_BOOL* result) override
    {
        return Call(&Interface::InitNew, deviceType, result);
    }
    HRESULT Config(BSTR userInformation, VARIANT_BOOL* result) override
    {
        return Call(&Interface::Config, userInformation, result);
    }
    // The pointer goes to Call unchanged, and this class keeps no reference to it.
    // ReleaseCommunication is the counterpart and takes no pointer, so the DTM itself has to know
    // which communication it holds.
    HRESULT SetCommunication(IFdtCommunication* communication, VARIANT_BOOL* result) override
    {
        return Call(&Interface::SetCommunication, communication, result);
    }
    HRESULT PrepareToRelease(VARIANT_BOOL* result) override { return Call(&Interface::PrepareToRelease, result); }
    // The result answers the request only. The DTM reports that it is ready through
    // OnPreparedToReleaseCommunication of IDtmEvents, and ReleaseCommunication belongs after that.
    HRESULT PrepareToReleaseCommunication(VARIANT_BOOL* result) override
    {
        return Call(&Interface::PrepareToReleaseCommunication, result);
    }
    HRESULT ReleaseCommunication(VARIANT_BOOL* result) override
    {
        return Call(&Interface::ReleaseCommunication, result);
    }
    HRESULT PrepareToDelete(VARIANT_BOOL* result) override { return Call(&Interface::PrepareToDelete, result); }
    HRESULT SetLanguage(std::int32_t languageId, VARIANT_BOOL* result) override
    {
        return Call(&Interface::SetLanguage, languageId, result);
    }
    HRESULT GetFunctions(BSTR operationPhase, BSTR* functions) override
    {
        return Call(&Interface::GetFunctions, operationPhase, functions);
    }
    HRESULT InvokeFunctionRequest(BSTR invokeId, BSTR functionCall, VARIANT_BOOL* result) override
    {
        return Call(&Interface::InvokeFunctionRequest, invokeId, functionCall, result);
    }
    // The flag is forwarded without normalizing it. VARIANT_TRUE is -1, so a caller that passes 1
    // delivers 1, and a comparison with VARIANT_TRUE on the other side would fail.
    HRESULT PrivateDialogEnabled(VARIANT_BOOL enabled, VARIANT_BOOL* result) override
    {
        return Call(&Interface::PrivateDialogEnabled, enabled, result);
    }
};

class Dtm2Proxy final : public Proxy<IDtm2>
{
    using Proxy::Proxy;
    // Corresponds to Environment of IDtm, with the FDT version added before the result. The
    // container stands between the two strings, so here the compiler would reject a swap of
    // neighbouring arguments.
    HRESULT Environment2(BSTR systemTag, IFdtContainer* container, BSTR fdtVersion, VARIANT_BOOL* result) override
    {
        return Call(&Interface::Environment2, systemTag, container, fdtVersion, result);
    }
    HRESULT SetSystemGuiLabel(BSTR label, VARIANT_BOOL* result) override
    {
        return Call(&Interface::SetSystemGuiLabel, label, result);
    }
};

class DtmActiveXInformationProxy final : public Proxy<IDtmActiveXInformation>
{
    using Proxy::Proxy;
    // Returns the class id as a string, which the caller must free. GetClassID of
    // IPersistStreamInit fills a GUID structure instead.
    HRESULT GetActiveXGuid(BSTR functionCall, BSTR* classId) override
    {
        return Call(&Interface::GetActiveXGuid, functionCall, classId);
    }
    HRESULT GetActiveXProgId(BSTR functionCall, BSTR* progId) override
    {
        return Call(&Interface::GetActiveXProgId, functionCall, progId);
    }
};

class DtmInformationProxy final : public Proxy<IDtmInformation>
{
    using Proxy::Proxy;
    HRESULT GetInformation(BSTR* information) override { return Call(&Interface::GetInformation, information); }
};

class DtmInformation2Proxy final : public Proxy<IDtmInformation2>
{
    using Proxy::Proxy;
    HRESULT GetDeviceIdentificationInformation(BSTR deviceType, BSTR protocolId, BSTR* information) override
    {
        return Call(&Interface::GetDeviceIdentificationInformation, deviceType, protocolId, information);
    }
};

class DtmParameterProxy final : public Proxy<IDtmParameter>
{
    using Proxy::Proxy;
    HRESULT GetParameters(BSTR parameterPath, BSTR* parameters) override
    {
        return Call(&Interface::GetParameters, parameterPath, parameters);
    }
    HRESULT SetParameters(BSTR parameterPath, BSTR parameters, VARIANT_BOOL* result) override
    {
        return Call(&Interface::SetParameters, parameterPath, parameters, result);
    }
};

class FdtEventsProxy final : public Proxy<IFdtEvents>
{
    using Proxy::Proxy;
    HRESULT OnChildParameterChanged(BSTR text) override { return Call(&Interface::OnChildParameterChanged, text); }
    HRESULT OnParameterChanged(BSTR ignored1, BSTR ignored2) override
    {
        return Call(&Interface::OnParameterChanged, ignored1, ignored2);
    }
    HRESULT OnLockDataSet(BSTR ignored1, BSTR ignored2) override
    {
        return Call(&Interface::OnLockDataSet, ignored1, ignored2);
    }
    // The only method of this interface with a result. The two ignored strings are still
    // forwarded, because the interface method takes them.
    HRESULT OnUnlockDataSet(BSTR ignored1, BSTR ignored2, VARIANT_BOOL* result) override
    {
        return Call(&Interface::OnUnlockDataSet, ignored1, ignored2, result);
    }
};

class DtmChannelProxy final : public Proxy<IDtmChannel>
{
    using Proxy::Proxy;
    // Hands out an interface pointer, so by COM's rules the caller owns a reference and must
    // release it. The channel dictionary has its own proxy class in ChannelProxies.cpp.
    HRESULT GetChannels(IChannelDictionary** channels) override { return Call(&Interface::GetChannels, channels); }
};

class DtmDocumentationProxy final : public Proxy<IDtmDocumentation>
{
    using Proxy::Proxy;
    HRESULT GetDocumentation(BSTR functionCall, BSTR* documentation) override
    {
        return Call(&Interface::GetDocumentation, functionCall, documentation);
    }
};

class PersistStreamInitProxy final : public Proxy<IPersistStreamInit>
{
    using Proxy::Proxy;
    HRESULT GetClassID(GUID* id) override { return Call(&Interface::GetClassID, id); }
    // The answer is the HRESULT itself: S_OK means changed and S_FALSE (1) means unchanged. Both
    // count as success, so the code must be returned unaltered and callers must compare it with
    // S_OK.
    HRESULT IsDirty() override { return Call(&Interface::IsDirty); }
    HRESULT Load(IStream* stream) override { return Call(&Interface::Load, stream); }
    // clearDirty is a 32-bit flag, not a 16-bit VARIANT_BOOL. The stream stays the caller's
    // property.
    HRESULT Save(IStream* stream, std::int32_t clearDirty) override
    {
        return Call(&Interface::Save, stream, clearDirty);
    }
    HRESULT GetSizeMax(std::uint64_t* size) override { return Call(&Interface::GetSizeMax, size); }
    // Shares its name with InitNew of IDtm, which takes a device type and a result. Interface is
    // IPersistStreamInit here, so the member pointer cannot refer to the other method.
    HRESULT InitNew() override { return Call(&Interface::InitNew); }
};

// The DTM reads and writes the frame application's stream through this proxy. DTMs do not call the other methods.
class StreamProxy final : public Proxy<IStream>
{
    using Proxy::Proxy;
    // The target writes directly to the caller's buffer, which must hold at least count bytes.
    // Fewer bytes can arrive at the end of the stream: with 10 bytes left and a count of 16, read
    // becomes 10.
    HRESULT Read(void* bytes, std::uint32_t count, std::uint32_t* read) override
    {
        return Call(&Interface::Read, bytes, count, read);
    }
    HRESULT Write(const void* bytes, std::uint32_t count, std::uint32_t* written) override
    {
        return Call(&Interface::Write, bytes, count, written);
    }
    // The offset is signed, unlike the position that is returned, because a move can go backwards.
    // In a stream of 100 bytes, an offset of -4 from the end leads to position 96.
    HRESULT Seek(std::int64_t offset, std::uint32_t origin, std::uint64_t* position) override
    {
        return Call(&Interface::Seek, offset, origin, position);
    }
};

// IDTMCore appears as a plain Proxy because it has no class with overrides above. StreamProxy must
// stay in the list together with PersistStreamInitProxy, as Load and Save pass a stream across the
// threads.
const ProxyRegistration<Proxy<IDTMCore>, DtmProxy, Dtm2Proxy, DtmActiveXInformationProxy, DtmInformationProxy,
                        DtmInformation2Proxy, DtmParameterProxy, FdtEventsProxy, DtmChannelProxy, DtmDocumentationProxy,
                        PersistStreamInitProxy, StreamProxy>
    proxies;

} // namespace
