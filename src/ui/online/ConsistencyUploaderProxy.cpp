#include "ui/online/ConsistencyUploaderProxy.h"

#include "fdt/DtmNotification.h"
#include "platform/Numbers.h"
#include "ui/framework/NavigationArea.h"
#include "ui/framework/TextProvider.h"
#include "ui/framework/UIController.h"
#include "ui/online/ConsistencyView.h"
#include "ui/online/OnlineEditModel.h"

CConsistencyUploaderProxy::CConsistencyUploaderProxy(COnlineEditModel& owner) : m_owner(owner)
{
    using namespace std::chrono_literals;
    m_patience.setSingleShot(true);
    m_patience.setInterval(2s);
    QObject::connect(&m_patience, &QTimer::timeout, &m_patience, [this] {
        const CUIController::Work work(*m_controller);
        try {
            OnOffline();
        } catch (...) { // The normal views cannot be built now.
        }
    });
}

void CConsistencyUploaderProxy::Init(CUIController& controller, const ComPtr<IParameterAccess>& dtm,
                                     const CTextProvider& texts)
{
    m_controller = &controller;
    m_texts = &texts;
    m_user = dtm.As<IUserInteraction>();
}

void CConsistencyUploaderProxy::Start()
{
    if (m_state != Idle) return;
    ShowProgressView();
    m_state = Started;
    Show(u"ONLINE_CONSISTENCY_LOADING", 0);
}

bool CConsistencyUploaderProxy::UpdateUI(std::int32_t code, std::u16string_view text)
{
    switch (code) {
    case DtmNotification::IdentityCheckStarts:
        if (m_state == Idle) ShowProgressView();
        m_state = Running;
        Show(u"ONLINE_CHECKING_IDENTITY_START", 0);
        return true;
    case DtmNotification::IdentityCheckHasEnded:
        Show(u"ONLINE_CHECKING_IDENTITY_END", 100);
        if (text == u"2" || !m_uploadFollows) return Finish(), true;
        m_state = Started; // The page stays for the upload.
        m_patience.start();
        return true;
    case DtmNotification::ConsistencyUploadStarts:
        m_patience.stop();
        if (m_state == Idle) ShowProgressView();
        m_state = Started;
        Show(u"ONLINE_CONSISTENCY_START", 0);
        return true;
    case DtmNotification::ConsistencyUploadProgress:
        m_state = Running;
        Show(u"ONLINE_CONSISTENCY_INPROGRESS", ParseNumber<std::uint8_t>(text));
        return true;
    case DtmNotification::ConsistencyUploadHasEnded:
        m_state = Started;
        if (text == u"success") Show(u"ONLINE_CONSISTENCY_SUCCESS");
        if (text == u"error") ReportFailure();
        Finish();
        return true;
    case DtmNotification::ObservedValueChanged:
        return m_state != Idle;
    default:
        return false;
    }
}

void CConsistencyUploaderProxy::OnOffline()
{
    if (m_state == Started) Finish();
}

void CConsistencyUploaderProxy::ReportFailure()
{
    Show(u"ONLINE_CONSISTENCY_FAILURE");
    if (!m_user) return;
    const Bstr title(m_texts->GetText(u"ONLINEUI_MSGBOX_TITLE"));
    const Bstr message(m_texts->GetText(u"ERROR_CREATING_ONLINE_CONSISTENCY"));
    m_user->ShowMessage(FdtMessageType::Exclamation, title.Get(), message.Get());
    VARIANT_BOOL ignored = VARIANT_FALSE;
    if (const auto dtm = m_user.As<IParameterAccess>())
        dtm->ManageEditSession(c_onlineStore, static_cast<std::int32_t>(EditRequestKind::AuditTrailEvent),
                               message.Get(), &ignored);
}

// The screen

CConsistencyView* CConsistencyUploaderProxy::GetProgressView() const
{
    return dynamic_cast<CConsistencyView*>(m_controller->GetView(COnlineEditModel::Progress));
}

void CConsistencyUploaderProxy::Show(std::u16string_view textKey, std::optional<int> percent)
{
    CConsistencyView* view = m_state == Idle ? nullptr : GetProgressView();
    if (!view) return;
    view->SetStatusText(m_texts->GetText(textKey));
    if (percent) view->SetProgress(*percent);
}

void CConsistencyUploaderProxy::ShowProgressView()
{
    m_uploadFollows = m_owner.IsNeeded(u"IsConsistencyUploadNeeded");
    m_controller->HideNavigationTree(true);
    m_controller->HideToolbar(true);
    m_owner.TakeWindowFor(COnlineEditModel::Progress);
}

void CConsistencyUploaderProxy::Finish()
{
    m_state = Idle; // First: if the normal views cannot be built now, they can later.
    ShowNormalView();
}

void CConsistencyUploaderProxy::ShowNormalView()
{
    m_owner.ReloadLayout();                 // Which shows the view that is selected in the tree.
    if (m_owner.IsLayoutOutdated()) return; // A method has begun meanwhile. When it ends, they return.
    CNavigationArea* navigation = m_controller->GetNavigationArea();
    if (navigation && !navigation->isHidden() && m_controller->MayTakeFocus()) navigation->setFocus();
}
