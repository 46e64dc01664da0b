/*
 * Shows a progress page while the DTM checks the identity of the device and uploads its values,
 * and then returns to the normal view. Notifications arrive in UpdateUI and move m_state between
 * Idle, WaitingForProgress and Running. Finish sets Idle again and reloads the layout. A timer
 * covers the time between the identity check and an upload that may follow. Init must run first,
 * because the other methods use the controller and the texts without checking them.
 */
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
    m_uploadStartTimeout.setSingleShot(true);
    m_uploadStartTimeout.setInterval(2s);
    // The timer is also the context object, so the connection ends when the timer is destroyed.
    QObject::connect(&m_uploadStartTimeout, &QTimer::timeout, &m_uploadStartTimeout, [this] {
        const CUIController::DeletionGuard guard(*m_controller);
        // An exception must not leave a slot and pass through Qt's event loop.
        try {
            ClosePageUnlessRunning();
        } catch (...) { // If the layout cannot be loaded, the progress page stays open.
        }
    });
}

// Keeps pointers to the controller and the texts, so both must outlive their use here. If the DTM
// does not offer IUserInteraction, upload failures appear only on the progress page.
void CConsistencyUploaderProxy::Init(CUIController& controller, const ComPtr<IParameterAccess>& dtm,
                                     const CTextProvider& texts)
{
    m_controller = &controller;
    m_texts = &texts;
    m_userInteraction = dtm.As<IUserInteraction>();
}

void CConsistencyUploaderProxy::PrepareForDeviceChecks()
{
    if (m_state != Idle) return;
    // The state changes only after the page has been opened, so it stays Idle if that throws.
    // ShowStatus() must come last, because it does nothing in the Idle state.
    ShowProgressView();
    m_state = WaitingForProgress;
    ShowStatus(u"ONLINE_CONSISTENCY_LOADING", 0);
}

bool CConsistencyUploaderProxy::UpdateUI(std::int32_t notificationCode, std::u16string_view notificationText)
{
    switch (notificationCode) {
    case DtmNotification::IdentityCheckStarts:
        if (m_state == Idle) ShowProgressView();
        m_state = Running;
        ShowStatus(u"ONLINE_CHECKING_IDENTITY_START", 0);
        return true;
    case DtmNotification::IdentityCheckHasEnded:
        ShowStatus(u"ONLINE_CHECKING_IDENTITY_END", 100);
        // With the text "2", or if no upload is expected, the page closes at once. Otherwise it
        // closes after two seconds unless an upload has started by then.
        if (notificationText == u"2" || !m_isUploadExpected) return Finish(), true;
        m_state = WaitingForProgress; // The DTM may read all values next, so keep the progress page open.
        m_uploadStartTimeout.start();
        return true;
    case DtmNotification::ConsistencyUploadStarts:
        // The upload has started, so the timer must no longer close the page.
        m_uploadStartTimeout.stop();
        if (m_state == Idle) ShowProgressView();
        m_state = WaitingForProgress;
        ShowStatus(u"ONLINE_CONSISTENCY_START", 0);
        return true;
    case DtmNotification::ConsistencyUploadProgress:
        // In this state ClosePageUnlessRunning() leaves the page open, even if the timer expires.
        m_state = Running;
        ShowStatus(u"ONLINE_CONSISTENCY_INPROGRESS", ParseNumber<std::uint8_t>(notificationText));
        return true;
    case DtmNotification::ConsistencyUploadHasEnded:
        // ShowStatus() needs a state other than Idle to display the result. A text other than
        // "success" or "error" ends the upload without a message.
        m_state = WaitingForProgress;
        if (notificationText == u"success") ShowStatus(u"ONLINE_CONSISTENCY_SUCCESS");
        if (notificationText == u"error") ReportUploadFailure();
        Finish();
        return true;
    case DtmNotification::ObservedValueChanged:
        // Reported as handled only while the progress page is in use.
        return m_state != Idle;
    default:
        return false;
    }
}

void CConsistencyUploaderProxy::ClosePageUnlessRunning()
{
    if (m_state == WaitingForProgress) Finish();
}

void CConsistencyUploaderProxy::ReportUploadFailure()
{
    ShowStatus(u"ONLINE_CONSISTENCY_FAILURE");
    if (!m_userInteraction) return;
    const Bstr title(m_texts->GetText(u"ONLINEUI_MSGBOX_TITLE"));
    const Bstr message(m_texts->GetText(u"ERROR_CREATING_ONLINE_CONSISTENCY"));
    m_userInteraction->ShowMessage(FdtMessageType::Exclamation, title.Get(), message.Get());
    VARIANT_BOOL ignored = VARIANT_FALSE;
    // The log entry has the same text as the message box. It is skipped if the object does not
    // offer IParameterAccess, and its result does not matter here.
    if (const auto dtm = m_userInteraction.As<IParameterAccess>())
        dtm->ManageEditSession(c_onlineStoreId, static_cast<std::int32_t>(EditRequestKind::LogAuditTrailEvent),
                               message.Get(), &ignored);
}

CConsistencyView* CConsistencyUploaderProxy::GetProgressView() const
{
    return dynamic_cast<CConsistencyView*>(m_controller->GetView(COnlineEditModel::Progress));
}

void CConsistencyUploaderProxy::ShowStatus(std::u16string_view textKey, std::optional<int> percent)
{
    CConsistencyView* view = m_state == Idle ? nullptr : GetProgressView();
    if (!view) return;
    view->SetStatusText(m_texts->GetText(textKey));
    // Without a percentage the bar keeps its position, as for the final success or failure text.
    if (percent) view->SetProgress(*percent);
}

void CConsistencyUploaderProxy::ShowProgressView()
{
    // Asked when the page opens and remembered, because the end of the identity check depends on
    // the answer.
    m_isUploadExpected = m_owner.IsCheckNeeded(u"IsConsistencyUploadNeeded");
    m_controller->HideNavigationTree(true);
    m_controller->HideToolbar(true);
    m_owner.ShowBuiltInView(COnlineEditModel::Progress);
}

void CConsistencyUploaderProxy::Finish()
{
    // ShowNormalView() loads the layout only in the Idle state.
    m_state = Idle;
    ShowNormalView();
}

void CConsistencyUploaderProxy::ShowNormalView()
{
    m_owner.ReloadLayout();                 // Also opens the view that is selected in the navigation tree.
    if (m_owner.IsLayoutOutdated()) return; // The layout will be loaded when the running device method ends.
    CNavigationArea* navigation = m_controller->GetNavigationArea();
    // The focus moves only to a visible navigation area, and only if the controller permits it.
    if (navigation && !navigation->isHidden() && m_controller->MayTakeFocus()) navigation->setFocus();
}
