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

// The views, and the values between them and the DTM.

static bool IsOwnView(int id)
{
    return id == COnlineEditModel::EventLog || id == COnlineEditModel::Progress || id == COnlineEditModel::MethodPage;
}

bool COnlineEditModel::HandleEvent(CUIEventBase& event)
{
    if (m_methods.HandleEvent(event)) return true;
    // Whoever goes on working has not closed the window after all.
    if (CActionArea* area = GetUIController()->GetActionArea()) area->EnableButton(Close, !m_methods.IsRunning());
    const bool neededNoRefresh = std::exchange(m_needsNoRefresh, false); // An event around this one.
    const bool isHandled = CEditModelBase::HandleEvent(event);
    const bool needsNoRefresh = std::exchange(m_needsNoRefresh, neededNoRefresh);
    if (isHandled && !needsNoRefresh) RefreshActiveView();
    return isHandled;
}

bool COnlineEditModel::Request(EditRequestKind kind, std::u16string_view text)
{
    VARIANT_BOOL isTaken = VARIANT_FALSE;
    return m_parameters &&
           Succeeded(m_parameters->ManageEditSession(c_onlineStore, static_cast<std::int32_t>(kind), Bstr(text).Get(),
                                                     &isTaken)) &&
           isTaken == VARIANT_TRUE;
}

// Views

IApplicationView* COnlineEditModel::GetActiveView() const
{
    const int id = GetUIController()->GetActiveViewId();
    return IsOwnView(id) ? nullptr : GetUIController()->GetView(id);
}

bool COnlineEditModel::OnViewRequestEvent(CViewRequestEvent& event)
{
    m_needsNoRefresh = true; // It is filled when it is active.
    Bstr layout;
    Check(m_parameters->GetViewLayoutDescription(Bstr(GetProgId()).Get(), c_onlineStore, event.GetViewId(),
                                                 layout.Out()));
    GetUIController()->LoadLayout(layout);
    m_describedViews.insert(event.GetViewId());
    return true;
}

bool COnlineEditModel::OnViewActivatedEvent(CViewActivatedEvent& event)
{
    m_recentViews.push_front(event.GetViewId());
    m_unlockedValues.clear();
    m_refusedEntries.clear();
    TrimViews();
    Request(EditRequestKind::DropReads, {});
    m_cyclicTimer.StopTimer();
    m_refusedTimer.StopTimer();
    if (IApplicationView* view = GetUIController()->GetView(event.GetViewId())) view->UpdateControlStates();
    return true;
}

// Each view has many widgets. Those that the user has not seen for long are made anew when he comes back.
// Five ids stay, so the next trimming comes 15 views later. The sixth view stays, too, but without its id: no trimming
// takes it before the user has come back to it.
void COnlineEditModel::TrimViews()
{
    constexpr std::size_t c_many = 20, c_kept = 5;
    if (m_recentViews.size() < c_many) return;
    for (const int id : m_recentViews)
        if (!IsOwnView(id) && !IsRecentView(id)) GetUIController()->RemoveView(id);
    m_recentViews.resize(c_kept);
}

bool COnlineEditModel::IsRecentView(int id) const
{
    const auto end = m_recentViews.begin() + 6;
    return std::find(m_recentViews.begin(), end, id) != end;
}

// The field that is hidden would hand in half a value.
void COnlineEditModel::TakeWindowFor(OwnView view)
{
    const CUIController::Work work(*GetUIController()); // The field lives longer than it is quiet.
    IApplicationView* const old = GetActiveView();
    QWidget* const field = old ? old->GetWindow()->window()->focusWidget() : nullptr;
    const QSignalBlocker quiet(field && old->GetWindow()->isAncestorOf(field) ? field : nullptr);
    GetUIController()->ActivateView(view);
}

// The DTM describes it anew: some values have come or gone.
void COnlineEditModel::ReloadActiveView()
{
    const IApplicationView* view = GetActiveView();
    if (!view) return;
    const int id = view->GetViewId();
    GetUIController()->RemoveView(id);
    GetUIController()->ActivateView(id);
}

// Values on their way to the user

static bool IsRead(const XmlNode& value)
{
    const Text handling = value.AttributeValue(u"handling").value_or(Text());
    return handling != u"ParameterHandlingWrite" && handling != u"ParameterHandlingNone";
}

// What was refused stays as the user has entered it, with the reason: without its tag, no control takes the value.
void COnlineEditModel::KeepFromRefused(const XmlNode& value) const
{
    if (m_refusedEntries.contains(value.AttributeValue(u"tag").value_or(Text()))) value.RemoveAttribute(u"tag");
}

// Until it has been read, a value is locked. The old one stays on the screen meanwhile, however old it is.
void COnlineEditModel::ApplyParameterHandling(const XmlDocument& values) const
{
    for (const XmlNode& value : values.Select(u"//ControlData")) {
        KeepFromRefused(value);
        if (!IsRead(value)) {
            value.SetAttribute(u"enabled", u"1");
            value.SetAttribute(u"available", u"0");
            continue;
        }
        const Text id = value.AttributeValue(u"parameterID").value_or(Text());
        if (value.AttributeValue(u"enabled") && !m_unlockedValues.contains(id)) value.SetAttribute(u"enabled", u"0");
        if (m_readValues.contains(id)) value.SetAttribute(u"available", u"1");
    }
}

static std::vector<std::uint32_t> SelectIds(const XmlDocument& values, std::u16string_view path)
{
    std::vector<std::uint32_t> ids;
    for (const XmlNode& id : values.Select(path))
        try {
            ids.push_back(ParseNumber<std::uint32_t>(id.InnerText()));
        } catch (const std::exception&) { // It stands for no parameter.
        }
    return ids;
}

void COnlineEditModel::RefreshActiveView()
{
    const IApplicationView* view = GetActiveView();
    if (!view || !m_parameters) return;
    const Text controls = view->GetControlsXml();
    Bstr data;
    Check(m_parameters->GetViewData(c_onlineStore, Bstr(controls).Get(), data.Out()));
    const XmlDocument values = LoadXml(data).document;
    ApplyParameterHandling(values);
    ShowValues(values);
    if (!m_methods.IsRunning() && Request(EditRequestKind::PreEditActions, controls)) m_methods.BeginEditAction();
    m_cyclicParameters = SelectIds(values, u"//*[@refreshing='1']/@parameterID");
    RequestReads(SelectIds(values, u"//@parameterID"));
    if (!m_cyclicParameters.empty()) m_cyclicTimer.StartTimer(m_cyclicInterval);
}

// What the DTM refuses, because too many requests wait there, it is asked for again. Without the multiplexer it refuses
// everything; then the view is refreshed when that is back.
void COnlineEditModel::RequestReads(std::vector<std::uint32_t> parameters)
{
    std::erase_if(parameters,
                  [this](std::uint32_t id) { return Request(EditRequestKind::ReadParameter, NumberToText(id)); });
    m_refusedParameters = std::move(parameters);
    if (m_refusedParameters.empty() || !m_isOnline)
        m_refusedTimer.StopTimer();
    else
        m_refusedTimer.StartTimer(250ms);
}

void COnlineEditModel::ShowValues(const XmlDocument& values)
{
    IApplicationView* view = GetActiveView();
    if (view) m_focus.During(*view->GetWindow(), [&] { view->UpdateControlData(values.Xml()); });
}

void COnlineEditModel::OnParameterChanged(std::u16string_view id)
{
    if (!GetActiveView() || !m_parameters) return;
    std::int32_t ignored = 0;
    Bstr data;
    Check(m_parameters->GetParameterDescription(c_onlineStore, ParseNumber<std::int32_t>(id), &ignored, data.Out()));
    const XmlDocument value = LoadXml(data).document;
    if (value.Root().AttributeValue(u"available") != Text(u"0")) {
        m_readValues.emplace(id);
        m_unlockedValues.emplace(id);
    } else {
        m_readValues.erase(Text(id));
    }
    // If only a later read fails, the user goes on: he may be typing there.
    if (IsRead(value.Root()) && !m_unlockedValues.contains(Text(id))) value.Root().SetAttribute(u"enabled", u"0");
    KeepFromRefused(value.Root());
    ShowValues(value);
}

void COnlineEditModel::RefreshCyclicParameters()
{
    for (const std::uint32_t id : m_cyclicParameters)
        Request(EditRequestKind::ReadParameter, NumberToText(id));
}

// Values on their way to the multiplexer. What is not sent is replaced by the old value, because the view is refreshed.

bool COnlineEditModel::OnBitEnumSetEvent(CBitEnumSetEvent& event)
{
    return !event.IsValid() || Write(event, NumberToText(event.GetValue()));
}
bool COnlineEditModel::OnComboBoxSetEvent(CComboBoxSetEvent& event)
{
    return event.GetChoice().IsEmpty() || Write(event, event.GetChoice().GetTag());
}
bool COnlineEditModel::OnTextDataSetEvent(CTextDataSetEvent& event)
{
    return !event.IsValid() || Write(event, event.GetValue());
}
bool COnlineEditModel::OnGenericSetEvent(CGenericSetEvent& event)
{
    return !event.IsValid() || Write(event, event.GetValue());
}

bool COnlineEditModel::Write(CControlEvent& event, std::u16string_view value)
try {
    m_refusedEntries.erase(event.GetTag());
    Bstr error;
    Check(m_parameters->SetEngineeringValue(c_onlineStore, ParseNumber<std::int32_t>(event.GetTag()), Bstr(value).Get(),
                                            error.Out()));
    if (!error.View().empty()) {
        event.SetErrorText(error);
        m_refusedEntries.insert(event.GetTag());
        m_needsNoRefresh = true;
        return true;
    }
    Request(EditRequestKind::WriteParameter, event.GetTag());
    if (!m_methods.IsRunning() && Request(EditRequestKind::PostEditAction, event.GetTag())) m_methods.BeginEditAction();
    return true;
} catch (...) {
    return true;
}
