/*
 * Connects the edit model, the views and the areas of a window. Events from widgets go through
 * FireEvent() to the edit model, and notifications go through UpdateUI() to the model, the status
 * bar and the views. Handlers may remove views or close the whole window while they run.
 * Therefore, a DeletionGuard postpones the deletion of widgets, and the methods check pointers and
 * look up views again after such calls. CloseAllViews() sets these pointers to null, which turns
 * most later calls into no-ops.
 */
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

// `nestingDepth` is null for a guard that only postpones deletion. FireEvent() and ActivateView()
// pass a counter, so that the controller also knows how deeply these calls are nested.
CUIController::DeletionGuard::DeletionGuard(CUIController& controller, int* nestingDepth)
    : m_control(controller.m_control),
      m_controller(controller),
      m_nestingDepth(nestingDepth)
{
    ++m_controller.m_guardCount;
    if (m_nestingDepth) ++*m_nestingDepth;
}

CUIController::DeletionGuard::~DeletionGuard()
{
    if (m_nestingDepth) --*m_nestingDepth;
    // Call this while m_guardCount still includes this guard. Widgets that the callback removes
    // are then added to the list and handled by the loop below.
    if (m_nestingDepth && !m_controller.AreNotificationsBlocked()) m_controller.m_onNotificationsUnblocked();
    // Only the outermost guard deletes widgets. With two nested guards, the inner one lowers the
    // count from 2 to 1 and returns here.
    if (--m_controller.m_guardCount > 0) return;
    // Use deleteLater(), because an event handler of one of these widgets may still be running.
    for (const QPointer<QWidget>& widget : std::exchange(m_controller.m_widgetsToDelete, {}))
        if (widget) widget->deleteLater();
}

namespace {

// Call this only inside a catch block: `throw;` without a current exception terminates the
// program. Returns an empty text for exceptions of unknown type.
Text GetCurrentExceptionText()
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

// Ignores exceptions from edit models and views, which could otherwise terminate the frame application.
template <typename Call>
void CallIgnoringExceptions(const Call& call)
try {
    call();
} catch (...) {
}

void HideAndDetach(QWidget& widget)
{
    // Block all signals first. Otherwise, a focused text field would send its text when it is hidden.
    widget.blockSignals(true);
    // findChildren() searches recursively, so this reaches nested widgets too. The signals stay
    // blocked, so use this function only for widgets that will be deleted.
    for (QObject* part : widget.findChildren<QObject*>())
        part->blockSignals(true);
    widget.hide();
    // Without a parent, the widget is no longer deleted together with its former parent, and the
    // caller must see to its deletion.
    widget.setParent(nullptr);
}

} // namespace

CUIController::CUIController(const LayoutOptions& layoutOptions, IUnknown* control,
                             std::function<void()> onNotificationsUnblocked)
    : m_layoutOptions(layoutOptions),
      m_control(control),
      m_onNotificationsUnblocked(std::move(onNotificationsUnblocked)),
      m_controlFactory(std::make_unique<CFdtControlFactory>()),
      m_validatorFactory(std::make_unique<CValidatorFactory>())
{
}
// Defined here because std::unique_ptr needs the complete factory types to delete the factories.
CUIController::~CUIController() = default;

// Events

bool CUIController::FireEvent(CUIEventBase& event)
{
    // The handler may remove the widget that sent the event. The guard keeps that widget alive
    // until the outermost event has been handled.
    const DeletionGuard guard(*this, &m_eventDepth);
    try {
        return m_editModel && m_editModel->HandleEvent(event);
    } catch (...) { // Don't let exceptions reach Qt: they could terminate the frame application.
        event.SetErrorText(GetCurrentExceptionText());
        return false;
    }
}

void CUIController::HideAndDeleteLater(QWidget* widget)
{
    if (!widget) return;
    // If this is the only guard, its destructor calls deleteLater() when this function returns.
    const DeletionGuard guard(*this);
    // An event handler of the widget may still be running, so delete the widget only when no DeletionGuard exists.
    m_widgetsToDelete.emplace_back(widget);
    HideAndDetach(*widget);
}

bool CUIController::MayTakeFocus() const
{
    // focusWidget() returns the widget that has the focus within its window, even if the window is
    // inactive. If that widget lies outside our content, it belongs to another part of the window,
    // and we must not take its focus.
    const QWidget* const owner = m_windowContent ? m_windowContent->window()->focusWidget() : nullptr;
    return m_windowContent && (!owner || m_windowContent->isAncestorOf(owner));
}

int CUIController::RunModal(QDialog& dialog)
{
    if (!m_windowContent) return 0;
    const DeletionGuard guard(*this);
    // Qt deletes a dialog together with its parent. `guard` keeps the parent alive until this function returns, even if
    // the window is closed.
    dialog.setParent(m_windowContent, dialog.windowFlags() | Qt::Dialog);
    dialog.setWindowModality(Qt::WindowModal);
    // Some desktops activate the blocked parent window when the user clicks it, so activate the dialog again.
    QObject::connect(qApp, &QGuiApplication::focusWindowChanged, &dialog, [&dialog](const QWindow* active) {
        const bool isBlockedWindow = active && active == dialog.parentWidget()->window()->windowHandle();
        if (isBlockedWindow && dialog.isVisible()) dialog.activateWindow();
    });
    // CloseAllViews() uses this list to end the event loop of exec().
    m_openDialogs.push_back(&dialog);
    const int result = dialog.exec();
    std::erase(m_openDialogs, &dialog);
    // If the window was closed while the dialog was open, m_windowContent is now null, and the
    // result counts as cancelled.
    return m_windowContent ? result : 0;
}

// Views

bool CUIController::AddView(int id, IApplicationView* view)
{
    // The order of the conditions matters: the view is registered only if it can also be added to
    // the splitter. An id that is already in use keeps its old view.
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
    // Copy the ids first, because `call` may add or remove views, which could invalidate an
    // iterator of m_views. Views removed in the meantime are skipped, and added ones are not
    // visited.
    std::vector<int> ids;
    for (const auto& [id, view] : m_views)
        ids.push_back(id);
    for (const int id : ids)
        if (IApplicationView* view = GetView(id)) call(*view);
}

void CUIController::ActivateView(int id)
{
    if (!m_splitter) return;
    const DeletionGuard guard(*this, &m_activationDepth);
    // Views can be created on demand: for an unknown id, ask the edit model, which can respond by
    // calling AddView().
    if (!GetView(id) && m_editModel)
        CallIgnoringExceptions([&] {
            CViewRequestEvent request(id);
            m_editModel->HandleEvent(request);
        });
    IApplicationView* view = GetView(id);
    // The edit model may not have supplied the view, or may have closed the window while handling
    // the request.
    if (!view || !m_splitter) return;
    // There is no special case for a view that is already shown: it gets OnDeactivate() and then
    // OnActivate().
    if (IApplicationView* old = FindViewByWindow(m_splitter->GetShownView())) old->OnDeactivate();
    // Replaces the previous view in the Tab order.
    if (m_focusRing) m_focusRing->AddWindow(CTabFocusRing::View, view->GetWindow());
    m_splitter->ShowView(view->GetWindow());
    // When the old view was hidden, a text field may have sent its text to the edit model, which may have removed the
    // new view in response. In that case, stop here.
    if (GetView(id) != view || m_splitter->GetShownView() != view->GetWindow()) return;
    CallIgnoringExceptions([&] { view->OnActivate(); });
    // Set this before firing the event, so that a notification sent by its handler reaches the new
    // view in UpdateUI().
    m_activeViewId = id;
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
    const DeletionGuard guard(*this);
    if (m_editModel) CallIgnoringExceptions([&] { m_editModel->OnViewStateChanged(id); });
}

void CUIController::DestroyView(IApplicationView* view)
{
    if (!view) return;
    // The window is deleted later, possibly after the controller, so the view must not keep a
    // pointer to it.
    view->SetUIController(nullptr);
    HideAndDeleteLater(view->GetWindow());
}

void CUIController::RemoveView(int id)
{
    // Take the view out of the map first, so that GetView() no longer finds it while it is being
    // destroyed.
    const auto view = m_views.extract(id);
    if (view) DestroyView(view.mapped());
}

void CUIController::RemoveAllViews()
{
    // Start at the beginning each time instead of keeping an iterator, which RemoveView() would
    // invalidate.
    while (!m_views.empty())
        RemoveView(m_views.begin()->first);
}

void CUIController::CloseAllViews()
{
    // Clear all members before calling any dialog or view. Code that they run then finds null
    // pointers and cannot use areas that are about to be deleted. A second call finds nothing left
    // to close. The QPointer becomes null if someone else deletes the content in the meantime.
    const QPointer<QWidget> content = std::exchange(m_windowContent, nullptr);
    m_focusRing = nullptr;
    m_splitter = nullptr;
    m_actionArea = nullptr;
    m_identificationArea = nullptr;
    m_statusArea = nullptr;
    m_toolbarArea = nullptr;
    m_navigationArea = nullptr;
    m_editModel = nullptr;
    // Makes exec() in RunModal() return once the current call has finished. The list is emptied
    // first, so std::erase() there finds nothing to remove.
    for (QDialog* dialog : std::exchange(m_openDialogs, {}))
        dialog->done(0);
    for (const auto& [id, view] : std::exchange(m_views, {})) {
        if (view->IsActive()) view->OnDeactivate();
        view->SetUIController(nullptr);
    }
    if (!content) return;
    HideAndDetach(*content);
    // If a DeletionGuard exists, its destructor deletes the content later. If not, delete the content right away
    // instead of calling deleteLater(), which has no effect at program exit.
    if (m_guardCount > 0)
        m_widgetsToDelete.push_back(content);
    else
        delete content;
}

void CUIController::LoadLayout(std::u16string_view layout)
{
    // The parser receives the current m_texts, so call SetTextResource() before this function.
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
    // Has no effect unless an edit model is set.
    if (m_editModel && m_splitter) m_splitter->HideNavigation(hide);
}

bool CUIController::IsNavigationTreeHidden() const { return m_splitter && m_splitter->IsNavigationHidden(); }

// Permissions

bool CUIController::IsEditable() const { return !m_editModel || m_editModel->IsEditable(); }

void CUIController::SetUserLevel(std::u16string_view level)
{
    // Avoids updating the controls of all views when a notification repeats the current level.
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
    const DeletionGuard guard(*this);
    if (m_editModel) CallIgnoringExceptions([&] { m_editModel->OnHelp(viewId, helpContextId); });
}

void CUIController::UpdateUI(std::int32_t notificationCode, std::u16string_view notificationText)
{
    const DeletionGuard guard(*this);
    if (notificationCode == DtmNotification::DtmInfoChanged) {
        const DtmInfo info = ParseDtmInfo(notificationText);
        // If the notification doesn't mention this setting, keep the previous value.
        m_isPrivateDialogEnabled = info.isPrivateDialogEnabled.value_or(m_isPrivateDialogEnabled);
        if (!info.userLevel.empty()) {
            // Inform the edit model first, because SetUserLevel() updates the controls of all
            // views, and these may depend on what the model permits.
            if (m_editModel) m_editModel->SetUserLevel(info.userLevel);
            SetUserLevel(info.userLevel);
        }
    }
    if (m_editModel) m_editModel->UpdateUI(notificationCode, notificationText);
    if (m_statusArea) m_statusArea->UpdateUI(notificationCode, notificationText);
    // Otherwise, only the active view is notified. If it has been removed, GetView() returns null
    // and no view is called.
    if (m_notifiesAllViews)
        ForEachView([&](IApplicationView& view) { view.UpdateUI(notificationCode, notificationText); });
    else if (IApplicationView* view = GetView(m_activeViewId))
        view->UpdateUI(notificationCode, notificationText);
}
