#include "framework/frame/FrameNotifier.h"

#include "common/Conversions.h"
#include "fdt/DtmNotification.h"
#include "fdt/IExplorerEvents.h"
#include "framework/IDTMStatus.h"
#include "framework/base/BaseException.h"
#include "framework/base/Logger.h"
#include "framework/base/XMLLoader.h"
#include "framework/frame/FrameInterfaces.h"
#include "framework/frame/FunctionManager.h"
#include "framework/frame/IUIManager.h"

// In log entries, FrameNotifier is called CDTMBaseImpl, because users search their logs for the name CDTMBaseImpl.

namespace {

bool IsTopologyScan(std::u16string_view response)
try {
    CXMLLoader::CheckNamespace(GetXMLLoader().LoadFromString(response, false), u"x-schema:DTMTopologyScanSchema.xml");
    return true;
} catch (...) {
    return false;
}

// Some frame applications understand only the results of topology scans. When another kind of scan has finished, they
// receive this empty topology scan instead of the real result.
constexpr std::u16string_view c_emptyTopologyScan =
    u"<?xml version='1.0'?>\t\t\t\t\t\t\t\t"
    u"<TopologyScan xmlns='x-schema:DTMTopologyScanSchema.xml' xmlns:dtminfo='x-schema:DTMInformationSchema.xml' "
    u"xmlns:fdt='x-schema:FDTDataTypesSchema.xml' >\t\t\t\t\t\t\t\t</TopologyScan>";

} // namespace

Bstr FrameNotifier::GetSystemTag() const { return Bstr(m_status.GetSystemTag()); }

void FrameNotifier::LogFailure(const SourceLocation& here, std::u16string_view failure, HRESULT result) const
{
    GetLogger().Log(LogLevel::Error, m_status.GetTag(), here, failure, CConversions::long_to_string(result));
}

// Calls a method of the frame application's IDtmEvents interface, if the frame has this interface. Logs failures.
template <typename... Parameters>
void FrameNotifier::CallDtmEvents(const SourceLocation& here, std::u16string_view failure,
                                  HRESULT (IDtmEvents::*event)(Parameters...),
                                  std::type_identity_t<Parameters>... arguments) const
try {
    const ComPtr<IDtmEvents> events = m_frameInterfaces.GetDtmEvents();
    const HRESULT result = events ? ((*events).*event)(arguments...) : S_OK;
    if (Failed(result)) LogFailure(here, failure, result);
} catch (...) {
    LogException(m_status.GetTag());
}

void FrameNotifier::SignalParameterChanged()
{
    CallDtmEvents(u"CDTMBaseImpl::SignalParameterChanged", u"OnParameterChanged failed!",
                  &IDtmEvents::OnParameterChanged, GetSystemTag().Get(), Bstr(u"").Get());
}

bool FrameNotifier::SignalSaveRequest()
try {
    constexpr auto here = u"CDTMBaseImpl::SignalSaveRequest";
    const ComPtr<IFdtContainer> container = m_frameInterfaces.GetContainer();
    if (!container) return false;
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    const HRESULT result = container->SaveRequest(GetSystemTag().Get(), &isAccepted);
    if (Failed(result))
        LogFailure(here, u"SaveRequest failed!", result);
    else if (isAccepted != VARIANT_TRUE)
        GetLogger().Log(LogLevel::Error, m_status.GetTag(), here, u"SaveRequest was not accepted!");
    return Succeeded(result) && isAccepted == VARIANT_TRUE;
} catch (...) {
    LogException(m_status.GetTag());
    return false;
}

void FrameNotifier::SignalFunctionChanged()
{
    CallDtmEvents(u"CDTMBaseImpl::SignalFunctionChanged", u"OnFunctionChanged failed!", &IDtmEvents::OnFunctionChanged,
                  GetSystemTag().Get());
}

void FrameNotifier::SignalFunctionFinished(std::u16string_view invokeId, bool success)
{
    m_eventQueue.AddEvent([this, id = Text(invokeId), success] {
        CallDtmEvents(u"CDTMBaseImpl::SignalFunctionFinished", u"OnInvokedFunctionFinished failed!",
                      &IDtmEvents::OnInvokedFunctionFinished, Bstr(id).Get(), ToVariantBool(success));
    });
}

void FrameNotifier::SingalApplicationClosed(std::u16string_view invokeId)
{
    CallDtmEvents(u"CDTMBaseImpl::SingalApplicationClosed", u"OnApplicationClosed failed!",
                  &IDtmEvents::OnApplicationClosed, Bstr(invokeId).Get());
}

void FrameNotifier::SignalPreparedToRelease()
{
    CallDtmEvents(u"CDTMBaseImpl::SignalPreparedToRelease", u"OnPreparedToRelease failed!",
                  &IDtmEvents::OnPreparedToRelease, GetSystemTag().Get());
}

void FrameNotifier::SignalScanResponse(std::u16string_view scanReference, std::u16string_view response)
{
    m_eventQueue.AddEvent(
        [this, id = Text(scanReference), document = Text(response)] { SendScanResponse(id, document); });
}

void FrameNotifier::SendScanResponse(std::u16string_view scanReference, std::u16string_view response) const
try {
    constexpr auto here = u"CDTMBaseImpl::SignalScanResponse";
    constexpr std::u16string_view c_failure = u"OnScanResponse failed!";
    const Bstr referenceText(scanReference);
    if (IsTopologyScan(response))
        CallDtmEvents(here, c_failure, &IDtmEvents::OnScanResponse, referenceText.Get(), Bstr(response).Get());
    else if (const ComPtr<IScanIdentificationEvents> events = m_frameInterfaces.GetScanIdentEvents()) {
        const HRESULT result = events->OnScanResponse(referenceText.Get(), Bstr(response).Get());
        if (Failed(result)) LogFailure(here, c_failure, result);
    } else if (m_status.GetFdtVersion() == FdtVersion::V1_2) {
        // Send an empty topology scan to tell the frame application that the scan has finished.
        if (const ComPtr<IDtmEvents> dtmEvents = m_frameInterfaces.GetDtmEvents())
            dtmEvents->OnScanResponse(referenceText.Get(), Bstr(c_emptyTopologyScan).Get());
    }
} catch (...) {
    LogException(m_status.GetTag());
}

void FrameNotifier::SignalError(std::u16string_view message)
{
    if (!m_frameInterfaces.GetContainer()) {
        const std::scoped_lock lock(m_earlyErrorsMutex);
        m_earlyErrors.emplace_back(message);
        return;
    }
    m_eventQueue.AddEvent([this, text = Text(message)] {
        CallDtmEvents(u"CDTMBaseImpl::SignalError", u"OnErrorMessage failed!", &IDtmEvents::OnErrorMessage,
                      GetSystemTag().Get(), Bstr(text).Get());
    });
}

void FrameNotifier::SignalEarlyErrors()
{
    std::vector<Text> errors;
    {
        const std::scoped_lock lock(m_earlyErrorsMutex);
        errors.swap(m_earlyErrors);
    }
    for (const Text& error : errors)
        SignalError(error);
}

void FrameNotifier::SignalOnlineStateChanged(bool isOnline)
{
    CallDtmEvents(u"CDTMBaseImpl::SignalOnlineStateChanged", u"OnOnlineStateChanged failed!",
                  &IDtmEvents::OnOnlineStateChanged, GetSystemTag().Get(), ToVariantBool(isOnline));
}

void FrameNotifier::SignalPreparedToReleaseCommunication()
{
    CallDtmEvents(u"CDTMBaseImpl::SignalPreparedToReleaseCommunication", u"OnPreparedToReleaseCommunication failed!",
                  &IDtmEvents::OnPreparedToReleaseCommunication, GetSystemTag().Get());
}

void FrameNotifier::SignalProgress(std::u16string_view title, std::int16_t percent, bool showProgress)
{
    const auto sendReport = [this, text = Text(title), percent, showProgress] {
        CallDtmEvents(u"CDTMBaseImpl::SignalProgress", u"OnProgress failed!", &IDtmEvents::OnProgress,
                      GetSystemTag().Get(), Bstr(text).Get(), percent, ToVariantBool(showProgress));
    };
    // A newer progress report may replace a queued report. But the last report of an operation, which has
    // `showProgress` set to false, must not be replaced, because it closes the frame application's progress display.
    m_eventQueue.AddEvent(sendReport, showProgress);
}

void FrameNotifier::MarkDataSetEqualToDevice() const
{
    m_status.SetIsModifiedInDevice(false);
    m_status.SetDataSetState(FdtDataSetState::AllDataLoaded);
}

void FrameNotifier::SignalUploadFinished(std::u16string_view invokeId, bool success)
{
    if (success) MarkDataSetEqualToDevice();
    m_eventQueue.AddEvent([this, id = Text(invokeId), success] {
        CallDtmEvents(u"CDTMBaseImpl::SignalUploadFinished", u"OnUploadFinished failed!", &IDtmEvents::OnUploadFinished,
                      Bstr(id).Get(), ToVariantBool(success));
    });
}

void FrameNotifier::SignalDownloadFinished(std::u16string_view invokeId, bool success)
{
    if (success) MarkDataSetEqualToDevice();
    m_eventQueue.AddEvent([this, id = Text(invokeId), success] {
        CallDtmEvents(u"CDTMBaseImpl::SignalDownloadFinished", u"OnDownloadFinished failed!",
                      &IDtmEvents::OnDownloadFinished, Bstr(id).Get(), ToVariantBool(success));
    });
}

void FrameNotifier::SignalPrint(std::int32_t functionId, bool checkPrintable)
try {
    const Text call = m_functions.CreatePrintFunctionCall(functionId, checkPrintable, FdtOperationPhase::NotSupported,
                                                          FdtApplicationId{});

    // Let the DTM's thread call the frame application's OnPrint(). OnPrint() might block until a worker thread has
    // created the document to print, so calling OnPrint() on that worker thread could cause a deadlock.
    m_eventQueue.AddEvent([this, call] {
        CallDtmEvents(u"CDTMBaseImpl::SignalPrint", u"OnPrint failed!", &IDtmEvents::OnPrint, GetSystemTag().Get(),
                      Bstr(call).Get());
    });
} catch (...) {
    LogException(m_status.GetTag());
}

bool FrameNotifier::SignalAuditTrailTransaction(bool start)
try {
    const ComPtr<IDtmAuditTrailEvents> auditTrail = m_frameInterfaces.GetAuditTrailEvents();
    if (!auditTrail) return false;
    const auto event = start ? &IDtmAuditTrailEvents::OnStartTransaction : &IDtmAuditTrailEvents::OnEndTransaction;
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    const HRESULT result = ((*auditTrail).*event)(GetSystemTag().Get(), &isAccepted);
    if (Succeeded(result) && isAccepted == VARIANT_TRUE) return true;
    LogFailure(u"CDTMBaseImpl::SignalAuditTrailTransaction",
               start ? u"OnStartTransaction failed!" : u"OnEndTransaction failed!", result);
    return false;
} catch (...) {
    LogException(m_status.GetTag());
    return false;
}

void FrameNotifier::SignalAuditTrailEvent(std::u16string_view eventDocument)
try {
    GetXMLLoader().Validate(u"CDTMBaseImpl::SignalAuditTrailEvent", eventDocument, true);
    if (const ComPtr<IDtmAuditTrailEvents> auditTrail = m_frameInterfaces.GetAuditTrailEvents())
        auditTrail->OnAuditTrailEvent(GetSystemTag().Get(), Bstr(eventDocument).Get());
} catch (...) {
    LogException(m_status.GetTag());
}

// Sends an event with both strings to the frame application. The DTM's own explorer view, if open, displays only
// `second`.
void FrameNotifier::NotifyExplorerView(HRESULT (IExplorerEvents::*event)(BSTR, BSTR), std::u16string_view first,
                                       std::u16string_view second) const
try {
    const ComPtr<IExplorerEvents> explorer = m_frameInterfaces.GetContainer().As<IExplorerEvents>();
    if (!explorer) return;
    ((*explorer).*event)(Bstr(first).Get(), Bstr(second).Get());
    m_userInterfaces.NotifyControl(u"Hallvik.ExplorerView", DtmNotification::ExplorerEvent, second);
} catch (...) {
    LogException(m_status.GetTag());
}

void FrameNotifier::SignalExplorerEvent1(std::u16string_view first, std::u16string_view second)
{
    NotifyExplorerView(&IExplorerEvents::OnExplorerEvent1, first, second);
}

void FrameNotifier::SignalExplorerEvent4(std::u16string_view first, std::u16string_view second)
{
    NotifyExplorerView(&IExplorerEvents::OnExplorerEvent4, first, second);
}

void FrameNotifier::SignalExplorerEvent3(std::u16string_view first, std::u16string_view second)
{
    NotifyExplorerView(&IExplorerEvents::OnExplorerEvent3, first, second);
}
