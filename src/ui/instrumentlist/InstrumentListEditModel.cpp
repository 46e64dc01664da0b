/*
 * Connects the list view and the buttons to the DTM. A refresh is asynchronous:
 * RefreshInstrumentList sends the request, and UpdateUI later receives the progress and then the
 * new list or the cancellation. If the DTM allows dialogs, a modal progress dialog runs in the
 * meantime, and the notifications reach it through m_progressDialog. That pointer and
 * m_isRefreshing keep the Refresh button disabled, while m_isCancelRequested makes a list that
 * arrives too late be dropped.
 */
#include "ui/instrumentlist/InstrumentListEditModel.h"

#include "fdt/DtmNotification.h"
#include "platform/Numbers.h"
#include "ui/framework/ActionArea.h"
#include "ui/framework/DtmInfo.h"
#include "ui/framework/TextProvider.h"
#include "ui/framework/UIController.h"
#include "ui/instrumentlist/InstruListProgressDlg.h"
#include "ui/instrumentlist/InstrumentListView.h"

// Must match the assignedApplicationViewId in the layout that CreateUI() loads.
static constexpr int c_view = 1;

void CInstrumentListEditModel::CreateUI()
{
    if (!GetDtmServices()) return;
    CUIController& controller = *GetUIController();
    CActionArea& actions = *controller.GetActionArea();
    const CTextProvider& texts = *GetTextResource();
    m_dtmAccess = GetDtmServices().As<ITavrelAccess>();
    controller.HideToolbar(true);
    controller.LoadLayout(u"<UILayoutDescription><NavigationArea hide='1'>"
                          u"<Entry label='InstrumentList' assignedApplicationViewId='1'/>"
                          u"</NavigationArea></UILayoutDescription>");
    actions.AddButton(Help, texts.GetText(u"BUTTON_HELP", u"Help"));
    actions.AddButton(Refresh, texts.GetText(u"BUTTON_REFRESH", u"Refresh"));
    actions.AddButton(Close, texts.GetText(u"BUTTON_CLOSE", u"Close"));
    ShowIdentification();
    VARIANT_BOOL areDialogsAllowed = VARIANT_FALSE;
    if (m_dtmAccess) {
        ThrowIfFailed(m_dtmAccess->IsPrivateDialogEnabled(&areDialogsAllowed));
        actions.EnableButton(Help, areDialogsAllowed == VARIANT_TRUE);
    }
    UpdateRefreshButton(IsRefreshPossible());

    if (!AddView(c_view, std::make_unique<CInstrumentListView>(texts))) return;
    controller.ActivateView(c_view);
    // Without access to the DTM this stays empty, and the view then shows no rows.
    Bstr list;
    if (m_dtmAccess) ThrowIfFailed(m_dtmAccess->GetCachedInstrumentList(list.Out()));
    ShowList(list.View());
}

// The cancel request needs m_dtmAccess, so the pointer is released only afterwards. If a progress
// dialog was open, RunProgressDialog() continues after its modal loop, sees the null pointer and
// leaves the window alone.
void CInstrumentListEditModel::Shutdown()
{
    if (m_isRefreshing) CancelRefresh();
    // No notifications arrive after the shutdown, so close the dialog now.
    if (m_progressDialog) m_progressDialog->ShowPhaseAndClose(CInstruListProgressDlg::Cancelled);
    m_dtmAccess = nullptr;
    CEditModelBase::Shutdown();
}

bool CInstrumentListEditModel::OnActionEvent(CActionEvent& event)
{
    constexpr std::u16string_view helpTopic = u"3";
    switch (event.GetActionId()) {
    case Help:
        if (m_dtmAccess) ThrowIfFailed(m_dtmAccess->OpenOnlineHelp(Bstr(helpTopic).Get()));
        return true;
    case Refresh:
        RefreshInstrumentList();
        return true;
    case Close:
        if (m_isRefreshing) CancelRefresh();
        RequestClose();
        return true;
    default:
        return false;
    }
}

void CInstrumentListEditModel::RefreshInstrumentList()
{
    if (!m_dtmAccess) return;
    VARIANT_BOOL areDialogsAllowed = VARIANT_FALSE;
    ThrowIfFailed(m_dtmAccess->IsPrivateDialogEnabled(&areDialogsAllowed));
    // Both flags are set before the request, so a notification that arrives during the call
    // already finds the new state.
    m_isCancelRequested = false;
    m_isRefreshing = true;
    // Disabling the Refresh button would move the focus to the Close button, so focus the list first.
    if (IApplicationView* view = GetUIController()->GetView(c_view)) view->GetWindow()->setFocus();
    UpdateRefreshButton(false);
    if (areDialogsAllowed == VARIANT_TRUE) return RunProgressDialog();
    // After an accepted request, m_isRefreshing stays set until OnRefreshEnded(). A rejected one
    // brings no such notification, so the state is restored here.
    if (RequestRefresh()) return;
    m_isRefreshing = false;
    UpdateRefreshButton(true);
}

// The dialog lives on the stack, and the modal loop keeps this method running while notifications
// arrive. The pointer is set before the request so that they find the dialog, and cleared before
// the dialog is destroyed.
void CInstrumentListEditModel::RunProgressDialog()
{
    CInstruListProgressDlg dialog(*GetTextResource(), [this] { CancelRefresh(); });
    m_progressDialog = &dialog;
    // 99 rather than 100, because SetProgress() would close the dialog at 100 and the user could
    // not read the message.
    if (!RequestRefresh()) dialog.SetProgress(99, CInstruListProgressDlg::Failed);
    GetUIController()->RunModal(dialog);
    m_progressDialog = nullptr;
    if (!m_dtmAccess || !GetUIController()->GetActionArea()) return; // The frame application closed the window.
    m_isRefreshing = false;
    UpdateRefreshButton(true);
}

bool CInstrumentListEditModel::RequestRefresh() const
{
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    // The call can succeed and still report that the DTM did not accept the request, so both
    // results count.
    return Succeeded(m_dtmAccess->RefreshInstrumentList(&isAccepted)) && isAccepted == VARIANT_TRUE;
}

// Only asks the DTM to stop. The result can be ignored, because the flag alone makes
// OnRefreshEnded() discard a list that was already on its way.
void CInstrumentListEditModel::CancelRefresh()
{
    m_isCancelRequested = true;
    VARIANT_BOOL ignored = VARIANT_FALSE;
    if (m_dtmAccess) m_dtmAccess->CancelRefreshInstrumentList(&ignored);
}

void CInstrumentListEditModel::UpdateUI(std::int32_t notificationCode, std::u16string_view notificationText)
{
    switch (notificationCode) {
    case DtmNotification::DtmInfoChanged:
        return OnDtmInfoChanged(notificationText);
    case DtmNotification::NewInstrumentList:
    case DtmNotification::InstrumentListCancelled:
        return OnRefreshEnded(notificationCode, notificationText);
    case DtmNotification::InstrumentListProgress:
        return ShowProgress(notificationText);
    default:
        return;
    }
}

void CInstrumentListEditModel::OnDtmInfoChanged(std::u16string_view dtmInfoDocument) const
{
    // A value that is missing from the document leaves its button as it is.
    const auto info = ParseDtmInfo(dtmInfoDocument);
    if (info.isPrivateDialogEnabled)
        GetUIController()->GetActionArea()->EnableButton(Help, *info.isPrivateDialogEnabled);
    if (const auto isCommunicationSet = info.IsCommunicationSet()) UpdateRefreshButton(*isCommunicationSet);
}

void CInstrumentListEditModel::ShowProgress(std::u16string_view percentText) const
try {
    const auto percent = ParseNumber<std::int32_t>(percentText);
    // After a cancel request, progress is ignored so that it does not replace the canceling text.
    // Negative values are dropped, 40 moves the bar to 40, and 100 closes the dialog even if the
    // list has not arrived yet.
    if (m_progressDialog && !m_progressDialog->IsCancelling() && percent >= 0)
        m_progressDialog->SetProgress(percent, CInstruListProgressDlg::InProgress);
} catch (...) { // `percentText` is not a number, so ignore the notification.
}

void CInstrumentListEditModel::OnRefreshEnded(std::int32_t notificationCode, std::u16string_view listDocument)
{
    // A new list that arrives after a cancel request counts as cancelled, so the rows shown before
    // stay in place.
    const bool isCancelled = notificationCode == DtmNotification::InstrumentListCancelled || m_isCancelRequested;
    if (m_progressDialog && isCancelled) m_progressDialog->ShowPhaseAndClose(CInstruListProgressDlg::Cancelled);
    if (m_progressDialog && !isCancelled) m_progressDialog->SetProgress(100, CInstruListProgressDlg::Finished);
    if (!isCancelled) ShowList(listDocument);
    m_isRefreshing = false;
    // If the progress dialog is still open, this leaves the button disabled, and
    // RunProgressDialog() enables it once the modal loop has ended.
    UpdateRefreshButton(IsRefreshPossible());
}

void CInstrumentListEditModel::ShowList(std::u16string_view listDocument) const
{
    // The cast also gives null if the view does not exist, and then nothing is loaded.
    if (auto* view = dynamic_cast<CInstrumentListView*>(GetUIController()->GetView(c_view)))
        view->LoadInstrumentList(listDocument);
}

void CInstrumentListEditModel::UpdateRefreshButton(bool isRefreshPossible) const
{
    // Refreshing the list restarts the multiplexer, which observers (users with read-only access) may not do.
    const bool mayRefresh = GetUIController()->GetUserLevel() != u"observer";
    // The argument is only one of the conditions. Callers must therefore clear m_isRefreshing and
    // m_progressDialog before they call this to enable the button.
    if (CActionArea* actions = GetUIController()->GetActionArea())
        actions->EnableButton(Refresh, isRefreshPossible && mayRefresh && !m_isRefreshing && !m_progressDialog);
}

bool CInstrumentListEditModel::IsRefreshPossible() const
{
    // If the DTM does not say whether communication is set, the refresh is allowed, and the DTM
    // can still reject the request.
    return RequestDtmInfo(GetDtmServices()).IsCommunicationSet().value_or(true);
}
