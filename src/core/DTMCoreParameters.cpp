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

// The functions in this file handle calls from the DTM's user interfaces for parameters, and create the documents that
// the frame prints.

// Some user interfaces pass 0 for the online store.
static std::uint32_t ToStoreId(std::int32_t store)
{
    return store == 0 ? c_onlineStore : static_cast<std::uint32_t>(store);
}

// Calls `work` and stores the text that it returns in `result`. If `work` throws an exception, logs it, leaves `result`
// unchanged and returns E_FAIL.
HRESULT CDTMCoreImpl::GetTextFromUIService(const SourceLocation& here, BSTR* result,
                                           const std::function<Text(IUIService&)>& work)
{
    Trace(here);
    Text text;
    const auto getText = [&] {
        if (!m_deviceModel) throw CBaseException(here, BaseErrorCode::NotInitialized);
        text = work(m_deviceModel->GetUIService());
    };
    if (!TryRun(c_anyState, getText)) return E_FAIL;
    if (result) *result = Bstr(text).Detach();
    return S_OK;
}

HRESULT CDTMCoreImpl::_GetLayoutDescription(BSTR progId, std::int32_t store, BSTR* layout)
{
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

HRESULT CDTMCoreImpl::_GetViewData(std::int32_t store, BSTR controls, BSTR* viewData)
{
    if (!viewData) return E_POINTER;
    return GetTextFromUIService(u"CDTMCoreImpl::_GetViewData", viewData,
                                [&](IUIService& ui) { return ui.GetViewData(ToStoreId(store), View(controls)); });
}

HRESULT CDTMCoreImpl::_GetParameterDescription(std::int32_t store, std::int32_t parameterId, std::int32_t* kind,
                                               BSTR* controlData)
{
    if (!controlData) return E_POINTER;
    return GetTextFromUIService(u"CDTMCoreImpl::_GetParameterDescription", controlData, [&](IUIService& ui) {
        const auto parameter = static_cast<std::uint32_t>(parameterId);
        if (!kind) return ui.GetParameterDescription(ToStoreId(store), parameter);
        DescriptionType type{};
        const Text description = ui.GetParameterDescription(ToStoreId(store), parameter, type);
        *kind = static_cast<std::int32_t>(type);
        return description;
    });
}

HRESULT CDTMCoreImpl::_SetEngineeringValue(std::int32_t store, std::int32_t parameterId, BSTR value, BSTR* error)
{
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

// Despite its name, returns a parameter store: the one that the function in `functionCall` shows to the user.
HRESULT CDTMCoreImpl::_GetFunctionId(BSTR functionCall, std::int32_t* store)
{
    Trace(u"CDTMCoreImpl::_GetFunctionId");
    if (!store) return E_POINTER;
    const bool isRead = TryRun(c_anyState, [&] {
        const std::int32_t function = ReadFunctionId(View(functionCall));
        if (function == c_onlineFunctionId) *store = c_onlineStore;
        if (function == c_offlineFunctionId) *store = c_offlineStore;
    });
    return isRead ? S_OK : E_FAIL;
}

// Edit sessions

HRESULT CDTMCoreImpl::_ManageEditSession(std::int32_t store, std::int32_t kind, BSTR text, VARIANT_BOOL* result)
{
    Trace(u"CDTMCoreImpl::_ManageEditSession");
    if (!result) return E_POINTER;
    *result = VARIANT_FALSE;
    const auto manage = [&] {
        const EditRequest request{
            .store = ToStoreId(store), .kind = static_cast<EditRequestKind>(kind), .argument = Text(View(text))};
        if (m_isReleasing) {
            Trace(u"CDTMCoreImpl::_ManageEditSession - shutting down!!!");
            // Ignore all requests except writes. SubmitRequest() rejects a write, too, but also tells the user that the
            // value is lost.
            if (request.kind != EditRequestKind::WriteParameter) return;
        }
        if (!m_editSession) return;
        if (m_editSession->SubmitRequest(request)) *result = VARIANT_TRUE;
    };
    return TryRun(c_anyState, manage) ? S_OK : E_FAIL;
}

HRESULT CDTMCoreImpl::_QueueParameterRequest(std::int32_t store, BSTR requester, std::int32_t parameterId)
{
    Trace(u"CDTMCoreImpl::_QueueParameterRequest");
    const auto queue = [&] {
        if (!m_editSession) return;
        m_editSession->QueueRead({.store = ToStoreId(store),
                                  .kind = EditRequestKind::ReadParameter,
                                  .argument = NumberToText(parameterId),
                                  .requester = Text(View(requester))});
    };
    return TryRun(c_anyState, queue) ? S_OK : E_FAIL;
}

HRESULT CDTMCoreImpl::_FlushEditRequests(EditRequestKind kind, BSTR requester, VARIANT_BOOL all, VARIANT_BOOL* result)
{
    return HandleCall(u"CDTMCoreImpl::_FlushEditRequests", c_anyState, result, [&] {
        if (!m_editSession) return;
        m_editSession->DropRequests(kind, [&](const EditRequest& request) {
            return all != VARIANT_FALSE || request.requester == View(requester);
        });
    });
}

CEditSession::Queue CDTMCoreImpl::CreateEditRequestQueue()
{
    return {.push =
                [this](EditRequest request, bool atFront) {
                    CommandRequest command{.code = CommandRequestCode::InvokeFunction,
                                           .edit = std::make_unique<EditRequest>(std::move(request))};
                    command.worksOffline = !command.edit->NeedsDevice();
                    return atFront ? QueueCommandFront(std::move(command)) : QueueCommandBack(std::move(command));
                },
            .takeMatching =
                [this](const std::function<bool(const EditRequest&)>& selected) {
                    std::vector<EditRequest> taken;
                    for (auto& request :
                         m_commands.TakeIf([&](const auto& each) { return each->edit && selected(*each->edit); }))
                        taken.push_back(std::move(*request->edit));
                    return taken;
                },
            .getCount = [this] { return m_commands.GetCount(); }};
}

// Messages

HRESULT CDTMCoreImpl::_ShowMessage(FdtMessageType type, BSTR title, BSTR text)
{
    Trace(u"CDTMCoreImpl::_ShowMessage");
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

// Returns a document that the frame prints. The command worker creates the document, and may need the parent to read
// values. The parent runs on this thread, so this thread serves incoming calls while it waits.
HRESULT CDTMCoreImpl::_GetDocumentation(BSTR functionCall, BSTR* documentation)
{
    return HandleCall(
        u"CDTMCoreImpl::_GetDocumentation", DTMCondition::DtmDocumentation, documentation, [&](Text& answer) {
            GetFunctionManager().CheckFunctionAvailable(ReadFunctionId(View(functionCall)), true);
            // m_isWaitingForDocument is true if WaitForDocument() is still running and has served this call.
            if (!m_deviceModel || m_isWaitingForDocument) return;
            const auto request = std::make_shared<DocumentationRequest>(Text(View(functionCall)));
            if (!QueueCommandFront({.code = CommandRequestCode::Print, .documentation = request, .worksOffline = true}))
                return;
            m_isWaitingForDocument = true;
            const std::u16string_view failure = WaitForDocument(request);
            m_isWaitingForDocument = false;
            if (failure.empty())
                answer = request->document;
            else
                GetNotification().SignalError(GetLanguageText(failure));
        });
}

// Waits until the document is finished. Returns an empty string on success, otherwise the key of an error message in
// the language file.
std::u16string_view CDTMCoreImpl::WaitForDocument(const std::shared_ptr<DocumentationRequest>& request)
{
    // Give up if printing has not started or not ended after these times. The command worker may be busy with another
    // command for minutes, and the parent may never respond.
    constexpr auto c_startTimeout = 5s;
    constexpr auto c_printTimeout = 1min;
    const auto removeFromQueue = [&] {
        return m_commands.RemoveIf([&](const auto& each) { return each->documentation == request; }) > 0;
    };
    // Returns true if this thread blocks the command worker, because it is serving a call from the command worker, or
    // from the thread that receives the parent's responses.
    const auto isWorkerBlockedByThisThread = [this] {
        return m_commands.IsWorkerWaitingForThisThread() || m_muxConnection.IsWaitingForThisThread();
    };
    const auto start = Clock::GetMonotonicTime();
    while (!WaitForObjectPumpingMessages(request->isFinished, 100ms)) {
        const auto waited = Clock::GetMonotonicTime() - start;
        // Methods ask the user questions, but the user cannot answer them while this thread is waiting.
        if (m_deviceModel->GetOperations().IsMethodRunning() && removeFromQueue()) return u"ERROR_PRINT_DURING_METHOD";
        const bool isWorkerBlocked = isWorkerBlockedByThisThread();
        if ((isWorkerBlocked || waited > c_startTimeout) && removeFromQueue()) return u"ERROR_PRINT_BUSY";
        if (waited > (isWorkerBlocked ? c_startTimeout : c_printTimeout)) return u"ERROR_PRINT_BUSY";
    }
    return {};
}

// Creates the document. If it shows the values in the multiplexer (the online function), and an allowed multiplexer is
// connected, outdated values are read again first.
void CDTMCoreImpl::HandlePrint(DocumentationRequest& request)
try {
    const auto isAllowedMuxConnected = [this] {
        if (m_identityCheck->IsConfirmed()) return true;
        return m_identityCheck->IsUnknown() && IsCommunicationState(GetStatus().GetState()) &&
               m_deviceModel->GetIdentificationService().IsExpectedDeviceTypeConnected();
    };
    const bool mayRead = ReadFunctionId(request.functionCall) == c_onlineFunctionId && isAllowedMuxConnected();
    request.document =
        m_deviceModel->GetDocumentationService().GetDocumentationForFunctionCall(request.functionCall, mayRead);
    request.isFinished.Set();
} catch (...) {
    LogException(Callback_GetTag());
    request.isFinished.Set();
}
