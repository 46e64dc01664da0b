/*
 * Builds the window from the DTM's layout and keeps it in step with the DTM's notifications.
 * CreateUI() connects the helpers, builds the layout and then starts the device checks. UpdateUI()
 * offers a notification to m_deviceChecks and m_methods first, and handles it here only if neither
 * takes it. Those two helpers and m_isOnline are the shared state that decides whether values can
 * be edited, buttons can be used and a new layout can be loaded. A change from offline to online
 * runs through OnConnected(), which forgets the old values and starts the checks and reads again.
 * Requests need m_parameterAccess, so they only work between CreateUI() and Shutdown().
 */
#include "ui/online/OnlineEditModel.h"

#include "fdt/DtmNotification.h"
#include "fdt/ITavrelAccess.h"
#include "fdt/ITavrelAccess2.h"
#include "fdt/IUserInteraction.h"
#include "fdt/UserInterfaces.h"
#include "platform/Numbers.h"
#include "ui/framework/ActionArea.h"
#include "ui/framework/DtmInfo.h"
#include "ui/framework/NavigationArea.h"
#include "ui/framework/SharedIcons.h"
#include "ui/framework/StatusArea.h"
#include "ui/framework/TextProvider.h"
#include "ui/framework/ToolbarArea.h"
#include "ui/framework/UIController.h"
#include "ui/framework/views/FdtControlFactory.h"
#include "ui/online/ConsistencyView.h"
#include "ui/online/ReadEventLogView.h"

using namespace std::chrono_literals;

// The window, buttons and notifications of the online user interface. See OnlineEditModelValues.cpp for the views and
// their values.

void COnlineEditModel::CreateUI()
{
    CUIController& controller = *GetUIController();
    m_parameterAccess = GetDtm().As<IParameterAccess>();
    m_methods.Init(controller, m_parameterAccess);
    m_methods.SetProgId(GetProgId());
    m_deviceChecks.Init(controller, m_parameterAccess, *GetTextResource());
    controller.GetControlFactory().SetCustomFactory(&m_controlFactory);
    controller.SetNavigationPaneRatio(0.25);
    // Both views must be added before BuildLayout(), which translates the event log and gives it a
    // navigation entry only if GetEventLog() finds it.
    AddView(Progress, std::make_unique<CConsistencyView>());
    AddEventLog();
    ReadCyclicInterval();
    BuildLayout();
    StartDeviceChecks();
}

void COnlineEditModel::Shutdown()
{
    // The timers stop first, so that neither sends another read while the window is being taken
    // down. SendRequest() returns false without m_parameterAccess, so the requests below must be
    // sent before the pointer is cleared.
    m_cyclicReadTimer.StopTimer();
    m_readRetryTimer.StopTimer();
    if (m_methods.IsRunning()) m_methods.AbortMethod();
    SendRequest(EditRequestKind::DropQueuedReads, {});
    if (m_deviceChecks.GetState() == CConsistencyUploaderProxy::Running)
        SendRequest(EditRequestKind::CancelConsistencyUpload, u"CancelConsistencyUpload");
    m_parameterAccess = nullptr;
    m_methods.ReleaseDtm();
    m_deviceChecks.ReleaseDtm();
    if (CReadEventLogView* log = GetEventLog()) log->ReleaseDtm();
    CEditModelBase::Shutdown();
}

// While a method page is shown, only the method decides: its page can be edited when it waits for
// the user, whatever m_isOnline says. Otherwise the device must be online and the base class must
// agree.
bool COnlineEditModel::IsEditable() const
{
    if (m_methods.IsPageShown()) return m_methods.IsWaitingForUser();
    return m_isOnline && CEditModelBase::IsEditable();
}

// Refuses without offering a choice. RequestClose() is the path on which the user can decide to
// close despite a running method.
bool COnlineEditModel::CanClose()
{
    if (!m_methods.IsRunning()) return true;
    const Bstr title(GetTextResource()->GetText(u"ONLINEUI_MSGBOX_TITLE"));
    const Bstr text(GetTextResource()->GetText(u"ONLINEUI_CANNOT_CLOSE_UI"));
    if (const auto user = GetDtm().As<IUserInteraction>())
        user->ShowMessage(FdtMessageType::Information, title.Get(), text.Get());
    return false;
}

void COnlineEditModel::ReadCyclicInterval()
try {
    const Variant interval = GetDtmItem(u"CyclicTimeInterval");
    // Intervals below 10 ms are raised, so 3 becomes 10 ms, while 2000 stays 2000 ms. If the item
    // is missing, the default of 5000 ms remains.
    if (!interval.IsEmpty()) m_cyclicReadInterval = std::max(10ms, std::chrono::milliseconds(VariantToUInt(interval)));
} catch (const ComError&) { // The interval is not a number. Keep the default.
}

Variant COnlineEditModel::GetDtmItem(std::u16string_view name) const
{
    Variant value;
    const ComPtr<IDTMBaseServices> services = GetDtmServices();
    if (services && Failed(services->GetItem(Bstr(name).Get(), value.Out()))) return {};
    return value;
}

bool COnlineEditModel::IsCheckNeeded(std::u16string_view itemName) const
{
    const Text answer = VariantToText(GetDtmItem(itemName));
    // Everything except these two texts counts as yes, so a property that cannot be read leads to
    // a check instead of skipping it.
    return answer != u"0" && answer != u"false";
}

// The window

void COnlineEditModel::AddEventLog()
{
    std::uint32_t type = 0;
    // The type stays 0 if the DTM lacks ITavrelAccess2. Then, as for any type other than 1 and 2,
    // no view is added and GetEventLog() returns null, which callers must expect.
    if (const auto dtm = GetDtm().As<ITavrelAccess2>()) dtm->GetEventLogPageType(&type);
    const auto dtm = GetDtm().As<ITavrelAccess>();
    if (type == 1) AddView(EventLog, std::make_unique<CReadEventLogView>(dtm));
    if (type == 2) AddView(EventLog, std::make_unique<CReadEventLogView2>(dtm));
}

CReadEventLogView* COnlineEditModel::GetEventLog() const
{
    // CReadEventLogView2 derives from CReadEventLogView, so this cast finds both kinds of event
    // log.
    return dynamic_cast<CReadEventLogView*>(GetUIController()->GetView(EventLog));
}

void COnlineEditModel::ReloadLayout()
{
    // The test is for Idle, not for Running, so checks that have been prepared or have ended
    // without returning to Idle also postpone the layout. The flag stays set until BuildLayout()
    // clears it.
    m_isLayoutOutdated = m_methods.IsRunning() || m_deviceChecks.GetState() != CConsistencyUploaderProxy::Idle;
    if (!m_isLayoutOutdated) BuildLayout();
}

void COnlineEditModel::BuildLayout()
{
    m_isLayoutOutdated = false;
    CUIController& controller = *GetUIController();
    if (!GetDtm() || !controller.GetNavigationArea()) return; // The window was closed.
    SetUpActionArea();
    ShowIdentification();
    ReadOnlineState();
    if (CReadEventLogView* log = GetEventLog()) log->UpdateTexts();
    LoadLayout();
    // Fetched only now, because a pointer obtained before LoadLayout() could be dangling.
    CNavigationArea* navigation = controller.GetNavigationArea();
    if (!navigation) return; // The frame application closed the window during LoadLayout().
    if (!navigation->GetSelectedEntry()) navigation->SelectFirstEntry(); // The selected entry may no longer exist.
    // Remember whether the layout hides the navigation tree. While a device method is running, the tree is always
    // hidden, so we cannot tell. In that case, assume that the layout shows the tree.
    if (!m_isNavigationHidden) m_isNavigationHidden = !m_methods.IsRunning() && controller.IsNavigationTreeHidden();
    // This must follow the test above, because it may hide the tree itself. Once
    // m_isNavigationHidden has a value, later layouts do not change it, so the user's choice
    // survives a reload.
    UpdateToolbarAndNavigation();
    navigation->ExpandAll();
    SetUpToolbar();
}

void COnlineEditModel::SetUpActionArea()
{
    CActionArea& area = *GetUIController()->GetActionArea();
    CStatusArea& status = *GetUIController()->GetStatusArea();
    // BuildLayout() runs again after a language change. Removing the buttons first avoids
    // duplicates and gives the new ones the current texts.
    area.RemoveButton(Help);
    area.RemoveButton(Close);
    area.AddButton(Help, GetTextResource()->GetText(u"BUTTON_HELP"));
    area.AddButton(Close, GetTextResource()->GetText(u"BUTTON_CLOSE"));
    UpdateButtonStates();
    status.SetLockState(CStatusArea::DeviceUnlocked);
    status.SetDirectMode(true);
}

void COnlineEditModel::UpdateButtonStates()
{
    CActionArea* area = GetUIController()->GetActionArea();
    if (!area) return;
    // The order matters: this call sets the state of all buttons, and the code below can only take
    // Help away again. isHelpAllowed starts as false, so Help is also disabled if the DTM does not
    // fill it in.
    area->EnableAllButtons(!m_methods.IsRunning());
    const auto dtm = GetDtm().As<ITavrelAccess>();
    VARIANT_BOOL isHelpAllowed = VARIANT_FALSE;
    if (dtm) dtm->IsPrivateDialogEnabled(&isHelpAllowed);
    if (dtm && isHelpAllowed != VARIANT_TRUE) area->EnableButton(Help, false);
}

void COnlineEditModel::UpdateToolbarAndNavigation()
{
    CUIController& controller = *GetUIController();
    controller.HideToolbar(m_methods.IsRunning());
    // When the method ends, this brings back the state that the layout or the user chose. Before
    // the first layout there is no such state, and the tree is shown.
    controller.HideNavigationTree(m_methods.IsRunning() || m_isNavigationHidden.value_or(false));
    UpdateButtonStates();
}

void COnlineEditModel::SetUpToolbar()
{
    CToolbarArea* toolbar = GetUIController()->GetToolbarArea();
    if (!toolbar) return;
    toolbar->RemoveButton(ToggleNavigation);
    toolbar->RemoveButton(Print);
    // Reading the optional without a test relies on BuildLayout(), which gives it a value before
    // calling this function.
    toolbar->AddButtonWithIcon(ToggleNavigation, CSharedIcons::GetIcon(20),
                               *m_isNavigationHidden ? CToolbarArea::ToggleUnchecked : CToolbarArea::ToggleChecked,
                               GetTextResource()->GetText(u"TOOLBAR_SHOW_NAV_TREE"));
    toolbar->AddButtonWithIcon(Print, CSharedIcons::GetIcon(21), CToolbarArea::Push,
                               GetTextResource()->GetText(u"TOOLBAR_PRINT_UI"));
}

// An unknown connection state counts as offline here, whereas OnDtmInfoUpdate() keeps the previous
// state if the information has none.
void COnlineEditModel::ReadOnlineState() { m_isOnline = RequestDtmInfo(GetDtmServices()).IsOnline().value_or(false); }

// Loads the navigation tree from the DTM.
void COnlineEditModel::LoadLayout()
{
    if (!m_parameterAccess) return;
    Bstr layout;
    ThrowIfFailed(m_parameterAccess->GetLayoutDescription(Bstr(GetProgId()).Get(), c_onlineStoreId, layout.Out()));
    const XmlDocument document = LoadXml(layout).document;
    const XmlNode navigation = document ? document.SelectOne(u"//NavigationArea") : XmlNode();
    // The DTM's layout does not mention the built-in event log, so its entry is added to the XML
    // before loading. The id links the entry to the view that AddEventLog() created.
    if (navigation && GetEventLog()) {
        const XmlNode entry = navigation.Append(XmlNode::CreateElement(u"Entry"));
        entry.SetAttribute(u"label", u"Read Event Log");
        entry.SetAttribute(u"assignedApplicationViewId", NumberToText(std::int32_t{EventLog}));
    }
    // The labels may have changed, so remove the views. Each view is created again when the user next opens it.
    for (const int id : std::exchange(m_dtmViewIds, {}))
        GetUIController()->RemoveView(id);
    if (document) GetUIController()->LoadLayout(document.ToXml());
}

void COnlineEditModel::StartDeviceChecks()
{
    if (!m_parameterAccess) return;
    // One needed check is enough to start. Since missing properties count as needed, only a clear
    // no to both skips the session.
    if (!IsCheckNeeded(u"IsIdentityCheckNeeded") && !IsCheckNeeded(u"IsConsistencyUploadNeeded")) return;
    // Prepare before sending the request, so that m_deviceChecks is ready for notifications as
    // soon as the DTM begins.
    m_deviceChecks.PrepareForDeviceChecks();
    if (!SendRequest(EditRequestKind::BeginEditSession, {}))
        m_deviceChecks.ClosePageUnlessRunning(); // The DTM rejected the request, so no check will start.
}

// Buttons

bool COnlineEditModel::OnActionEvent(CActionEvent& event)
{
    CUIController& controller = *GetUIController();
    // Cases that leave m_skipsViewRefresh unset, such as Help, make HandleEvent() refresh the
    // active view afterwards.
    switch (event.GetActionId()) {
    case Close:
        m_skipsViewRefresh = true;
        RequestClose();
        break;
    case ToggleNavigation:
        m_skipsViewRefresh = true;
        controller.HideNavigationTree(event.GetCheckState() != CActionEvent::Checked);
        // Ask the controller for the resulting state instead of assuming that the request took
        // effect.
        m_isNavigationHidden = controller.IsNavigationTreeHidden();
        break;
    case Print:
        m_skipsViewRefresh = true;
        // The frame application may open a dialog. Inside this event handler, the dialog would block the DTM's
        // notifications.
        m_postponedCalls.Post([this] { RequestPrint(); });
        break;
    case Help:
        if (const auto dtm = GetDtm().As<ITavrelAccess>()) dtm->OpenOnlineHelp(Bstr(u"4").Get());
        break;
    default:
        break;
    }
    return true;
}

void COnlineEditModel::RequestClose()
{
    // Disabled at once, so that a second click cannot send another request while the question or
    // the closing is pending.
    GetUIController()->GetActionArea()->EnableButton(Close, false);
    if (m_methods.IsRunning()) {
        const auto user = GetDtm().As<IUserInteraction>();
        if (!user) return;
        const Bstr title(GetTextResource()->GetText(u"ONLINEUI_MSGBOX_TITLE"));
        const Bstr text(GetTextResource()->GetText(u"ONLINEUI_CANNOT_CLOSE_UI"));
        // Only an explicit Yes closes the window. An unanswered question leaves None, which is
        // treated like No.
        FdtPressedButton answer = FdtPressedButton::None;
        ThrowIfFailed(user->ShowDialog(FdtMessageType::Question, title.Get(), text.Get(), FdtMessageButtons::YesNo,
                                       FdtMessageButton::No, &answer));
        // The method may have ended while the question was open, so the button states are worked
        // out afresh.
        if (answer != FdtPressedButton::Yes) return UpdateButtonStates();
    }
    // This only asks for the window to be closed. A method that is still running is aborted later,
    // in Shutdown().
    if (const ComPtr<IDTMBaseServices> services = GetDtmServices()) services->CloseRequest(Bstr(GetInvokeId()).Get());
}

void COnlineEditModel::RequestPrint()
{
    // The window may be closed during SetItem(), so the guard delays its deletion until this
    // function returns.
    const CUIController::DeletionGuard guard(*GetUIController());
    VARIANT_BOOL ignored = VARIANT_FALSE;
    if (const ComPtr<IDTMBaseServices> services = GetDtmServices())
        services->SetItem(Bstr(u"PrintRequest").Get(), Variant::FromInteger(VT_INT, c_onlineFunctionId), &ignored);
}

bool COnlineEditModel::OnCommandEvent(CCommandEvent& event)
{
    m_methods.StartMethod(event.GetTag());
    return true;
}

// Notifications from the DTM

void COnlineEditModel::UpdateUI(std::int32_t notificationCode, std::u16string_view notificationText)
try {
    // A notification that a helper has handled must go no further, or it would also trigger the
    // reloads below.
    if (m_deviceChecks.UpdateUI(notificationCode, notificationText) ||
        m_methods.UpdateUI(notificationCode, notificationText))
        return;
    switch (notificationCode) {
    case DtmNotification::DtmInfoChanged:
        return OnDtmInfoUpdate(notificationText);
    case DtmNotification::ValueReceived:
    case DtmNotification::ValueChanged:
        return OnParameterChanged(notificationText);
    case DtmNotification::ObservedValueChanged:
        // The layout itself may depend on this value, so the view is created again. After a
        // download or upload, refreshing the values is enough.
        return ReloadActiveView();
    case DtmNotification::LayoutChanged:
        return ReloadLayout();
    case DtmNotification::DownloadHasEnded:
    case DtmNotification::UploadHasEnded:
        return RefreshActiveView();
    case DtmNotification::EventLogRead:
    case DtmNotification::ResetHasEnded:
        // The controller notifies only the active view, but the event log always needs these notifications.
        if (CReadEventLogView* log = GetEventLog(); log && GetUIController()->GetActiveViewId() != EventLog)
            log->UpdateUI(notificationCode, notificationText);
        return;
    default:
        return;
    }
} catch (...) {
    // The DTM does not expect a reply to a notification, so do not report the error.
}

void COnlineEditModel::OnDtmInfoUpdate(std::u16string_view dtmInfoXml)
{
    const auto info = ParseDtmInfo(dtmInfoXml);
    CUIController& controller = *GetUIController();
    if (const std::optional<bool> isOnline = info.IsOnline()) {
        const bool wasOnline = std::exchange(m_isOnline, *isOnline);
        // Once offline, no response will come, so the log must stop waiting for one. m_isOnline
        // has already been updated, so the log's buttons follow the new state.
        if (CReadEventLogView* log = GetEventLog(); log && !m_isOnline) log->StopWaitingForResponse();
        // Close the progress page when offline, but not while connecting: the device checks may still start.
        if (!m_isOnline && info.connectionState != u"GoingOnline") m_deviceChecks.ClosePageUnlessRunning();
        if (IApplicationView* view = controller.GetView(controller.GetActiveViewId()))
            m_focus.KeepFocusDuring(*view->GetWindow(), [&] { view->UpdateControlStates(); });
        // Only the change to online counts. Repeated messages while online must not discard the
        // parameters already received.
        if (*isOnline && !wasOnline) OnConnected();
    }
    if (!info.isLanguageChanged) return;
    ReloadLayout();
    // ReloadLayout() may have closed the window, so the navigation area is fetched after it and
    // tested.
    if (CNavigationArea* navigation = controller.GetNavigationArea()) navigation->RefreshIcons();
}

// Reads everything again, because a different multiplexer may be connected now.
void COnlineEditModel::OnConnected()
{
    // Parameters in these sets count as read or unlocked, so entries from the previous connection
    // would present old values as current.
    m_receivedParameters.clear();
    m_unlockedParameters.clear();
    m_rejectedEntries.clear();
    // Reading this property makes the DTM repeat a failed identity check.
    IsCheckNeeded(u"IsIdentityCheckNeeded");
    if (m_methods.IsRunning()) return; // The view is refreshed when the device method ends.
    // Start the device checks first: the DTM rejects event log requests until the identity has been confirmed.
    StartDeviceChecks();
    // Reading now would be too early while the checks are still pending.
    if (m_deviceChecks.GetState() != CConsistencyUploaderProxy::Idle) return;
    // RefreshActiveView() ignores built-in views, so the event log has to send its own request.
    if (GetUIController()->GetActiveViewId() == EventLog) return GetEventLog()->OnActivate();
    RefreshActiveView();
}
