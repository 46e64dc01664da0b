#include "ui/instrumentlist/InstrumentListEditModel.h"

#include "fdt/DtmNotification.h"
#include "platform/Numbers.h"
#include "ui/framework/ActionArea.h"
#include "ui/framework/DtmInfo.h"
#include "ui/framework/TextProvider.h"
#include "ui/framework/UIController.h"
#include "ui/instrumentlist/InstruListProgressDlg.h"
#include "ui/instrumentlist/InstrumentListView.h"

static constexpr int c_view = 1;

void CInstrumentListEditModel::CreateUI()
{
    if (!GetDtmServices()) return;
    CUIController& controller = *GetUIController();
    CActionArea& actions = *controller.GetActionArea();
    const CTextProvider& texts = *GetTextResource();
    m_access = GetDtmServices().As<ITavrelAccess>();
    controller.HideToolbar(true);
    controller.LoadLayout(u"<UILayoutDescription><NavigationArea hide='1'>"
                          u"<Entry label='InstrumentList' assignedApplicationViewId='1'/>"
                          u"</NavigationArea></UILayoutDescription>");
    actions.AddButton(Help, texts.GetText(u"BUTTON_HELP", u"Help"));
    actions.AddButton(Refresh, texts.GetText(u"BUTTON_REFRESH", u"Refresh"));
    actions.AddButton(Close, texts.GetText(u"BUTTON_CLOSE", u"Close"));
    ShowIdentification();
    VARIANT_BOOL hasDialogs = VARIANT_FALSE;
    if (m_access) {
        Check(m_access->IsPrivateDialogEnabled(&hasDialogs));
        actions.EnableButton(Help, hasDialogs == VARIANT_TRUE);
    }
    OfferRefresh(IsRefreshPossible());

    if (!AddView(c_view, std::make_unique<CInstrumentListView>(texts))) return;
    controller.ActivateView(c_view);
    Bstr list;
    if (m_access) Check(m_access->GetCachedInstrumentList(list.Out()));
    ShowList(list.View());
}

// Whoever closes the window does not wait for the list.
void CInstrumentListEditModel::Shutdown()
{
    if (m_isRefreshing) CancelRefresh();
    if (m_dialog) m_dialog->End(CInstruListProgressDlg::Cancelled); // The DTM tells it nothing any more.
    m_access = nullptr;
    CEditModelBase::Shutdown();
}

// The buttons

bool CInstrumentListEditModel::OnActionEvent(CActionEvent& event)
{
    constexpr std::u16string_view helpTopic = u"3";
    switch (event.GetActionId()) {
    case Help:
        if (m_access) Check(m_access->OpenOnlineHelp(Bstr(helpTopic).Get()));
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
    if (!m_access) return;
    VARIANT_BOOL hasDialogs = VARIANT_FALSE;
    Check(m_access->IsPrivateDialogEnabled(&hasDialogs));
    m_isCancelRequested = false;
    m_isRefreshing = true;
    if (IApplicationView* view = GetUIController()->GetView(c_view)) view->GetWindow()->setFocus(); // Not to Close.
    OfferRefresh(false);
    if (hasDialogs == VARIANT_TRUE) return RunProgressDialog();
    if (RequestRefresh()) return;
    m_isRefreshing = false;
    OfferRefresh(true);
}

void CInstrumentListEditModel::RunProgressDialog()
{
    CInstruListProgressDlg dialog(*GetTextResource(), [this] { CancelRefresh(); });
    m_dialog = &dialog;
    if (!RequestRefresh()) dialog.SetProgress(99, CInstruListProgressDlg::Failed);
    GetUIController()->RunModal(dialog);
    m_dialog = nullptr;
    if (!m_access || !GetUIController()->GetActionArea()) return; // The window was closed under the dialog.
    m_isRefreshing = false;
    OfferRefresh(true);
}

bool CInstrumentListEditModel::RequestRefresh() const
{
    VARIANT_BOOL isTaken = VARIANT_FALSE;
    return Succeeded(m_access->RefreshInstrumentList(&isTaken)) && isTaken == VARIANT_TRUE;
}

void CInstrumentListEditModel::CancelRefresh()
{
    m_isCancelRequested = true;
    VARIANT_BOOL ignored = VARIANT_FALSE;
    if (m_access) m_access->CancelRefreshInstrumentList(&ignored);
}

// What the DTM tells

void CInstrumentListEditModel::UpdateUI(std::int32_t code, std::u16string_view text)
{
    switch (code) {
    case DtmNotification::DtmInfo:
        return ShowDtmInfo(text);
    case DtmNotification::NewInstrumentList:
    case DtmNotification::InstrumentListCancelled:
        return RefreshHasEnded(code, text);
    case DtmNotification::InstrumentListProgress:
        return ShowProgress(text);
    default:
        return;
    }
}

void CInstrumentListEditModel::ShowDtmInfo(std::u16string_view text) const
{
    const auto info = ParseDtmInfo(text);
    if (info.isPrivateDialogEnabled)
        GetUIController()->GetActionArea()->EnableButton(Help, *info.isPrivateDialogEnabled);
    if (const auto hasCommunication = info.HasCommunication()) OfferRefresh(*hasCommunication);
}

void CInstrumentListEditModel::ShowProgress(std::u16string_view text) const
try {
    const auto percent = ParseNumber<std::int32_t>(text);
    if (m_dialog && !m_dialog->IsCancelling() && percent >= 0)
        m_dialog->SetProgress(percent, CInstruListProgressDlg::InProgress);
} catch (...) { // It is no number. The next one may be.
}

void CInstrumentListEditModel::RefreshHasEnded(std::int32_t code, std::u16string_view list)
{
    const bool isCancelled = code == DtmNotification::InstrumentListCancelled || m_isCancelRequested;
    if (m_dialog && isCancelled) m_dialog->End(CInstruListProgressDlg::Cancelled);
    if (m_dialog && !isCancelled) m_dialog->SetProgress(100, CInstruListProgressDlg::Finished);
    if (!isCancelled) ShowList(list);
    m_isRefreshing = false;
    OfferRefresh(IsRefreshPossible());
}

void CInstrumentListEditModel::ShowList(std::u16string_view list) const
{
    if (auto* view = dynamic_cast<CInstrumentListView*>(GetUIController()->GetView(c_view)))
        view->LoadInstrumentList(list);
}

void CInstrumentListEditModel::OfferRefresh(bool isPossible) const
{
    const bool mayRefresh = GetUIController()->GetUserLevel() != u"observer"; // It restarts the multiplexer.
    if (CActionArea* actions = GetUIController()->GetActionArea())
        actions->EnableButton(Refresh, isPossible && mayRefresh && !m_isRefreshing && !m_dialog);
}

bool CInstrumentListEditModel::IsRefreshPossible() const
{
    return AskForDtmInfo(GetDtmServices()).HasCommunication().value_or(true);
}
