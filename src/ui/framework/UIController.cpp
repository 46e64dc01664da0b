#include "ui/framework/UIController.h"

#include "fdt/DtmNotification.h"
#include "ui/framework/ActionArea.h"
#include "ui/framework/DtmInfo.h"
#include "ui/framework/EditModelBase.h"
#include "ui/framework/FdtSplitterWindow.h"
#include "ui/framework/IdentificationArea.h"
#include "ui/framework/NavigationArea.h"
#include "ui/framework/StatusArea.h"
#include "ui/framework/TabFocusRing.h"
#include "ui/framework/ToolbarArea.h"
#include "ui/framework/controls/ValidatorFactory.h"
#include "ui/framework/views/FdtControlFactory.h"
#include "ui/framework/views/IApplicationView.h"
#include "ui/framework/views/LayoutDescriptionParser.h"

#include <QDialog>
#include <QGuiApplication>
#include <QWindow>

#include <exception>

CUIController::Work::Work(CUIController& controller, int* kind)
    : m_control(controller.m_control),
      m_controller(controller),
      m_kind(kind)
{
    ++m_controller.m_works;
    if (m_kind) ++*m_kind;
}

CUIController::Work::~Work()
{
    if (m_kind) --*m_kind;
    if (m_kind && !m_controller.MustUpdatesWait()) m_controller.m_updatesMayCome();
    if (--m_controller.m_works > 0) return;
    // Not at once: below this the widget's own code may still be handling the key or the click.
    for (const QPointer<QWidget>& widget : std::exchange(m_controller.m_discarded, {}))
        if (widget) widget->deleteLater();
}

namespace {

Text WhatIsWrong()
{
    try {
        throw;
    } catch (const ComError& error) {
        return error.Description().empty() ? error.Message() : error.Description();
    } catch (const std::exception& error) {
        return FromUtf8(error.what());
    } catch (...) {
        return {};
    }
}

// For what the application does outside of its events. Through Qt an exception would end the frame's event loop.
template <typename Call>
void Attempt(const Call& call)
try {
    call();
} catch (...) { // What was shown stays.
}

void TakeOffScreen(QWidget& widget)
{
    widget.blockSignals(true); // First: a field that loses the focus says that its text was entered.
    for (QObject* part : widget.findChildren<QObject*>())
        part->blockSignals(true);
    widget.hide();
    widget.setParent(nullptr);
}

} // namespace

CUIController::CUIController(const UIRevision& revision, IUnknown* control, std::function<void()> updatesMayCome)
    : m_revision(revision),
      m_control(control),
      m_updatesMayCome(std::move(updatesMayCome)),
      m_controlFactory(std::make_unique<CFdtControlFactory>()),
      m_validatorFactory(std::make_unique<CValidatorFactory>())
{
}
CUIController::~CUIController() = default;

// Events

bool CUIController::FireEvent(CUIEventBase& event)
{
    const Work work(*this, &m_events);
    try {
        return m_editModel && m_editModel->HandleEvent(event);
    } catch (...) { // Through Qt it would end the frame's event loop.
        event.SetErrorText(WhatIsWrong());
        return false;
    }
}

void CUIController::Discard(QWidget* widget)
{
    if (!widget) return;
    const Work work(*this); // Outside of every event it ends here, and deletes.
    m_discarded.emplace_back(widget);
    TakeOffScreen(*widget);
}

bool CUIController::MayTakeFocus() const
{
    const QWidget* const owner = m_content ? m_content->window()->focusWidget() : nullptr;
    return m_content && (!owner || m_content->isAncestorOf(owner));
}

int CUIController::RunModal(QDialog& dialog)
{
    if (!m_content) return 0;
    const Work work(*this);
    dialog.setParent(m_content, dialog.windowFlags() | Qt::Dialog); // Which outlasts the frame's window.
    dialog.setWindowModality(Qt::WindowModal);
    // With some desktops, a click beside it gives the keys to the window below, which does nothing with them.
    QObject::connect(qApp, &QGuiApplication::focusWindowChanged, &dialog, [&dialog](const QWindow* active) {
        const bool isBelow = active && active == dialog.parentWidget()->window()->windowHandle();
        if (isBelow && dialog.isVisible()) dialog.activateWindow();
    });
    m_dialogs.push_back(&dialog);
    const int answer = dialog.exec();
    std::erase(m_dialogs, &dialog);
    return m_content ? answer : 0;
}

// Views

bool CUIController::AddView(int id, IApplicationView* view)
{
    if (!view || !m_splitter || !m_views.emplace(id, view).second) return false;
    m_splitter->AddView(view->GetWindow());
    return true;
}

IApplicationView* CUIController::GetView(int id) const
{
    const auto found = m_views.find(id);
    return found == m_views.end() ? nullptr : found->second;
}

IApplicationView* CUIController::FindViewByWindow(const QWidget* window) const
{
    for (const auto& [id, view] : m_views)
        if (window && view->GetWindow() == window) return view;
    return nullptr;
}

void CUIController::ForEachView(const std::function<void(IApplicationView&)>& call) const
{
    std::vector<int> ids;
    for (const auto& [id, view] : m_views)
        ids.push_back(id);
    for (const int id : ids)
        if (IApplicationView* view = GetView(id)) call(*view);
}

void CUIController::ActivateView(int id)
{
    if (!m_splitter) return;
    const Work work(*this, &m_activations);
    if (!GetView(id) && m_editModel)
        Attempt([&] {
            CViewRequestEvent request(id);
            m_editModel->HandleEvent(request);
        });
    IApplicationView* view = GetView(id);
    if (!view || !m_splitter) return;
    if (IApplicationView* old = FindViewByWindow(m_splitter->GetShownView())) old->OnDeactivate();
    if (m_focusRing) m_focusRing->AddWindow(CTabFocusRing::View, view->GetWindow());
    m_splitter->ShowView(view->GetWindow());
    // The old view has committed a value, and that may have changed the views, or shown another one.
    if (GetView(id) != view || m_splitter->GetShownView() != view->GetWindow()) return;
    Attempt([&] { view->OnActivate(); });
    m_activeView = id;
    CViewActivatedEvent activated(id);
    FireEvent(activated);
}

void CUIController::UpdateView(int id, std::u16string_view controlData)
{
    if (IApplicationView* view = GetView(id)) view->UpdateControlData(controlData);
}

void CUIController::SetViewState(int id, int state)
{
    if (m_navigationArea) m_navigationArea->SetEntryState(id, state);
    const Work work(*this);
    if (m_editModel) Attempt([&] { m_editModel->OnViewStateChanged(id); });
}

void CUIController::DestroyView(IApplicationView* view)
{
    if (!view) return;
    view->SetUIController(nullptr);
    Discard(view->GetWindow());
}

void CUIController::RemoveView(int id)
{
    const auto view = m_views.extract(id);
    if (view) DestroyView(view.mapped());
}

void CUIController::RemoveAllViews()
{
    while (!m_views.empty())
        RemoveView(m_views.begin()->first);
}

// Outside of every event all is deleted at once: perhaps the program ends now.
void CUIController::CloseAllViews()
{
    const QPointer<QWidget> content = std::exchange(m_content, nullptr);
    m_focusRing = nullptr;
    m_splitter = nullptr;
    m_actionArea = nullptr;
    m_identificationArea = nullptr;
    m_statusArea = nullptr;
    m_toolbarArea = nullptr;
    m_navigationArea = nullptr;
    m_editModel = nullptr;
    for (QDialog* dialog : std::exchange(m_dialogs, {}))
        dialog->done(0);
    for (const auto& [id, view] : std::exchange(m_views, {})) {
        if (view->IsActive()) view->OnDeactivate();
        view->SetUIController(nullptr);
    }
    if (!content) return;
    TakeOffScreen(*content);
    if (m_works > 0)
        m_discarded.push_back(content);
    else
        delete content;
}

void CUIController::LoadLayout(std::u16string_view layout)
{
    if (layout.empty() || !m_navigationArea) return;
    CLayoutDescriptionParser(*this, *m_navigationArea, m_texts).Parse(layout);
}

// The areas

void CUIController::HideActionArea(bool hide)
{
    if (m_actionArea) m_actionArea->setHidden(hide);
}

void CUIController::HideToolbar(bool hide)
{
    if (m_toolbarArea) m_toolbarArea->setHidden(hide);
}

void CUIController::HideNavigationTree(bool hide)
{
    if (m_editModel && m_splitter) m_splitter->ShowViewOnly(hide);
}

bool CUIController::IsNavigationTreeHidden() const { return m_splitter && m_splitter->IsViewOnly(); }

// Who may do what

bool CUIController::IsEditable() const { return !m_editModel || m_editModel->IsEditable(); }

void CUIController::SetUserLevel(std::u16string_view level)
{
    if (m_userLevel == level) return;
    m_userLevel = level;
    UpdateControlStates();
}

void CUIController::UpdateControlStates()
{
    ForEachView([](IApplicationView& view) { view.UpdateControlStates(); });
}

void CUIController::SetTextResource(const CTextProvider* texts)
{
    m_texts = texts;
    m_validatorFactory->SetTextResource(texts);
}

void CUIController::OnHelp(int viewId, int helpContextId)
{
    const Work work(*this);
    if (m_editModel) Attempt([&] { m_editModel->OnHelp(viewId, helpContextId); });
}

void CUIController::UpdateUI(std::int32_t code, std::u16string_view text)
{
    const Work work(*this);
    if (code == DtmNotification::DtmInfo) {
        const DtmInfo info = ParseDtmInfo(text);
        m_isPrivateDialogEnabled = info.isPrivateDialogEnabled.value_or(m_isPrivateDialogEnabled);
        if (!info.userLevel.empty()) {
            if (m_editModel) m_editModel->SetUserLevel(info.userLevel);
            SetUserLevel(info.userLevel);
        }
    }
    if (m_editModel) m_editModel->UpdateUI(code, text);
    if (m_statusArea) m_statusArea->UpdateUI(code, text);
    if (m_updatesAllViews)
        ForEachView([&](IApplicationView& view) { view.UpdateUI(code, text); });
    else if (IApplicationView* view = GetView(m_activeView))
        view->UpdateUI(code, text);
}
