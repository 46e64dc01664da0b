#include "ui/online/OnlineEditModel.h"

#include "platform/Numbers.h"
#include "ui/framework/ActionArea.h"
#include "ui/framework/UIController.h"
#include "ui/framework/controls/FdtControlBase.h"
#include "ui/framework/views/GlobalUtilities.h"
#include "ui/framework/views/IApplicationView.h"

#include <algorithm>
#include <iterator>

using namespace std::chrono_literals;

// Creates the views of the online user interface, and copies values between them and the DTM.

static bool IsBuiltInView(int id)
{
    return id == COnlineEditModel::EventLog || id == COnlineEditModel::Progress || id == COnlineEditModel::MethodPage;
}

bool COnlineEditModel::HandleEvent(CUIEventBase& event)
{
    if (m_methods.HandleEvent(event)) return true;
    // RequestClose() disables the Close button. The window is still open here, so enable the button again.
    if (CActionArea* area = GetUIController()->GetActionArea()) area->EnableButton(Close, !m_methods.IsRunning());
    // An event handler can call HandleEvent() again, so save m_skipsViewRefresh here and restore it below.
    const bool outerSkipsRefresh = std::exchange(m_skipsViewRefresh, false);
    const bool isHandled = CEditModelBase::HandleEvent(event);
    const bool skipsRefresh = std::exchange(m_skipsViewRefresh, outerSkipsRefresh);
    if (isHandled && !skipsRefresh) RefreshActiveView();
    return isHandled;
}

bool COnlineEditModel::SendRequest(EditRequestKind kind, std::u16string_view text)
{
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    return m_parameterAccess &&
           Succeeded(m_parameterAccess->ManageEditSession(c_onlineStoreId, static_cast<std::int32_t>(kind),
                                                          Bstr(text).Get(), &isAccepted)) &&
           isAccepted == VARIANT_TRUE;
}

// Views

IApplicationView* COnlineEditModel::GetActiveView() const
{
    const int id = GetUIController()->GetActiveViewId();
    return IsBuiltInView(id) ? nullptr : GetUIController()->GetView(id);
}

bool COnlineEditModel::OnViewRequestEvent(CViewRequestEvent& event)
{
    m_skipsViewRefresh = true; // No refresh needed: the view gets its values when it is activated.
    Bstr layout;
    ThrowIfFailed(m_parameterAccess->GetViewLayoutDescription(Bstr(GetProgId()).Get(), c_onlineStoreId,
                                                              event.GetViewId(), layout.Out()));
    GetUIController()->LoadLayout(layout);
    m_dtmViewIds.insert(event.GetViewId());
    return true;
}

bool COnlineEditModel::OnViewActivatedEvent(CViewActivatedEvent& event)
{
    m_recentViewIds.push_front(event.GetViewId());
    m_unlockedParameters.clear();
    m_rejectedEntries.clear();
    TrimViews();
    SendRequest(EditRequestKind::DropQueuedReads, {});
    m_cyclicReadTimer.StopTimer();
    m_readRetryTimer.StopTimer();
    if (IApplicationView* view = GetUIController()->GetView(event.GetViewId())) view->UpdateControlStates();
    return true;
}

// Removes views that the user has not opened recently, because each view uses a lot of memory.
void COnlineEditModel::TrimViews()
{
    constexpr std::size_t c_trimThreshold = 20, c_keptIds = 5;
    if (m_recentViewIds.size() < c_trimThreshold) return;
    for (const int id : m_recentViewIds)
        if (!IsBuiltInView(id) && !IsRecentView(id)) GetUIController()->RemoveView(id);
    // The loop above keeps the six newest views, but only five ids are remembered here. The sixth view may therefore
    // stay in memory until the layout is loaded again, which is harmless.
    m_recentViewIds.resize(c_keptIds);
}

bool COnlineEditModel::IsRecentView(int id) const
{
    const auto end = m_recentViewIds.begin() + 6;
    return std::find(m_recentViewIds.begin(), end, id) != end;
}

void COnlineEditModel::ShowBuiltInView(BuiltInView view)
{
    // ActivateView() may delete `field`, but the destructor of `quiet` below still uses `field`. The guard delays the
    // deletion until `quiet` has been destroyed.
    const CUIController::DeletionGuard guard(*GetUIController());
    IApplicationView* const old = GetActiveView();
    QWidget* const field = old ? old->GetWindow()->window()->focusWidget() : nullptr;
    // Prevent the field from sending its value when it loses focus.
    const QSignalBlocker quiet(field && old->GetWindow()->isAncestorOf(field) ? field : nullptr);
    GetUIController()->ActivateView(view);
}

// The DTM may have changed the layout of the active view, so create the view again.
void COnlineEditModel::ReloadActiveView()
{
    const IApplicationView* view = GetActiveView();
    if (!view) return;
    const int id = view->GetViewId();
    GetUIController()->RemoveView(id);
    GetUIController()->ActivateView(id);
}

// Reading and writing parameter values

static bool IsReadable(const XmlNode& value)
{
    const Text handling = value.AttributeValue(u"handling").value_or(Text());
    return handling != u"ParameterHandlingWrite" && handling != u"ParameterHandlingNone";
}

// If the DTM has rejected the user's entry, keeps the entry visible, so that the user can correct it.
void COnlineEditModel::KeepRejectedEntry(const XmlNode& value) const
{
    // Without a tag, the view cannot match this value to a control, so the control keeps showing what the user entered.
    if (m_rejectedEntries.contains(value.AttributeValue(u"tag").value_or(Text()))) value.RemoveAttribute(u"tag");
}

// Locks the parameters that have not been read since this view was opened, because their old values may be out of date.
// Does not lock parameters that cannot be read.
void COnlineEditModel::ApplyParameterHandling(const XmlDocument& viewData) const
{
    for (const XmlNode& value : viewData.Select(u"//ControlData")) {
        KeepRejectedEntry(value);
        if (!IsReadable(value)) {
            value.SetAttribute(u"enabled", u"1");
            value.SetAttribute(u"available", u"0");
            continue;
        }
        const Text id = value.AttributeValue(u"parameterID").value_or(Text());
        if (value.AttributeValue(u"enabled") && !m_unlockedParameters.contains(id))
            value.SetAttribute(u"enabled", u"0");
        if (m_receivedParameters.contains(id)) value.SetAttribute(u"available", u"1");
    }
}

static std::vector<std::uint32_t> SelectIds(const XmlDocument& values, std::u16string_view path)
{
    std::vector<std::uint32_t> ids;
    for (const XmlNode& id : values.Select(path))
        try {
            ids.push_back(ParseNumber<std::uint32_t>(id.InnerText()));
        } catch (const std::exception&) { // The id is not a number, so skip it.
        }
    return ids;
}

void COnlineEditModel::RefreshActiveView()
{
    const IApplicationView* view = GetActiveView();
    if (!view || !m_parameterAccess) return;
    const Text controls = view->GetControlsXml();
    Bstr data;
    ThrowIfFailed(m_parameterAccess->GetViewData(c_onlineStoreId, Bstr(controls).Get(), data.Out()));
    const XmlDocument values = LoadXml(data).document;
    ApplyParameterHandling(values);
    ShowValues(values);
    if (!m_methods.IsRunning() && SendRequest(EditRequestKind::RunPreEditActions, controls))
        m_methods.OnEditActionStarted();
    m_cyclicParameters = SelectIds(values, u"//*[@refreshing='1']/@parameterID");
    RequestReads(SelectIds(values, u"//@parameterID"));
    if (!m_cyclicParameters.empty()) m_cyclicReadTimer.StartTimer(m_cyclicReadInterval);
}

// The DTM rejects requests while its queue is full, so rejected requests are sent again later.
void COnlineEditModel::RequestReads(std::vector<std::uint32_t> parameters)
{
    // Keep this object alive, because the window may be closed during each request.
    const CUIController::DeletionGuard guard(*GetUIController());
    std::erase_if(parameters,
                  [this](std::uint32_t id) { return SendRequest(EditRequestKind::ReadParameter, NumberToText(id)); });
    m_parametersToReadAgain = std::move(parameters);
    // No need to retry while offline: OnConnected() will request the values again.
    if (m_parametersToReadAgain.empty() || !m_isOnline)
        m_readRetryTimer.StopTimer();
    else
        m_readRetryTimer.StartTimer(250ms);
}

void COnlineEditModel::ShowValues(const XmlDocument& values)
{
    IApplicationView* view = GetActiveView();
    if (view) m_focus.KeepFocusDuring(*view->GetWindow(), [&] { view->UpdateControlData(values.ToXml()); });
}

void COnlineEditModel::OnParameterChanged(std::u16string_view id)
{
    if (!GetActiveView() || !m_parameterAccess) return;
    std::int32_t ignored = 0;
    Bstr data;
    ThrowIfFailed(m_parameterAccess->GetParameterDescription(c_onlineStoreId, ParseNumber<std::int32_t>(id), &ignored,
                                                             data.Out()));
    const XmlDocument value = LoadXml(data).document;
    if (value.RootElement().AttributeValue(u"available") != Text(u"0")) {
        m_receivedParameters.emplace(id);
        m_unlockedParameters.emplace(id);
    } else {
        m_receivedParameters.erase(Text(id));
    }
    // Lock the control until its current value has arrived. Do not lock it again later, because that would interrupt
    // the user's typing.
    if (IsReadable(value.RootElement()) && !m_unlockedParameters.contains(Text(id)))
        value.RootElement().SetAttribute(u"enabled", u"0");
    KeepRejectedEntry(value.RootElement());
    ShowValues(value);
}

void COnlineEditModel::RefreshCyclicParameters()
{
    // During each request, the window may be closed, or a notification may arrive that changes m_cyclicParameters.
    const CUIController::DeletionGuard guard = GetUIController()->BlockNotifications();
    for (const std::uint32_t id : m_cyclicParameters)
        SendRequest(EditRequestKind::ReadParameter, NumberToText(id));
}

// If the user entered an invalid value, these functions return true without writing the value. HandleEvent() then
// refreshes the view, which shows the old value again.

bool COnlineEditModel::OnBitEnumSetEvent(CBitEnumSetEvent& event)
{
    return !event.IsValid() || WriteValue(event, NumberToText(event.GetValue()));
}
bool COnlineEditModel::OnComboBoxSetEvent(CComboBoxSetEvent& event)
{
    return event.GetChoice().IsEmpty() || WriteValue(event, event.GetChoice().GetTag());
}
bool COnlineEditModel::OnTextDataSetEvent(CTextDataSetEvent& event)
{
    return !event.IsValid() || WriteValue(event, event.GetValue());
}
bool COnlineEditModel::OnGenericSetEvent(CGenericSetEvent& event)
{
    return !event.IsValid() || WriteValue(event, event.GetValue());
}

bool COnlineEditModel::WriteValue(CControlEvent& event, std::u16string_view value)
try {
    m_rejectedEntries.erase(event.GetTag());
    Bstr error;
    ThrowIfFailed(m_parameterAccess->SetEngineeringValue(c_onlineStoreId, ParseNumber<std::int32_t>(event.GetTag()),
                                                         Bstr(value).Get(), error.Out()));
    if (!error.View().empty()) {
        event.SetErrorText(error);
        m_rejectedEntries.insert(event.GetTag());
        m_skipsViewRefresh = true;
        return true;
    }
    SendRequest(EditRequestKind::WriteParameter, event.GetTag());
    if (!m_methods.IsRunning() && SendRequest(EditRequestKind::RunPostEditAction, event.GetTag()))
        m_methods.OnEditActionStarted();
    return true;
} catch (...) {
    return true;
}
