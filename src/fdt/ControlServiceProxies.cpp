// Proxies that let controls call their own DTM from another thread.
#include "fdt/IAddressSettingAccess.h"
#include "fdt/IControlRegistration.h"
#include "fdt/IDTMBaseServices.h"
#include "fdt/IDTMInfoAccess.h"
#include "fdt/IMethodInteraction.h"
#include "fdt/IParameterAccess.h"
#include "fdt/ITavrelAccess.h"
#include "fdt/ITavrelAccess2.h"
#include "fdt/IUserInteraction.h"

#include "platform/Proxy.h"

namespace {

// Carries the calls of a control to its DTM across the thread boundary, with one class for each
// service interface. An override does no work of its own: it gives Call the interface method and
// the arguments in their original order and returns the resulting HRESULT. Many requests return
// only an acknowledgement, and what happens later reaches the control as a notification through
// IUpdateUI, with a code from DtmNotification.h. Some method names occur in several of these
// interfaces, so a caller must hold a proxy for the interface that it means.
class DTMBaseServicesProxy final : public Proxy<IDTMBaseServices>
{
    using Proxy::Proxy;
    HRESULT CloseRequest(BSTR invokeId) override { return Call(&Interface::CloseRequest, invokeId); }
    HRESULT GetTranslatedText(BSTR key, BSTR* text) override { return Call(&Interface::GetTranslatedText, key, text); }
    // Takes no system tag, unlike LockDataSet of IFdtContainer, because the control addresses its
    // own DTM. The result must be checked in addition to the HRESULT, since a refused lock can be
    // reported there.
    HRESULT LockDataSet(VARIANT_BOOL* result) override { return Call(&Interface::LockDataSet, result); }
    HRESULT UnlockDataSet(VARIANT_BOOL* result) override { return Call(&Interface::UnlockDataSet, result); }
    HRESULT GetVersionInfo(BSTR* version) override { return Call(&Interface::GetVersionInfo, version); }
    HRESULT GetDTMInfo(BSTR* information) override { return Call(&Interface::GetDTMInfo, information); }
    HRESULT GetItem(BSTR propertyName, VARIANT* value) override
    {
        return Call(&Interface::GetItem, propertyName, value);
    }
    // The value is a VARIANT passed by value, whereas GetItem fills one through a pointer. By
    // COM's rules the caller still owns the contents after SetItem and must clear what GetItem has
    // returned.
    HRESULT SetItem(BSTR propertyName, VARIANT value, VARIANT_BOOL* result) override
    {
        return Call(&Interface::SetItem, propertyName, value, result);
    }
    // The control is passed as IDispatch and goes to Call without any reference counting here. The
    // invokeId matters beyond this call, because UnregisterActiveXControl receives neither the
    // control nor the progId and can find the registration only by this id.
    HRESULT RegisterActiveXControl(BSTR progId, BSTR invokeId, IDispatch* control, VARIANT_BOOL lockDataSet,
                                   VARIANT_BOOL* result) override
    {
        return Call(&Interface::RegisterActiveXControl, progId, invokeId, control, lockDataSet, result);
    }
    HRESULT UnregisterActiveXControl(BSTR invokeId, VARIANT_BOOL unlockDataSet, VARIANT_BOOL* result) override
    {
        return Call(&Interface::UnregisterActiveXControl, invokeId, unlockDataSet, result);
    }
};

// Most methods here select their data by a store id, which GetFunctionId returns for a function
// call. A control that has only the function call therefore needs GetFunctionId first.
class ParameterAccessProxy final : public Proxy<IParameterAccess>
{
    using Proxy::Proxy;
    HRESULT GetLayoutDescription(BSTR progId, std::int32_t storeId, BSTR* layout) override
    {
        return Call(&Interface::GetLayoutDescription, progId, storeId, layout);
    }
    // Differs from GetViewData in its selection: this method takes a progId and a view id, the
    // other one a list of controls. The two integers have the same type, so swapping storeId and
    // viewId would go unnoticed by the compiler.
    HRESULT GetViewDataEx(BSTR progId, std::int32_t storeId, std::int32_t viewId, BSTR* viewData) override
    {
        return Call(&Interface::GetViewDataEx, progId, storeId, viewId, viewData);
    }
    HRESULT GetViewData(std::int32_t storeId, BSTR listOfControls, BSTR* viewData) override
    {
        return Call(&Interface::GetViewData, storeId, listOfControls, viewData);
    }
    // Fills two outputs, a number and a string. The caller needs both, and has to free the string.
    HRESULT GetParameterDescription(std::int32_t storeId, std::int32_t parameterId, std::int32_t* descriptionType,
                                    BSTR* controlData) override
    {
        return Call(&Interface::GetParameterDescription, storeId, parameterId, descriptionType, controlData);
    }
    // Reports a problem as text in error, not as a VARIANT_BOOL. A successful HRESULT alone
    // therefore does not prove that the value was accepted.
    HRESULT SetEngineeringValue(std::int32_t storeId, std::int32_t parameterId, BSTR value, BSTR* error) override
    {
        return Call(&Interface::SetEngineeringValue, storeId, parameterId, value, error);
    }
    // There is no output parameter, so the HRESULT is all that comes back from the call itself.
    // DtmNotification.h defines ValueReceived (100), sent with a parameter id, as the signal to
    // reload a value.
    HRESULT QueueParameterRequest(std::int32_t storeId, BSTR requester, std::int32_t parameterId, BSTR argument4,
                                  BSTR argument5) override
    {
        return Call(&Interface::QueueParameterRequest, storeId, requester, parameterId, argument4, argument5);
    }
    HRESULT Reserved13(BSTR argument1, BSTR argument2, BSTR argument3, BSTR argument4, BSTR argument5) override
    {
        return Call(&Interface::Reserved13, argument1, argument2, argument3, argument4, argument5);
    }
    // Both the requester and the flag are forwarded, even if the flag asks for the requests of all
    // requesters. The proxy does not decide which of them takes precedence.
    HRESULT FlushEditRequests(BSTR requester, VARIANT_BOOL fromAllRequesters, VARIANT_BOOL* result) override
    {
        return Call(&Interface::FlushEditRequests, requester, fromAllRequesters, result);
    }
    HRESULT FlushWriteEditRequests(BSTR requester, VARIANT_BOOL fromAllRequesters, VARIANT_BOOL* result) override
    {
        return Call(&Interface::FlushWriteEditRequests, requester, fromAllRequesters, result);
    }
    // One method serves several kinds of request, and requestKind selects between them. The value
    // is not checked here, so an unknown kind also reaches the target.
    HRESULT ManageEditSession(std::int32_t storeId, std::int32_t requestKind, BSTR argument,
                              VARIANT_BOOL* result) override
    {
        return Call(&Interface::ManageEditSession, storeId, requestKind, argument, result);
    }
    HRESULT GetFunctionId(BSTR functionCall, std::int32_t* storeId) override
    {
        return Call(&Interface::GetFunctionId, functionCall, storeId);
    }
    HRESULT GetViewLayoutDescription(BSTR progId, std::int32_t storeId, std::int32_t viewId, BSTR* layout) override
    {
        return Call(&Interface::GetViewLayoutDescription, progId, storeId, viewId, layout);
    }
};

class UserInteractionProxy final : public Proxy<IUserInteraction>
{
    using Proxy::Proxy;
    HRESULT ShowMessage(FdtMessageType type, BSTR title, BSTR text) override
    {
        return Call(&Interface::ShowMessage, type, title, text);
    }
    // The answer comes back through a pointer of type FdtPressedButton, which is a different type
    // from defaultButton. ShowMessage has no such output, so it cannot tell the caller what the
    // user did.
    HRESULT ShowDialog(FdtMessageType type, BSTR title, BSTR text, FdtMessageButtons buttons,
                       FdtMessageButton defaultButton, FdtPressedButton* answer) override
    {
        return Call(&Interface::ShowDialog, type, title, text, buttons, defaultButton, answer);
    }
};

class MethodInteractionProxy final : public Proxy<IMethodInteraction>
{
    using Proxy::Proxy;
    // The result concerns only the start of the method. Its pages and its end are notifications:
    // MethodPage (5000) and MethodHasEnded (5001), the latter also for a queued method that is
    // cancelled.
    HRESULT StartMethod(BSTR progId, BSTR methodName, VARIANT_BOOL* result) override
    {
        return Call(&Interface::StartMethod, progId, methodName, result);
    }
    // The first argument is forwarded despite its name, because the member pointer requires the
    // full parameter list of the interface method.
    HRESULT AbortMethod(BSTR unused, VARIANT_BOOL* result) override
    {
        return Call(&Interface::AbortMethod, unused, result);
    }
    HRESULT SetMethodResponse(BSTR page, VARIANT_BOOL* result) override
    {
        return Call(&Interface::SetMethodResponse, page, result);
    }
};

class TavrelAccessProxy final : public Proxy<ITavrelAccess>
{
    using Proxy::Proxy;
    HRESULT SetDTMShortAddress(std::int16_t pollingAddress, VARIANT_BOOL* result) override
    {
        return Call(&Interface::SetDTMShortAddress, pollingAddress, result);
    }
    // Two outputs belong together: the address is of use only if the HRESULT and result both
    // report success.
    HRESULT GetDTMShortAddress(std::int16_t* pollingAddress, VARIANT_BOOL* result) override
    {
        return Call(&Interface::GetDTMShortAddress, pollingAddress, result);
    }
    HRESULT OpenOnlineHelp(BSTR helpContext) override { return Call(&Interface::OpenOnlineHelp, helpContext); }
    HRESULT IsPrivateDialogEnabled(VARIANT_BOOL* enabled) override
    {
        return Call(&Interface::IsPrivateDialogEnabled, enabled);
    }
    HRESULT GetCachedInstrumentList(BSTR* instrumentList) override
    {
        return Call(&Interface::GetCachedInstrumentList, instrumentList);
    }
    // The list itself is not returned here. NewInstrumentList (601) brings it later, even after a
    // failed scan, so its arrival is no proof of success. InstrumentListProgress (600) and
    // InstrumentListCancelled (602) cover the other stages.
    HRESULT RefreshInstrumentList(VARIANT_BOOL* result) override
    {
        return Call(&Interface::RefreshInstrumentList, result);
    }
    HRESULT CancelRefreshInstrumentList(VARIANT_BOOL* result) override
    {
        return Call(&Interface::CancelRefreshInstrumentList, result);
    }
    // The argument is one byte, so it can hold 0 to 255. The event arrives with EventLogRead
    // (700), where an empty text means that the DTM rejected the request and the control must stop
    // waiting.
    HRESULT ReadEventLog(std::uint8_t eventToAcknowledge, VARIANT_BOOL* result) override
    {
        return Call(&Interface::ReadEventLog, eventToAcknowledge, result);
    }
    // ResetHasEnded (701) reports the end, also after a failed reset, so a control must not take
    // it as a success.
    HRESULT ResetMuxDevice(VARIANT_BOOL* result) override { return Call(&Interface::ResetMuxDevice, result); }
    HRESULT IsReadEventLogSupported(VARIANT_BOOL* supported) override
    {
        return Call(&Interface::IsReadEventLogSupported, supported);
    }
    HRESULT IsMuxKX10(VARIANT_BOOL* isMuxKX10) override { return Call(&Interface::IsMuxKX10, isMuxKX10); }
};

class TavrelAccess2Proxy final : public Proxy<ITavrelAccess2>
{
    using Proxy::Proxy;
    HRESULT GetDeviceType(BSTR* deviceType) override { return Call(&Interface::GetDeviceType, deviceType); }
    // Both ends of the range have the same type, with the lowest address first. Swapped pointers
    // would compile and return a reversed range.
    HRESULT GetDTMShortAddressRange(std::int16_t* lowest, std::int16_t* highest) override
    {
        return Call(&Interface::GetDTMShortAddressRange, lowest, highest);
    }
    HRESULT GetEventLogPageType(std::uint32_t* pageType) override
    {
        return Call(&Interface::GetEventLogPageType, pageType);
    }
};

// The parameters match those of RegisterActiveXControl and UnregisterActiveXControl in
// IDTMBaseServices. The interfaces are still separate, so a change to one pair does not carry over
// to the other.
class ControlRegistrationProxy final : public Proxy<IControlRegistration>
{
    using Proxy::Proxy;
    HRESULT RegisterControl(BSTR progId, BSTR invokeId, IDispatch* control, VARIANT_BOOL lockDataSet,
                            VARIANT_BOOL* result) override
    {
        return Call(&Interface::RegisterControl, progId, invokeId, control, lockDataSet, result);
    }
    HRESULT UnregisterControl(BSTR invokeId, VARIANT_BOOL unlockDataSet, VARIANT_BOOL* result) override
    {
        return Call(&Interface::UnregisterControl, invokeId, unlockDataSet, result);
    }
};

class DTMInfoAccessProxy final : public Proxy<IDTMInfoAccess>
{
    using Proxy::Proxy;
    // The reserved methods are passed to the target like the others, so their return codes come
    // from there and not from this class.
    HRESULT Reserved7() override { return Call(&Interface::Reserved7); }
    HRESULT Reserved8() override { return Call(&Interface::Reserved8); }
    HRESULT Reserved9() override { return Call(&Interface::Reserved9); }
    HRESULT GetTranslatedText(BSTR key, BSTR* text) override { return Call(&Interface::GetTranslatedText, key, text); }
    HRESULT Reserved11() override { return Call(&Interface::Reserved11); }
    HRESULT Reserved12() override { return Call(&Interface::Reserved12); }
    HRESULT Reserved13() override { return Call(&Interface::Reserved13); }
    HRESULT GetDtmStatus(BSTR* status) override { return Call(&Interface::GetDtmStatus, status); }
};

class AddressSettingAccessProxy final : public Proxy<IAddressSettingAccess>
{
    using Proxy::Proxy;
    HRESULT Reserved7() override { return Call(&Interface::Reserved7); }
    HRESULT Reserved8() override { return Call(&Interface::Reserved8); }
    HRESULT RegisterUI(IDispatch* control) override { return Call(&Interface::RegisterUI, control); }
    // The result is an unsigned byte, not a VARIANT_BOOL as elsewhere. VARIANT_TRUE is -1, and a
    // byte of 255 becomes 255 in a comparison, so comparing the result with VARIANT_TRUE can never
    // succeed.
    HRESULT ChangeDtmAddress(BSTR identity, std::uint8_t newAddress, BSTR* newTag, std::uint8_t* result) override
    {
        return Call(&Interface::ChangeDtmAddress, identity, newAddress, newTag, result);
    }
    HRESULT OpenOnlineHelp(BSTR topic) override { return Call(&Interface::OpenOnlineHelp, topic); }
    HRESULT GetInfoText(BSTR* text) override { return Call(&Interface::GetInfoText, text); }
    HRESULT IsPrivateDialogEnabled(VARIANT_BOOL* enabled) override
    {
        return Call(&Interface::IsPrivateDialogEnabled, enabled);
    }
    // Takes only a text, whereas ShowMessage of IUserInteraction also expects a type and a title.
    HRESULT ShowMessage(BSTR message) override { return Call(&Interface::ShowMessage, message); }
};

// The object is constructed during static initialization, in an unspecified order relative to the
// globals of other source files. Such globals must therefore not rely on these registrations from
// their own constructors. Its name can be the same in each proxy file because the unnamed
// namespace keeps it local.
const ProxyRegistration<DTMBaseServicesProxy, ParameterAccessProxy, UserInteractionProxy, MethodInteractionProxy,
                        TavrelAccessProxy, TavrelAccess2Proxy, ControlRegistrationProxy, DTMInfoAccessProxy,
                        AddressSettingAccessProxy>
    proxies;

} // namespace
