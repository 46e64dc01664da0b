/*
 * Answers calls from the user interfaces for layouts, parameter values, edit requests and message
 * boxes, and produces the documents that the frame application prints. Layout and value calls go
 * straight to the UI service of the device model, and exceptions become E_FAIL. Reads and writes
 * go to the edit session, which reaches the command queue through the callbacks made here.
 * Printing crosses threads: the DTM's thread queues a request and handles incoming calls while it
 * waits, and the command worker fills in the document and signals an event. The device model and
 * edit session are null until the device type is known.
 */
#include "core/DTMCoreImpl.h"

#include "DeviceModel/descriptions/IUIService.h"
#include "DeviceModel/methods/IOperations.h"
#include "fdt/UserInterfaces.h"
#include "framework/IDTMStatus.h"
#include "framework/base/LanguageSupport.h"
#include "framework/base/XMLLoader.h"
#include "framework/frame/FunctionManager.h"
#include "framework/frame/IDTMNotification.h"
#include "framework/frame/UserDialog.h"
#include "platform/Clock.h"
#include "platform/Event.h"
#include "platform/Numbers.h"

using namespace std::chrono_literals;

// Some user interfaces pass 0 instead of c_onlineStoreId.
static std::uint32_t ToStoreId(std::int32_t store)
{
    return store == 0 ? c_onlineStoreId : static_cast<std::uint32_t>(store);
}

// Calls `work` and stores the returned text in `result`. Returns E_FAIL if `work` throws an exception.
HRESULT CDTMCoreImpl::GetTextFromUIService(const SourceLocation& here, BSTR* result,
                                           const std::function<Text(IUIService&)>& work)
{
    Trace(here);
    Text text;
    const auto getText = [&] {
        // Thrown inside the lambda so that TryRun() turns a call made too early into E_FAIL.
        if (!m_deviceModel) throw CBaseException(here, BaseErrorCode::NotInitialized);
        text = work(m_deviceModel->GetUIService());
    };
    if (!TryRun(c_anyState, getText)) return E_FAIL;
    // Detach() hands the string over to the caller, who must free it. After a failure, `result` is
    // left untouched. It may be null, because _SetEngineeringValue() passes on its `error` pointer
    // unchecked.
    if (result) *result = Bstr(text).Detach();
    return S_OK;
}

HRESULT CDTMCoreImpl::_GetLayoutDescription(BSTR progId, std::int32_t store, BSTR* layout)
{
    // GetTextFromUIService() accepts a null pointer and would drop the text without an error, so
    // callers that need the text check first.
    if (!layout) return E_POINTER;
    return GetTextFromUIService(u"CDTMCoreImpl::_GetLayoutDescription", layout, [&](IUIService& ui) {
        return ui.GetLayoutDescription(GetUserInfo(), View(progId), ToStoreId(store));
    });
}

HRESULT CDTMCoreImpl::_GetViewDataEx(BSTR progId, std::int32_t store, std::int32_t viewId, BSTR* viewData)
{
    if (!viewData) return E_POINTER;
    return GetTextFromUIService(u"CDTMCoreImpl::_GetViewDataEx", viewData, [&](IUIService& ui) {
        return ui.GetViewData(GetUserInfo(), View(progId), ToStoreId(store), static_cast<std::uint32_t>(viewId));
    });
}

HRESULT CDTMCoreImpl::_GetViewData(std::int32_t store, BSTR listOfControls, BSTR* viewData)
{
    if (!viewData) return E_POINTER;
    return GetTextFromUIService(u"CDTMCoreImpl::_GetViewData", viewData,
                                [&](IUIService& ui) { return ui.GetViewData(ToStoreId(store), View(listOfControls)); });
}

HRESULT CDTMCoreImpl::_GetParameterDescription(std::int32_t store, std::int32_t parameterId,
                                               std::int32_t* descriptionType, BSTR* controlData)
{
    if (!controlData) return E_POINTER;
    return GetTextFromUIService(u"CDTMCoreImpl::_GetParameterDescription", controlData, [&](IUIService& ui) {
        const auto parameter = static_cast<std::uint32_t>(parameterId);
        if (!descriptionType) return ui.GetParameterDescription(ToStoreId(store), parameter);
        ParameterControlType type{};
        // Goes through a local variable so that `*descriptionType` changes only if the description
        // was read without an exception.
        const Text description = ui.GetParameterDescription(ToStoreId(store), parameter, type);
        *descriptionType = static_cast<std::int32_t>(type);
        return description;
    });
}

HRESULT CDTMCoreImpl::_SetEngineeringValue(std::int32_t store, std::int32_t parameterId, BSTR value, BSTR* error)
{
    // The UI service is not used here; the helper supplies the error handling and the text
    // transfer. S_OK only means that EnterValue() did not throw, so callers must also look at the
    // text in `error`.
    return GetTextFromUIService(u"CDTMCoreImpl::_SetEngineeringValue", error, [&](IUIService&) {
        return m_editSession->EnterValue(ToStoreId(store), static_cast<std::uint32_t>(parameterId), View(value));
    });
}

HRESULT CDTMCoreImpl::_GetViewLayoutDescription(BSTR progId, std::int32_t store, std::int32_t viewId, BSTR* layout)
{
    if (!layout) return E_POINTER;
    return GetTextFromUIService(u"CDTMCoreImpl::_GetViewLayoutDescription", layout, [&](IUIService& ui) {
        return ui.GetViewLayoutDescription(GetUserInfo(), View(progId), ToStoreId(store),
                                           static_cast<std::uint32_t>(viewId));
    });
}

// Despite its name, returns the id of the parameter store (online or offline) that a DTM function displays.
// `functionCall` identifies the DTM function.
HRESULT CDTMCoreImpl::_GetFunctionId(BSTR functionCall, std::int32_t* storeId)
{
    Trace(u"CDTMCoreImpl::_GetFunctionId");
    if (!storeId) return E_POINTER;
    const bool isRead = TryRun(c_anyState, [&] {
        // For a function that is neither online nor offline, `*storeId` keeps the caller's value
        // and the call still returns S_OK.
        const std::int32_t function = ReadFunctionId(View(functionCall));
        if (function == c_onlineFunctionId) *storeId = c_onlineStoreId;
        if (function == c_offlineFunctionId) *storeId = c_offlineStoreId;
    });
    return isRead ? S_OK : E_FAIL;
}

// Edit sessions

HRESULT CDTMCoreImpl::_ManageEditSession(std::int32_t store, std::int32_t requestKind, BSTR argument,
                                         VARIANT_BOOL* result)
{
    Trace(u"CDTMCoreImpl::_ManageEditSession");
    if (!result) return E_POINTER;
    *result = VARIANT_FALSE;
    const auto manage = [&] {
        const EditRequest request{.storeId = ToStoreId(store),
                                  .kind = static_cast<EditRequestKind>(requestKind),
                                  .argument = Text(View(argument))};
        // Set by Callback_PrepareToRelease(). Ending only the communication does not set it, so
        // requests still reach the edit session then.
        if (m_isReleasing) {
            Trace(u"CDTMCoreImpl::_ManageEditSession - shutting down!!!");
            // No requests are accepted now. Submit a write anyway, so that the user gets an error message.
            if (request.kind != EditRequestKind::WriteParameter) return;
        }
        if (!m_editSession) return;
        // The caller gets two answers: E_FAIL means that an exception occurred, while S_OK with
        // VARIANT_FALSE means that the request was not accepted.
        if (m_editSession->SubmitRequest(request)) *result = VARIANT_TRUE;
    };
    return TryRun(c_anyState, manage) ? S_OK : E_FAIL;
}

HRESULT CDTMCoreImpl::_QueueParameterRequest(std::int32_t store, BSTR requester, std::int32_t parameterId)
{
    Trace(u"CDTMCoreImpl::_QueueParameterRequest");
    const auto queue = [&] {
        if (!m_editSession) return;
        // The parameter id travels as text in `argument`. The requester is stored so that
        // _FlushEditRequests() can later drop the reads of one user interface and keep those of
        // the others.
        m_editSession->QueueRead({.storeId = ToStoreId(store),
                                  .kind = EditRequestKind::ReadParameter,
                                  .argument = NumberToText(parameterId),
                                  .requester = Text(View(requester))});
    };
    return TryRun(c_anyState, queue) ? S_OK : E_FAIL;
}

HRESULT CDTMCoreImpl::_FlushEditRequests(EditRequestKind kind, BSTR requester, VARIANT_BOOL allRequesters,
                                         VARIANT_BOOL* result)
{
    return HandleCall(u"CDTMCoreImpl::_FlushEditRequests", c_anyState, result, [&] {
        if (!m_editSession) return;
        // Comparing with VARIANT_FALSE accepts any nonzero value as true. VARIANT_TRUE is -1, so a
        // comparison with it would miss a caller that passes 1.
        m_editSession->DropRequests(kind, [&](const EditRequest& request) {
            return allRequesters != VARIANT_FALSE || request.requester == View(requester);
        });
    });
}

// The callbacks capture `this` and use m_commands. That works because m_commands is declared
// before m_editSession and therefore outlives it.
CEditSession::QueueAccess CDTMCoreImpl::CreateEditQueueAccess()
{
    return {.push =
                [this](EditRequest request, bool atFront) {
                    CommandRequest command{.code = CommandRequestCode::InvokeFunction,
                                           .editRequest = std::make_unique<EditRequest>(std::move(request))};
                    // Read through the command, because `request` has already been moved from.
                    // Requests that need no device stay executable while the DTM is offline.
                    command.worksOffline = !command.editRequest->NeedsDevice();
                    return atFront ? QueueCommandFront(std::move(command)) : QueueCommandBack(std::move(command));
                },
            .takeMatching =
                [this](const std::function<bool(const EditRequest&)>& selected) {
                    std::vector<EditRequest> taken;
                    // Other commands, such as ConnectMux, carry no edit request. The null check
                    // must come first, because `selected` receives a dereferenced pointer.
                    for (auto& request : m_commands.TakeIf(
                             [&](const auto& each) { return each->editRequest && selected(*each->editRequest); }))
                        taken.push_back(std::move(*request->editRequest));
                    return taken;
                },
            .getCount = [this] { return m_commands.GetCount(); }};
}

// Messages

HRESULT CDTMCoreImpl::_ShowMessage(FdtMessageType type, BSTR title, BSTR text)
{
    Trace(u"CDTMCoreImpl::_ShowMessage");
    // The result of TryRun() is ignored, so the caller gets S_OK even if the dialog could not be
    // shown.
    TryRun(c_anyState, [&] { CUserDialog(GetContainerServices()).ShowDialog(type, View(title), View(text)); });
    return S_OK;
}

HRESULT CDTMCoreImpl::_ShowDialog(FdtMessageType type, BSTR title, BSTR text, FdtMessageButtons buttons,
                                  FdtMessageButton defaultButton, FdtPressedButton* answer)
{
    Trace(u"CDTMCoreImpl::_ShowDialog");
    if (!answer) return E_POINTER;
    TryRun(c_anyState, [&] {
        *answer = CUserDialog(GetContainerServices()).ShowDialog(type, View(title), View(text), buttons, defaultButton);
    });
    return S_OK;
}

// Printing

// Returns the document that the frame application wants to print.
HRESULT CDTMCoreImpl::_GetDocumentation(BSTR functionCall, BSTR* documentation)
{
    return HandleCall(
        u"CDTMCoreImpl::_GetDocumentation", DTMCondition::DtmDocumentation, documentation, [&](Text& answer) {
            GetFunctionManager().CheckFunctionAvailable(ReadFunctionId(View(functionCall)), true);
            // WaitForDocument() handles incoming calls while it waits, so the frame application may request a second
            // document. Reject the second request by leaving `answer` empty.
            if (!m_deviceModel || m_isWaitingForDocument) return;
            // Shared with the queued command. If WaitForDocument() gives up while the worker is
            // still printing, the worker can finish with a valid object.
            const auto request = std::make_shared<DocumentationRequest>(Text(View(functionCall)));
            // Goes to the front so that printing does not wait behind queued reads and writes. It
            // is marked as working offline because the offline data set can be printed without a
            // connection.
            if (!QueueCommandFront({.code = CommandRequestCode::Print, .documentation = request, .worksOffline = true}))
                return;
            m_isWaitingForDocument = true;
            const std::u16string_view failure = WaitForDocument(request);
            m_isWaitingForDocument = false;
            // Read the document only on success. After a timeout, the worker may still be writing
            // to it.
            if (failure.empty())
                answer = request->document;
            else
                GetNotification().SignalError(GetLanguageText(failure));
        });
}

// Returns the key of an error message, or an empty string on success.
std::u16string_view CDTMCoreImpl::WaitForDocument(const std::shared_ptr<DocumentationRequest>& request)
{
    constexpr auto c_startTimeout = 5s;
    constexpr auto c_printTimeout = 1min;
    // Returns true only if the request was still queued, which means that the worker will not
    // execute it. Since the call removes the request, the conditions below must test it last.
    const auto removeFromQueue = [&] {
        return m_commands.RemoveIf([&](const auto& each) { return each->documentation == request; }) > 0;
    };
    // In both cases waiting longer may not help, because the other thread needs this one to
    // continue.
    const auto isWorkerBlockedByThisThread = [this] {
        return m_commands.IsWorkerWaitingForThisThread() || m_muxConnection.IsEventThreadWaitingForThisThread();
    };
    const auto start = Clock::GetMonotonicTime();
    // Handle COM calls while waiting, because the command worker may need the parent DTM, which runs on this thread.
    while (!WaitForObjectPumpingMessages(request->isFinished, 100ms)) {
        const auto waited = Clock::GetMonotonicTime() - start;
        // A running device method may be waiting for the user, who cannot respond until this function returns.
        if (m_deviceModel->GetOperations().IsMethodRunning() && removeFromQueue()) return u"ERROR_PRINT_DURING_METHOD";
        const bool isWorkerBlocked = isWorkerBlockedByThisThread();
        // A request that has not started is given up after 5 s, or at once if the worker is
        // blocked. If the worker has already taken it, nothing is removed and the next line
        // decides.
        if ((isWorkerBlocked || waited > c_startTimeout) && removeFromQueue()) return u"ERROR_PRINT_BUSY";
        // Reached with a request that is already running, or still queued within the first 5 s. At
        // 30 s, a running print continues if the worker is free but is given up if it is blocked.
        // Time counts from the start of the wait, not from the start of the blockage.
        if (waited > (isWorkerBlocked ? c_startTimeout : c_printTimeout)) return u"ERROR_PRINT_BUSY";
    }
    // The event tells that the worker is done, not that it succeeded: HandlePrint() also sets it
    // after an exception.
    return {};
}

void CDTMCoreImpl::HandlePrint(DocumentationRequest& request)
try {
    // Device values may only be read if the connected multiplexer is on the list of allowed multiplexers.
    const auto isAllowedMuxConnected = [this] {
        // If the identity check has a result other than confirmed, the answer is no. Only while
        // the result is unknown is the connected device type consulted, and only in a
        // communication state.
        if (m_identityCheck->IsConfirmed()) return true;
        return m_identityCheck->IsUnknown() && IsCommunicationState(GetStatus().GetState()) &&
               m_deviceModel->GetIdentificationService().IsExpectedDeviceTypeConnected();
    };
    // For the offline document the identity is not examined at all, and `mayRead` is false.
    const bool mayRead = ReadFunctionId(request.functionCall) == c_onlineFunctionId && isAllowedMuxConnected();
    request.document =
        m_deviceModel->GetDocumentationService().GetDocumentationForFunctionCall(request.functionCall, mayRead);
    // Set this after storing the document, because the waiting thread reads it as soon as the
    // event is set.
    request.isFinished.Set();
} catch (...) {
    LogException(Callback_GetTag());
    // Without this, the DTM's thread would keep waiting until its timeout expires.
    request.isFinished.Set();
}
