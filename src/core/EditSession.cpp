#include "core/EditSession.h"

#include "DeviceModel/IDeviceModel.h"
#include "DeviceModel/commands/CommunicationOptimizer.h"
#include "DeviceModel/commands/ICommandBasedCommunication.h"
#include "DeviceModel/commands/ICommunication.h"
#include "DeviceModel/commands/IIdentificationService.h"
#include "DeviceModel/commands/ParameterRequest.h"
#include "DeviceModel/dataset/AuditTransaction.h"
#include "DeviceModel/dataset/IDocumentationService.h"
#include "DeviceModel/dataset/IOnlineConsistencyService.h"
#include "DeviceModel/descriptions/IUIService.h"
#include "DeviceModel/parameters/IParameterBufferAdministration.h"
#include "DeviceModel/parameters/IParameters.h"
#include "DeviceModel/parameters/IVirtualMemory.h"
#include "DeviceModel/parameters/PrimitiveParameter.h"
#include "core/DeviceIdentityCheck.h"
#include "fdt/DtmNotification.h"
#include "framework/DTMBase.h"
#include "framework/IDTMStatus.h"
#include "framework/base/LanguageSupport.h"
#include "framework/data/PersistenceManager.h"
#include "framework/frame/IDTMNotification.h"
#include "framework/frame/UILayoutBuilder.h"
#include "framework/frame/UIManager.h"
#include "platform/Format.h"
#include "platform/Numbers.h"

static std::uint32_t GetParameterId(const EditRequest& request) { return ParseNumber<std::uint32_t>(request.argument); }

static bool IsEditAction(const EditRequest& request)
{
    return request.kind == EditRequestKind::RunPreEditActions || request.kind == EditRequestKind::RunPostEditAction;
}

bool EditRequest::NeedsDevice() const
{
    return storeId != c_offlineStoreId && kind != EditRequestKind::PrintDtmFunction;
}

CEditSession::CEditSession(CDTMBase& dtm, IDeviceModel& deviceModel, CDeviceIdentityCheck& identityCheck,
                           QueueAccess queue)
    : m_dtm(dtm),
      m_deviceModel(deviceModel),
      m_identityCheck(identityCheck),
      m_queue(std::move(queue)),
      m_unsentValues(deviceModel.GetParameters())
{
}

Text CEditSession::EnterValue(std::uint32_t store, std::uint32_t parameter, std::u16string_view value)
{
    const auto storeValue = [&] { return m_deviceModel.GetUIService().SetEngineeringValue(store, parameter, value); };
    const IVirtualMemory& online = m_deviceModel.GetParameters().GetVirtualMemory(c_onlineStoreId);
    if (store != c_onlineStoreId || !online.HasParameter(parameter)) return storeValue();
    const auto* const entered = dynamic_cast<const CPrimitiveParameter*>(online.GetParameter(parameter));
    return entered && entered->CanBeWritten() ? m_unsentValues.CreateEntry(parameter, storeValue) : storeValue();
}

void CEditSession::DiscardUnsentValues()
{
    m_unsentValues.DiscardAllEntries();
    m_deviceModel.GetAuditService().DiscardCachedEvents(c_onlineStoreId);
}

bool CEditSession::SubmitRequest(EditRequest request)
{
    ICommunicationOptimizer& optimizer = m_deviceModel.GetCommunicationService().GetCommunicationOptimizer();
    const bool isOnline = request.storeId != c_offlineStoreId;
    switch (request.kind) {
    case EditRequestKind::CancelConsistencyUpload:
        if (request.argument != u"CancelConsistencyUpload") return true;
        m_deviceModel.GetOnlineConsistencyService().CancelConsistencyUpload();
        m_identityCheck.ResetResult();
        return false;
    case EditRequestKind::DropQueuedReads:
        if (isOnline) DropRequests(EditRequestKind::ReadParameter, [](const EditRequest&) { return true; });
        return true;
    // Do not call DropRequests() here. It would also make the optimizer forget which reads are already queued, and the
    // same reads could be queued a second time.
    case EditRequestKind::DropQueuedWrites:
        if (isOnline)
            for (const EditRequest& write : m_queue.takeMatching(
                     [](const EditRequest& each) { return each.kind == EditRequestKind::WriteParameter; }))
                CleanUpDroppedRequest(write);
        return true;

    // Queue these requests even if m_softQueueLimit has been reached, so that no user input is lost.
    case EditRequestKind::AcceptChanges:
    case EditRequestKind::DiscardChanges:
        return m_queue.push(std::move(request), false);
    case EditRequestKind::WriteParameter:
        return QueueWrite(std::move(request));
    default:
        break;
    }

    if (m_queue.getCount() >= m_softQueueLimit) return false;
    switch (request.kind) {
    case EditRequestKind::BeginEditSession:
        optimizer.Clear();
        return m_queue.push(std::move(request), true);
    case EditRequestKind::PrintDtmFunction:
        return m_queue.push(std::move(request), true);
    case EditRequestKind::ReadParameter:
        return QueueRead(std::move(request));
    case EditRequestKind::RunPreEditActions:
    case EditRequestKind::RunPostEditAction:
        return QueueEditAction(std::move(request));
    default:
        return m_queue.push(std::move(request), false);
    }
}

// Queues a read, unless a queued command already reads the parameter.
bool CEditSession::QueueRead(EditRequest request)
{
    ICommunicationOptimizer& optimizer = m_deviceModel.GetCommunicationService().GetCommunicationOptimizer();
    const std::uint32_t parameter = GetParameterId(request);
    if (!optimizer.IsReadNeeded(parameter) || m_queue.push(std::move(request), false)) return true;
    optimizer.ForgetReadCommand(parameter);
    return false;
}

// Queues a write, which replaces older writes of the same parameter. Every change is still logged.
bool CEditSession::QueueWrite(EditRequest request)
{
    const std::uint32_t parameter = GetParameterId(request);
    m_deviceModel.GetCommunicationService().GetCommunicationOptimizer().ForgetReadCommand(parameter);
    if (request.storeId == c_offlineStoreId) return m_queue.push(std::move(request), true);

    const IVirtualMemory& store = m_deviceModel.GetParameters().GetVirtualMemory(c_onlineStoreId);
    if (!store.GetPrimitiveParameter(parameter).CanBeWritten()) return false;
    request.entryNumber = m_unsentValues.GetLatestEntryNumber(parameter);
    for (const EditRequest& older : m_queue.takeMatching([&](const EditRequest& each) {
             return each.kind == EditRequestKind::WriteParameter && each.storeId == request.storeId &&
                    each.argument == request.argument;
         }))
        request.auditEvents.insert(request.auditEvents.end(), older.auditEvents.begin(), older.auditEvents.end());
    for (Text& event : m_deviceModel.GetAuditService().TakeCachedEvents(c_onlineStoreId, parameter))
        request.auditEvents.push_back(std::move(event));
    const std::uint32_t entry = request.entryNumber;
    if (m_queue.push(std::move(request), true)) return true;
    m_unsentValues.DiscardEntry(parameter, entry);
    NotifyWriteFailed(parameter);
    return false;
}

void CEditSession::DropRequests(EditRequestKind kind, const std::function<bool(const EditRequest&)>& isMatch)
{
    for (const EditRequest& dropped :
         m_queue.takeMatching([&](const EditRequest& request) { return request.kind == kind && isMatch(request); }))
        CleanUpDroppedRequest(dropped);
    m_deviceModel.GetCommunicationService().GetCommunicationOptimizer().Clear();
}

// Queues the device methods that must run before or after a parameter is edited.
bool CEditSession::QueueEditAction(EditRequest request)
{
    if (!NeedsEditAction(request)) return false;

    // Show a message in all user interfaces until the device methods have finished.
    const XmlDocument page =
        LoadXml(u"<MethodPage><UILayoutDescription/><ControlData/><Response/></MethodPage>").document;
    CUILayoutBuilder layout(page);
    layout.AddGenericView(1, UILayoutManager::SingleColumn, false, 0);
    layout.AddCaptionControl(1, GetLanguageText(u"DTMCOREIMPL_EDITACTION_RUN"));
    m_dtm.GetUIManager().NotifyAllControls(DtmNotification::EditActionPage, layout.GetXML());
    if (m_queue.push(std::move(request), false)) return true;
    NotifyEditActionEnded();
    return false;
}

bool CEditSession::NeedsEditAction(const EditRequest& request) const
{
    if (request.kind == EditRequestKind::RunPreEditActions) {
        const XmlLoadResult data = LoadXml(m_deviceModel.GetUIService().GetViewData(request.storeId, request.argument));
        return data && data.document.RootElement().AttributeValue(u"preEditActionFlag") == u"1";
    }
    const IVirtualMemory& store = m_deviceModel.GetParameters().GetVirtualMemory(request.storeId);
    const auto* parameter = dynamic_cast<const CPrimitiveParameter*>(store.GetParameter(GetParameterId(request)));
    return parameter && parameter->GetPostEditAction() != 0;
}

void CEditSession::NotifyEditActionEnded() const
{
    m_dtm.GetUIManager().NotifyAllControls(DtmNotification::EditActionHasEnded, u"");
}

void CEditSession::HandleRequest(const EditRequest& request)
try {
    if (request.kind == EditRequestKind::PrintDtmFunction)
        return m_deviceModel.GetDocumentationService().RequestPrint(ParseNumber<std::int32_t>(request.argument));
    if (request.storeId == c_offlineStoreId)
        HandleDataSetRequest(request);
    else if (IsCommunicationState(m_dtm.GetStatus().GetState()))
        HandleDeviceRequest(request);
    else
        return DropRequestAndReportLoss(request);
    if (IsEditAction(request)) NotifyEditActionEnded();
} catch (...) {
    LogException(m_dtm.GetStatus().GetTag());
    CleanUpDroppedRequest(request);
}

void CEditSession::CleanUpDroppedRequest(const EditRequest& request)
{
    if (request.kind == EditRequestKind::WriteParameter)
        m_unsentValues.DiscardEntry(GetParameterId(request), request.entryNumber);
    if (request.kind == EditRequestKind::ReadParameter)
        m_deviceModel.GetCommunicationService().GetCommunicationOptimizer().ForgetReadCommand(GetParameterId(request));
    if (IsEditAction(request)) NotifyEditActionEnded();
}

void CEditSession::DropRequestAndReportLoss(const EditRequest& request)
{
    CleanUpDroppedRequest(request);
    if (request.kind == EditRequestKind::WriteParameter && request.storeId != c_offlineStoreId)
        NotifyWriteFailed(GetParameterId(request));
}

void CEditSession::NotifyWriteFailed(std::uint32_t parameter) const
{
    const Text label =
        m_deviceModel.GetParameters().GetVirtualMemory(c_onlineStoreId).GetParameter(parameter)->GetLabel();
    m_dtm.GetNotification().SignalError(Format(GetLanguageText(u"ERROR_WRITING_PARAM"), GetLanguageText(label)));
}

void CEditSession::HandleDeviceRequest(const EditRequest& request)
{
    if (IsEditAction(request)) ExecuteEditAction(request);
    if (!m_identityCheck.EnsureIdentityConfirmed()) {
        if (!IsEditAction(request)) DropRequestAndReportLoss(request);
        return;
    }
    ICommunication& communication = m_deviceModel.GetCommunicationService();
    switch (request.kind) {
    case EditRequestKind::ReadParameter:
        return communication.ReadParameter(GetParameterId(request));
    case EditRequestKind::WriteParameter:
        return WriteToDevice(request);
    case EditRequestKind::ExecuteCommand:
        return communication.HandleCommunicationRequest(
            {.kind = ParameterRequest::Kind::ExecuteCommand, .commandXml = request.argument});
    default:
        return;
    }
}

void CEditSession::WriteToDevice(const EditRequest& request)
{
    const std::uint32_t id = GetParameterId(request);
    CPrimitiveParameter& parameter =
        m_deviceModel.GetParameters().GetVirtualMemory(c_onlineStoreId).GetPrimitiveParameter(id);
    ICommunication& communication = m_deviceModel.GetCommunicationService();
    dynamic_cast<ICommandBasedCommunication&>(communication).ReadParametersOfWriteCommand(id);
    const bool isAccepted = m_unsentValues.SendEntry(id, request.entryNumber, [&] {
        // WriteParameter() clears this flag if the device rejects the value.
        parameter.SetAvailable(true);
        communication.WriteParameter(id, true);
        return parameter.IsValueAvailable();
    });
    if (!isAccepted) {
        NotifyWriteFailed(id);

        // The device rejected the new value, and the parameter is now marked as unavailable. Read the old value again
        // to make the parameter available.
        return communication.ReadParameter(id);
    }
    if (request.auditEvents.empty()) return;

    IAuditService& audit = m_deviceModel.GetAuditService();
    const AuditTransaction transaction(audit);
    if (!transaction.IsOpen()) return;
    for (const Text& event : request.auditEvents)
        audit.LogEvent(event);
}

void CEditSession::ExecuteEditAction(const EditRequest& request)
{
    const bool isBefore = request.kind == EditRequestKind::RunPreEditActions;
    if (!m_deviceModel.GetIdentificationService().IsExpectedDeviceTypeConnected())
        return m_dtm.GetNotification().SignalError(
            GetLanguageText(isBefore ? u"PREEDIT_ACTION_DEVICE_DISCONNECT" : u"POSTEDIT_ACTION_DEVICE_DISCONNECT"));
    IUIService& ui = m_deviceModel.GetUIService();
    if (isBefore)
        ui.ExecutePreEditActions(request.storeId, request.argument);
    else
        ui.ExecutePostEditAction(request.storeId, GetParameterId(request));
}

void CEditSession::HandleDataSetRequest(const EditRequest& request)
{
    switch (request.kind) {
    case EditRequestKind::ReadParameter:
        // This read request is for a value in the data set, so there is nothing to read from the device.
        return CleanUpDroppedRequest(request);
    case EditRequestKind::AcceptChanges:
        return AcceptDataSetChanges();
    case EditRequestKind::DiscardChanges:
        return DiscardDataSetChanges();
    case EditRequestKind::AddUserDocumentation:
        return RegisterFunctionDocumentation(request.argument);
    case EditRequestKind::LogAuditTrailEvent: {
        IAuditService& audit = m_deviceModel.GetAuditService();
        if (const AuditTransaction transaction(audit); transaction.IsOpen()) audit.LogEvent(request.argument);
        return;
    }
    default:
        return;
    }
}

void CEditSession::AcceptDataSetChanges()
{
    IAuditService& audit = m_deviceModel.GetAuditService();
    const bool hasChanged =
        m_deviceModel.GetParameters().GetVirtualMemory(c_offlineStoreId).GetBufferAdministration().ApplyBeforeImage();
    if (const AuditTransaction transaction(audit); transaction.IsOpen())
        audit.CommitCachedEvents(c_offlineStoreId);
    else
        audit.DiscardCachedEvents(c_offlineStoreId);
    if (!hasChanged) return;

    m_dtm.GetStatus().SetDataSetState(FdtDataSetState::ValidModified);
    m_dtm.GetPersistenceManager().SetModified();
    m_dtm.GetPersistenceManager().SaveRequest();
}

void CEditSession::DiscardDataSetChanges()
{
    m_deviceModel.GetParameters().GetVirtualMemory(c_offlineStoreId).GetBufferAdministration().RefreshBeforeImage();
    m_deviceModel.GetAuditService().DiscardCachedEvents(c_offlineStoreId);
}

// `document` has this form:
//
//     <UserDocumentation functionId='..'><DocumentationData>..</DocumentationData></UserDocumentation>
void CEditSession::RegisterFunctionDocumentation(const Text& document)
{
    const XmlDocument loaded = LoadXml(document).document;
    const Text function = loaded.SelectOne(u"//UserDocumentation").AttributeValue(u"functionId").value_or(Text());
    m_deviceModel.GetDocumentationService().RegisterFunctionDocumentation(
        ParseNumber<std::int32_t>(function), loaded.SelectOne(u"//UserDocumentation/DocumentationData").ToXml());
}
