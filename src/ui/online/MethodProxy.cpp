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
    m_methods = dtm.As<IMethodInteraction>();
    m_running = Sequence::None;
}

bool CMethodProxy::IsPageShown() const
{
    return IsRunning() && m_controller->GetActiveViewId() == COnlineEditModel::MethodPage;
}

// From the start to the end

void CMethodProxy::StartMethod(std::u16string_view method)
{
    if (IsRunning() || !m_methods) return;
    VARIANT_BOOL isStarted = VARIANT_FALSE;
    Check(m_methods->StartMethod(Bstr(m_progId).Get(), Bstr(method).Get(), &isStarted));
    if (isStarted != VARIANT_TRUE) return;
    TakeWindow(Sequence::Method);
    m_controller->ActivateView(0);
}

// One that the frame has started. While it has pages the DTM does nothing else, so no check will follow the last one.
void CMethodProxy::TakeOver()
{
    m_owner.LeaveProgressView();
    TakeWindow(Sequence::Method);
}

void CMethodProxy::BeginEditAction()
{
    if (!IsRunning()) TakeWindow(Sequence::EditAction);
}

void CMethodProxy::AbortMethod()
{
    m_running = Sequence::None;
    VARIANT_BOOL ignored = VARIANT_FALSE;
    if (m_methods) m_methods->AbortMethod(Bstr(u"").Get(), &ignored);
}

void CMethodProxy::TakeWindow(Sequence sequence)
{
    m_running = sequence;
    m_isWaiting = false;
    m_layout.clear();
    m_oldView = m_controller->GetActiveViewId();
    if (IApplicationView* view = m_controller->GetView(m_oldView))
        m_oldFocus = view->GetWindow()->window()->focusWidget();
    m_owner.ShowTools();
}

void CMethodProxy::GiveWindowBack()
{
    m_isWaiting = false;
    // First: else a field would hand in what was typed when it is hidden.
    m_controller->RemoveView(COnlineEditModel::MethodPage);
    // After a method the view that comes back may begin an action of its own. After that action it must not: it would
    // be the same one again, without end.
    const bool wasAction = m_running == Sequence::EditAction;
    if (!wasAction) m_running = Sequence::None;
    try {
        ShowOldView();
    } catch (...) { // It could not be built anew. The method has ended all the same.
    }
    if (wasAction) m_running = Sequence::None;
    m_owner.ShowTools();
    if (m_oldFocus && m_controller->MayTakeFocus()) m_owner.GiveFocusTo(*m_oldFocus);
}

void CMethodProxy::ShowOldView()
{
    const bool isBuiltAnew = m_owner.IsLayoutOutdated();
    if (isBuiltAnew) m_owner.BuildLayout();
    if (!isBuiltAnew || m_controller->GetActiveViewId() != m_oldView) m_controller->ActivateView(m_oldView);
}

bool CMethodProxy::UpdateUI(std::int32_t code, std::u16string_view text)
{
    switch (code) {
    case DtmNotification::MethodPage:
        if (!IsRunning()) TakeOver();
        ShowMethodPage(text);
        return true;
    case DtmNotification::EditActionPage:
        if (m_running == Sequence::EditAction) ShowMethodPage(text);
        return true;
    case DtmNotification::MethodHasEnded:
        if (m_running == Sequence::Method) GiveWindowBack();
        return true;
    case DtmNotification::EditActionHasEnded:
        if (m_running == Sequence::EditAction) GiveWindowBack();
        return true;
    case DtmNotification::ObservedValueChanged:
        return IsRunning();
    default:
        return false;
    }
}

// Pages

// Some pages come again and again with a new text. Then the controls stay, and a click that has begun goes on.
void CMethodProxy::ShowMethodPage(std::u16string_view text)
{
    const XmlDocument page = LoadXml(text).document;
    if (!page) return;
    const XmlNode described = page.SelectOne(u"//UILayoutDescription");
    const Text layout = described ? described.Xml() : Text();
    const bool isNew = !IsPageShown() || layout != m_layout;
    const bool isQuestion = isNew || !m_isWaiting;
    m_page = page;
    m_layout = layout;
    CGlobalUtilities::SetNodeValue(page, u"//@viewId", NumberToText(int{COnlineEditModel::MethodPage}));
    const bool wasTyping = IsUserTyping();
    if (isNew) m_controller->LoadLayout(page.Xml());
    m_controller->UpdateView(COnlineEditModel::MethodPage, page.Xml());
    if (isNew) m_owner.TakeWindowFor(COnlineEditModel::MethodPage);
    SetWaiting(true);
    if (!isQuestion || !m_controller->MayTakeFocus()) return;
    IApplicationView* const view = m_controller->GetView(COnlineEditModel::MethodPage); // A page may lack it.
    if (view && wasTyping) // His next blank or Enter would press a button.
        view->GetWindow()->setFocus();
    else
        FocusFirstInput();
}

bool CMethodProxy::IsUserTyping() const
{
    IApplicationView* page = m_controller->GetView(m_controller->GetActiveViewId());
    const auto* field = page ? dynamic_cast<EntryField*>(page->GetWindow()->focusWidget()) : nullptr;
    return field && field->IsInUse();
}

void CMethodProxy::SetWaiting(bool waiting)
{
    m_isWaiting = waiting;
    if (IApplicationView* page = m_controller->GetView(COnlineEditModel::MethodPage)) page->UpdateControlStates();
}

std::vector<CFdtControlBase*> CMethodProxy::GetRows() const
{
    std::vector<CFdtControlBase*> rows;
    IApplicationView* page = m_controller->GetView(COnlineEditModel::MethodPage);
    if (!page) return rows;
    for (QWidget* each : page->GetWindow()->findChildren<QWidget*>())
        if (auto* row = dynamic_cast<CFdtControlBase*>(each)) rows.push_back(row);
    return rows;
}

// What can be entered or pressed in a row.
static QWidget* FindInput(const CFdtControlBase& row)
{
    for (QWidget* part : row.findChildren<QWidget*>())
        if (part->focusPolicy() & Qt::TabFocus) return part;
    return nullptr;
}

static void GiveFocus(const CFdtControlBase& row)
{
    if (QWidget* input = FindInput(row)) input->setFocus(Qt::TabFocusReason); // Which selects its text.
}

// What is wrong in a row stands in the tool tip of its icon. Here the user does not have to look for it.
static void Explain(const CFdtControlBase& row)
{
    GiveFocus(row);
    for (QLabel* part : row.findChildren<QLabel*>()) // An old tip is one of them, too, and the new one deletes it.
        if (!part->pixmap().isNull())
            return QToolTip::showText(part->mapToGlobal(part->rect().bottomRight()), part->toolTip(), part);
}

void CMethodProxy::FocusFirstInput() const
{
    const CFdtControlBase* first = nullptr;
    for (const CFdtControlBase* row : GetRows()) {
        const QWidget* input = FindInput(*row);
        if (!input || (first && dynamic_cast<const QPushButton*>(input))) continue;
        first = row;
        if (!dynamic_cast<const QPushButton*>(input)) break;
    }
    if (first) GiveFocus(*first);
}

// What the user does on a page

bool CMethodProxy::HandleEvent(CUIEventBase& event)
{
    if (!IsPageShown()) return false;
    bool isTaken = false;
    const auto enter = [&](const Text& tag, std::u16string_view value, bool isValid) {
        isTaken = true;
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
            isTaken = true;
            SendPage(button->GetTag());
        }
    } catch (...) { // The page stays, and the user can try again.
    }
    return isTaken;
}

void CMethodProxy::SetPageValue(std::u16string_view tag, std::u16string_view value)
{
    if (const XmlNode entry = m_page.SelectOne(u"//Value[@tag={}]", {tag})) entry.SetAttribute(u"value", value);
}

CFdtControlBase* CMethodProxy::FindInvalidEntry() const
{
    const std::vector<CFdtControlBase*> rows = GetRows();
    const auto found = std::ranges::find(rows, int{CFdtControlBase::SemanticError}, &CFdtControlBase::GetState);
    return found == rows.end() ? nullptr : *found;
}

void CMethodProxy::SendPage(std::u16string_view button)
{
    const CFdtControlBase* const invalid = button == u"cancel" ? nullptr : FindInvalidEntry();
    if (invalid) return Explain(*invalid);
    CGlobalUtilities::SetNodeValue(m_page, u"//@clicked", button);
    SetWaiting(false);
    VARIANT_BOOL isTaken = VARIANT_FALSE;
    const HRESULT result = m_methods->SetMethodResponse(Bstr(m_page.Xml()).Get(), &isTaken);
    if (Failed(result) || isTaken != VARIANT_TRUE) SetWaiting(true);
}
