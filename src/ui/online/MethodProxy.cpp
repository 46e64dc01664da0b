#include "ui/online/MethodProxy.h"

#include "fdt/DtmNotification.h"
#include "platform/Numbers.h"
#include "ui/framework/UIController.h"
#include "ui/framework/controls/EntryField.h"
#include "ui/framework/views/GlobalUtilities.h"
#include "ui/framework/views/IApplicationView.h"
#include "ui/online/OnlineEditModel.h"

#include <QLabel>
#include <QPushButton>
#include <QToolTip>

#include <algorithm>

void CMethodProxy::Init(CUIController& controller, const ComPtr<IParameterAccess>& dtm)
{
    m_controller = &controller;
    m_methodInteraction = dtm.As<IMethodInteraction>();
    m_runningSequence = PageSequence::None;
}

bool CMethodProxy::IsPageShown() const
{
    return IsRunning() && m_controller->GetActiveViewId() == COnlineEditModel::MethodPage;
}

// Starting and ending device methods

void CMethodProxy::StartMethod(std::u16string_view method)
{
    if (IsRunning() || !m_methodInteraction) return;
    VARIANT_BOOL isStarted = VARIANT_FALSE;
    ThrowIfFailed(m_methodInteraction->StartMethod(Bstr(m_controlProgId).Get(), Bstr(method).Get(), &isStarted));
    if (isStarted != VARIANT_TRUE) return;
    BeginSequence(PageSequence::Method);
    m_controller->ActivateView(0);
}

void CMethodProxy::OnMethodStartedByFrame()
{
    // No device check can start while a device method is running. If the progress page is still waiting for a check to
    // start, close the page.
    m_owner.LeaveProgressViewUnlessRunning();
    BeginSequence(PageSequence::Method);
}

void CMethodProxy::OnEditActionStarted()
{
    if (!IsRunning()) BeginSequence(PageSequence::EditAction);
}

void CMethodProxy::AbortMethod()
{
    m_runningSequence = PageSequence::None;
    VARIANT_BOOL ignored = VARIANT_FALSE;
    if (m_methodInteraction) m_methodInteraction->AbortMethod(Bstr(u"").Get(), &ignored);
}

void CMethodProxy::BeginSequence(PageSequence sequence)
{
    m_runningSequence = sequence;
    m_isWaitingForUser = false;
    m_pageLayout.clear();
    m_previousViewId = m_controller->GetActiveViewId();
    if (IApplicationView* view = m_controller->GetView(m_previousViewId))
        m_previousFocus = view->GetWindow()->window()->focusWidget();
    m_owner.UpdateToolbarAndNavigation();
}

void CMethodProxy::EndSequence()
{
    m_isWaitingForUser = false;
    // Remove the page before showing the previous view. Otherwise, the field that the user is editing on the page would
    // lose focus and might send an unfinished value.
    m_controller->RemoveView(COnlineEditModel::MethodPage);
    // If an edit action has just ended, showing the previous view could start the same action again. To prevent this,
    // reset m_runningSequence only after ShowPreviousView().
    const bool wasAction = m_runningSequence == PageSequence::EditAction;
    if (!wasAction) m_runningSequence = PageSequence::None;
    try {
        ShowPreviousView();
    } catch (...) { // Ignore the error, because the cleanup below must still run.
    }
    if (wasAction) m_runningSequence = PageSequence::None;
    m_owner.UpdateToolbarAndNavigation();
    if (m_previousFocus && m_controller->MayTakeFocus()) m_owner.FocusWhenEnabled(*m_previousFocus);
}

void CMethodProxy::ShowPreviousView()
{
    const bool isBuiltAnew = m_owner.IsLayoutOutdated();
    if (isBuiltAnew) m_owner.BuildLayout();
    if (!isBuiltAnew || m_controller->GetActiveViewId() != m_previousViewId)
        m_controller->ActivateView(m_previousViewId);
}

bool CMethodProxy::UpdateUI(std::int32_t notificationCode, std::u16string_view notificationText)
{
    switch (notificationCode) {
    case DtmNotification::MethodPage:
        if (!IsRunning()) OnMethodStartedByFrame();
        ShowMethodPage(notificationText);
        return true;
    case DtmNotification::EditActionPage:
        if (m_runningSequence == PageSequence::EditAction) ShowMethodPage(notificationText);
        return true;
    case DtmNotification::MethodHasEnded:
        if (m_runningSequence == PageSequence::Method) EndSequence();
        return true;
    case DtmNotification::EditActionHasEnded:
        if (m_runningSequence == PageSequence::EditAction) EndSequence();
        return true;
    case DtmNotification::ObservedValueChanged:
        return IsRunning();
    default:
        return false;
    }
}

// Pages

void CMethodProxy::ShowMethodPage(std::u16string_view pageXml)
{
    const XmlDocument page = LoadXml(pageXml).document;
    if (!page) return;
    const XmlNode described = page.SelectOne(u"//UILayoutDescription");
    const Text layout = described ? described.ToXml() : Text();
    // If the layout is the same, keep the controls. The user may be clicking a button.
    const bool isNew = !IsPageShown() || layout != m_pageLayout;
    const bool isQuestion = isNew || !m_isWaitingForUser;
    m_page = page;
    m_pageLayout = layout;
    CGlobalUtilities::SetNodeValue(page, u"//@viewId", NumberToText(int{COnlineEditModel::MethodPage}));
    const bool wasTyping = IsUserTyping();
    if (isNew) m_controller->LoadLayout(page.ToXml());
    m_controller->UpdateView(COnlineEditModel::MethodPage, page.ToXml());
    if (isNew) m_owner.ShowBuiltInView(COnlineEditModel::MethodPage);
    SetWaitingForUser(true);
    if (!isQuestion || !m_controller->MayTakeFocus()) return;
    // Null if the page defines no view.
    IApplicationView* const view = m_controller->GetView(COnlineEditModel::MethodPage);
    // Do not focus a button while the user is typing: Space or Enter would press the button.
    if (view && wasTyping)
        view->GetWindow()->setFocus();
    else
        FocusFirstInput();
}

bool CMethodProxy::IsUserTyping() const
{
    IApplicationView* page = m_controller->GetView(m_controller->GetActiveViewId());
    const auto* field = page ? dynamic_cast<EntryField*>(page->GetWindow()->focusWidget()) : nullptr;
    return field && field->IsBeingEdited();
}

void CMethodProxy::SetWaitingForUser(bool waiting)
{
    m_isWaitingForUser = waiting;
    if (IApplicationView* page = m_controller->GetView(COnlineEditModel::MethodPage)) page->UpdateControlStates();
}

std::vector<CFdtControlBase*> CMethodProxy::GetPageControls() const
{
    std::vector<CFdtControlBase*> rows;
    IApplicationView* page = m_controller->GetView(COnlineEditModel::MethodPage);
    if (!page) return rows;
    for (QWidget* each : page->GetWindow()->findChildren<QWidget*>())
        if (auto* row = dynamic_cast<CFdtControlBase*>(each)) rows.push_back(row);
    return rows;
}

// Returns the control's text field, list or button, or null if the control has none.
static QWidget* FindInput(const CFdtControlBase& row)
{
    for (QWidget* part : row.findChildren<QWidget*>())
        if (part->focusPolicy() & Qt::TabFocus) return part;
    return nullptr;
}

static void GiveFocus(const CFdtControlBase& row)
{
    // Pass TabFocusReason, so that a text field also selects its text.
    if (QWidget* input = FindInput(row)) input->setFocus(Qt::TabFocusReason);
}

static void ShowErrorToolTip(const CFdtControlBase& row)
{
    GiveFocus(row);
    // Return right after showText(), because it may delete one of the labels that this loop would visit next.
    for (QLabel* part : row.findChildren<QLabel*>())
        if (!part->pixmap().isNull())
            return QToolTip::showText(part->mapToGlobal(part->rect().bottomRight()), part->toolTip(), part);
}

// Focuses the first field or list of the page. If the page has only buttons, focuses the first button.
void CMethodProxy::FocusFirstInput() const
{
    const CFdtControlBase* first = nullptr;
    for (const CFdtControlBase* row : GetPageControls()) {
        const QWidget* input = FindInput(*row);
        if (!input || (first && dynamic_cast<const QPushButton*>(input))) continue;
        first = row;
        if (!dynamic_cast<const QPushButton*>(input)) break;
    }
    if (first) GiveFocus(*first);
}

// User input

bool CMethodProxy::HandleEvent(CUIEventBase& event)
{
    if (!IsPageShown()) return false;
    bool isHandled = false;
    const auto enter = [&](const Text& tag, std::u16string_view value, bool isValid) {
        isHandled = true;
        if (isValid) SetPageValue(tag, value);
    };
    try {
        if (auto* list = dynamic_cast<CComboBoxSetEvent*>(&event); list && !list->GetChoice().IsEmpty())
            enter(list->GetTag(), list->GetChoice().GetTag(), true);
        else if (auto* text = dynamic_cast<CTextDataSetEvent*>(&event))
            enter(text->GetTag(), text->GetValue(), text->IsValid());
        else if (auto* value = dynamic_cast<CGenericSetEvent*>(&event))
            enter(value->GetTag(), value->GetValue(), value->IsValid());
        else if (auto* bits = dynamic_cast<CBitEnumSetEvent*>(&event))
            enter(bits->GetTag(), NumberToText(bits->GetValue()), true);
        else if (auto* button = dynamic_cast<CCommandEvent*>(&event)) {
            isHandled = true;
            SendPage(button->GetTag());
        }
    } catch (...) { // Leave the page open, so that the user can try again.
    }
    return isHandled;
}

void CMethodProxy::SetPageValue(std::u16string_view controlTag, std::u16string_view value)
{
    if (const XmlNode entry = m_page.SelectOne(u"//Value[@tag={}]", {controlTag})) entry.SetAttribute(u"value", value);
}

CFdtControlBase* CMethodProxy::FindInvalidEntry() const
{
    const std::vector<CFdtControlBase*> rows = GetPageControls();
    const auto found = std::ranges::find(rows, int{CFdtControlBase::SemanticError}, &CFdtControlBase::GetState);
    return found == rows.end() ? nullptr : *found;
}

void CMethodProxy::SendPage(std::u16string_view clickedButton)
{
    const CFdtControlBase* const invalid = clickedButton == u"cancel" ? nullptr : FindInvalidEntry();
    if (invalid) return ShowErrorToolTip(*invalid);
    CGlobalUtilities::SetNodeValue(m_page, u"//@clicked", clickedButton);
    SetWaitingForUser(false);
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    const HRESULT result = m_methodInteraction->SetMethodResponse(Bstr(m_page.ToXml()).Get(), &isAccepted);
    if (Failed(result) || isAccepted != VARIANT_TRUE) SetWaitingForUser(true);
}
