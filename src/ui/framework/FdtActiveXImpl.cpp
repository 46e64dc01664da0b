#include "ui/framework/FdtActiveXImpl.h"

#include "fdt/IControlRegistration.h"
#include "ui/framework/ActionArea.h"
#include "ui/framework/DtmInfo.h"
#include "ui/framework/EditModelBase.h"
#include "ui/framework/FdtSplitterWindow.h"
#include "ui/framework/IdentificationArea.h"
#include "ui/framework/NavigationArea.h"
#include "ui/framework/QtText.h"
#include "ui/framework/SharedIcons.h"
#include "ui/framework/StatusArea.h"
#include "ui/framework/TabFocusRing.h"
#include "ui/framework/ToolbarArea.h"

#include <QApplication>
#include <QKeyEvent>

#include <algorithm>

// The content of the window. Must not use the CFdtActiveXImpl, which may be deleted before this widget.
class CFdtActiveXImpl::WindowContent final : public QWidget
{
public:
    WindowContent(QWidget* parent, CUIController& controller, const CTextProvider& texts);
    ~WindowContent() override { CSharedIcons::Release(); }

    void SetInitialSplitterPosition(const CUIController& controller);
    void SetInitialFocus();

private:
    bool event(QEvent* event) override;
    bool focusNextPrevChild(bool forward) override { return m_focusRing.MoveFocus(forward); }
    void LayOut();

    CTabFocusRing m_focusRing;
    CFdtSplitterWindow* const m_splitter = new CFdtSplitterWindow;
    CActionArea* const m_actions = new CActionArea;
    CIdentificationArea* const m_identification = new CIdentificationArea;
    CStatusArea* const m_status = new CStatusArea;
    CToolbarArea* const m_toolbar = new CToolbarArea;
    CNavigationArea* const m_navigation = new CNavigationArea;
};

CFdtActiveXImpl::WindowContent::WindowContent(QWidget* parent, CUIController& controller, const CTextProvider& texts)
    : QWidget(parent)
{
    CSharedIcons::AddRef();
    SetDefaultFontSize(*this);
    for (QWidget* area : std::initializer_list<QWidget*>{m_identification, m_toolbar, m_splitter, m_actions, m_status})
        area->setParent(this);
    m_splitter->SetNavigation(m_navigation);

    controller.SetWindowContent(this);
    controller.SetFocusRing(&m_focusRing);
    controller.SetSplitterWindow(m_splitter);
    controller.SetActionArea(m_actions);
    controller.SetIdentificationArea(m_identification);
    controller.SetStatusArea(m_status);
    controller.SetToolbarArea(m_toolbar);
    controller.SetNavigationArea(m_navigation);
    m_navigation->SetUIController(&controller);
    m_actions->SetUIController(&controller);
    m_toolbar->SetUIController(&controller);
    m_status->SetTextResource(&texts);
    m_toolbar->SetTextResource(&texts);
    m_focusRing.AddWindow(CTabFocusRing::Actions, m_actions);
    m_focusRing.AddWindow(CTabFocusRing::Navigation, m_navigation);
}

bool CFdtActiveXImpl::WindowContent::event(QEvent* event)
{
    if (event->type() == QEvent::Resize || event->type() == QEvent::LayoutRequest) LayOut();
    return QWidget::event(event);
}

// If the window is not tall enough for everything, the view shrinks first and the status bar last.
void CFdtActiveXImpl::WindowContent::LayOut()
{
    int remaining = height();
    const auto take = [&remaining](const QWidget& area, int preferredHeight) {
        const int taken = area.isHidden() ? 0 : std::min(preferredHeight, remaining);
        remaining -= taken;
        return taken;
    };
    const int status = take(*m_status, m_status->GetHeight());
    const int toolbar = take(*m_toolbar, m_toolbar->GetHeight());
    const int actions = take(*m_actions, m_actions->GetHeight());
    const int identification = take(*m_identification, m_identification->GetHeight());
    int top = 0;
    const auto place = [&](QWidget& area, int height) {
        area.setGeometry(0, top, width(), height);
        top += height;
    };
    place(*m_identification, identification);
    place(*m_toolbar, toolbar);
    place(*m_splitter, remaining);
    place(*m_actions, actions);
    place(*m_status, status);
}

void CFdtActiveXImpl::WindowContent::SetInitialSplitterPosition(const CUIController& controller)
{
    LayOut(); // The splitter needs its final size here, but Qt would not call LayOut() until the window is shown.
    const double ratio = controller.GetNavigationPaneRatio();
    m_splitter->SetSplitterPosition(ratio != 0.0 ? int(width() * ratio) : controller.GetNavigationPaneWidth());
}

void CFdtActiveXImpl::WindowContent::SetInitialFocus()
{
    if (!m_navigation->isHidden()) return m_navigation->setFocus();
    QWidget* focused = QApplication::focusWidget();
    // Check isVisible() too, because the navigation tree may still have focus even though it is hidden.
    if (focused && focused->isVisible() && m_splitter->isAncestorOf(focused)) return;
    if (focused) focused->clearFocus();
    m_focusRing.MoveFocus(true);
}

// The frame application embeds this widget in its own window, and may delete the widget at any time.
class CFdtActiveXImpl::Window final : public QWidget
{
public:
    Window(QWidget* parent, CFdtActiveXImpl& owner) : QWidget(parent), m_owner(&owner) {}
    ~Window() override
    {
        if (m_owner) m_owner->OnWindowDeleted();
    }
    void ClearOwner() { m_owner = nullptr; }

private:
    // Accept the Enter key. Otherwise, it would trigger the default button of the surrounding dialog.
    void keyPressEvent(QKeyEvent* event) override
    {
        event->setAccepted(event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter);
    }
    void resizeEvent(QResizeEvent*) override
    {
        if (m_owner) m_owner->m_content->resize(size());
    }
    QSize sizeHint() const override { return m_owner ? m_owner->m_preferredSize : QSize(); }

    CFdtActiveXImpl* m_owner;
};

CFdtActiveXImpl::CFdtActiveXImpl(IUnknown& control, const LayoutOptions& layoutOptions, QSize preferredSize)
    : m_control(control),
      m_preferredSize(preferredSize),
      m_controller(layoutOptions, &control, [this] {
          if (!m_queuedUpdates.empty()) m_messageReceiver.Post([this] { ProcessQueuedUpdates(); });
      })
{
}

CFdtActiveXImpl::~CFdtActiveXImpl()
{
    if (!m_window) return;
    m_window->ClearOwner();
    delete m_window;
}

HRESULT CFdtActiveXImpl::CreateWidget(QWidget* parent, QWidget** widget)
try {
    if (!widget) return E_POINTER;
    if (m_window) return E_FAIL;
    m_window = new Window(parent, *this);
    m_content = new WindowContent(m_window, m_controller, m_texts);
    *widget = m_window;
    return S_OK;
} catch (...) {
    return ResultOfCurrentException();
}

// The frame application may delete the window without calling PrepareToRelease().
void CFdtActiveXImpl::OnWindowDeleted()
{
    m_window = nullptr;
    m_content = nullptr;
    m_controller.CloseAllViews();
    // Release the DTM later, because ReleaseDtm() may call the frame application, which is still deleting the window.
    if (m_dtm) m_messageReceiver.Post([this] { ReleaseDtm(); });
}

HRESULT CFdtActiveXImpl::Init(BSTR invokeId, BSTR functionCall, IDtm* dtm, VARIANT_BOOL* result)
{
    if (!result) return E_POINTER;
    *result = VARIANT_FALSE;
    const bool isCall = View(functionCall).find(u"x-schema:DTMFunctionCallSchema.xml") != std::u16string_view::npos;
    if (!m_window || !dtm || !isCall) return S_OK;
    // The DTM may send notifications before the edit model is ready for them.
    const CUIController::DeletionGuard guard = m_controller.BlockNotifications();
    try {
        m_invokeId = View(invokeId);
        m_dtm = dtm;
        // Set this before the first call to the DTM, because the control can be closed during each call.
        m_isRegistering = true;
        m_isClosedWhileRegistering = false;
        if (m_editModel) {
            // If RegisterWithDtm() fails, ReleaseDtm() shuts down the edit model. The edit model must therefore be
            // initialized before the registration.
            m_editModel->Init(m_controller, m_texts, m_dtm, m_invokeId, m_progId);
            m_editModel->SetFunctionCall(View(functionCall));
        }
        const bool canRegister = RegisterWithDtm();
        m_isRegistering = false;
        if (m_isClosedWhileRegistering) return ReleaseDtm(), S_OK;
        m_controller.SetTextResource(&m_texts);
        m_controller.SetProgId(m_progId);
        StartUserInterface();
        *result = ToVariantBool(canRegister);
        return S_OK;
    } catch (...) {
        m_isRegistering = false;
        ReleaseDtm();
        return ResultOfCurrentException();
    }
}

bool CFdtActiveXImpl::RegisterWithDtm()
{
    const auto control = ComPtr<IUnknown>(&m_control).As<IDtmActiveXControl>();
    const Bstr progId(m_progId), invokeId(m_invokeId);
    VARIANT_BOOL isAccepted = VARIANT_FALSE;
    if (const auto registration = m_dtm.As<IControlRegistration>()) {
        m_texts.SetInfoAccess(registration.As<IDTMInfoAccess>());
        ThrowIfFailed(
            registration->RegisterControl(progId.Get(), invokeId.Get(), control.Get(), VARIANT_TRUE, &isAccepted));
    } else if (const auto services = m_dtm.As<IDTMBaseServices>()) {
        m_texts.SetBaseServices(services);
        ThrowIfFailed(
            services->RegisterActiveXControl(progId.Get(), invokeId.Get(), control.Get(), VARIANT_TRUE, &isAccepted));
    } else {
        return false;
    }
    m_isRegistered = isAccepted == VARIANT_TRUE;
    m_controller.EnableEditing(m_isRegistered);
    return true;
}

void CFdtActiveXImpl::StartUserInterface()
{
    ReadDtmInfo();
    const Text treeName = m_texts.GetText(u"NAVIGATION_TREE", u"Pages");
    if (!m_content) return; // ReadDtmInfo() and GetText() call the DTM, and each call may close the window.
    m_controller.GetNavigationArea()->setAccessibleName(ToQt(treeName));
    if (m_editModel) {
        m_controller.SetEditModel(m_editModel);
        m_editModel->CreateUI();
    }
    if (m_content) m_content->SetInitialSplitterPosition(m_controller);
    if (CNavigationArea* navigation = m_controller.GetNavigationArea()) navigation->SelectFirstEntry();
    if (m_content) m_content->SetInitialFocus();
}

// Shows the DTM's name and state, and applies the user level. Changes nothing if the DTM returns an error.
void CFdtActiveXImpl::ReadDtmInfo()
try {
    Bstr text;
    if (const auto access = m_dtm.As<IDTMInfoAccess>())
        ThrowIfFailed(access->GetDtmStatus(text.Out()));
    else if (const auto services = m_dtm.As<IDTMBaseServices>())
        ThrowIfFailed(services->GetDTMInfo(text.Out()));
    const DtmInfo info = ParseDtmInfo(text);
    if (!m_content || info == DtmInfo()) return;
    // TranslateName() calls the DTM, which may close the window. GetStatusArea() would then return null, so get the
    // status area first. The DeletionGuard in Init() keeps the status area alive.
    CStatusArea& status = *m_controller.GetStatusArea();
    m_controller.GetIdentificationArea()->SetDtmName(m_texts.TranslateName(info.name));
    status.SetConnectionState(CStatusArea::ParseConnectionState(info.connectionState));
    status.SetDataSetState(CStatusArea::ParseDataSetState(info.dataSetState));
    m_controller.SetUserLevel(info.userLevel);
    if (m_editModel) m_editModel->SetUserLevel(info.userLevel);
    m_controller.SetPrivateDialogEnabled(info.isPrivateDialogEnabled.value_or(false));
} catch (...) {
}

HRESULT CFdtActiveXImpl::PrepareToRelease(VARIANT_BOOL* result)
{
    if (!result) return E_POINTER;
    *result = VARIANT_FALSE;
    const CUIController::DeletionGuard guard(m_controller);
    try {
        if (m_editModel && !m_editModel->CanClose()) return S_OK;
    } catch (...) {
        return ResultOfCurrentException();
    }
    ReleaseDtm();
    *result = VARIANT_TRUE;
    return S_OK;
}

void CFdtActiveXImpl::ReleaseDtm()
{
    // If Init() is still registering the control, do not release the DTM yet. Init() calls this function again after
    // the registration.
    if (m_isRegistering) {
        m_isClosedWhileRegistering = true;
        return;
    }
    // Keep the control alive, because the DTM may release the last reference to it.
    const CUIController::DeletionGuard guard(m_controller);
    const ComPtr<IDtm> dtm = std::exchange(m_dtm, nullptr);
    if (!dtm) return;
    // Ignore exceptions, so that the control is unregistered even if the edit model throws.
    const auto attempt = [](const auto& step) {
        try {
            step();
        } catch (...) {
        }
    };
    if (CEditModelBase* model = std::exchange(m_editModel, nullptr)) attempt([&] { model->Shutdown(); });
    m_controller.SetEditModel(nullptr);
    attempt([&] {
        const Bstr invokeId(m_invokeId);
        VARIANT_BOOL ignored = VARIANT_FALSE;
        if (const auto registration = dtm.As<IControlRegistration>())
            registration->UnregisterControl(invokeId.Get(), ToVariantBool(m_isRegistered), &ignored);
        else if (const auto services = dtm.As<IDTMBaseServices>())
            services->UnregisterActiveXControl(invokeId.Get(), ToVariantBool(m_isRegistered), &ignored);
    });
    m_texts.SetInfoAccess(nullptr);
    m_texts.SetBaseServices(nullptr);
}

HRESULT CFdtActiveXImpl::OnUpdateUI(std::int32_t notificationCode, const VARIANT& notificationText)
try {
    Text text = VariantToText(notificationText);
    if (m_queuesUpdatesDuringEvents && (m_controller.AreNotificationsBlocked() || !m_queuedUpdates.empty()))
        m_queuedUpdates.push_back({notificationCode, std::move(text)});
    else
        m_controller.UpdateUI(notificationCode, text);
    return S_OK;
} catch (...) {
    return E_FAIL;
}

void CFdtActiveXImpl::ProcessQueuedUpdates()
{
    // While notifications are blocked, leave them in the queue. This function is called again when they are unblocked.
    if (m_queuedUpdates.empty() || m_controller.AreNotificationsBlocked()) return;
    const QueuedUpdate update = std::move(m_queuedUpdates.front());
    m_queuedUpdates.pop_front();
    // UpdateUI() may open a dialog, so schedule the next notification first.
    if (!m_queuedUpdates.empty()) m_messageReceiver.Post([this] { ProcessQueuedUpdates(); });
    try {
        m_controller.UpdateUI(update.notificationCode, update.notificationText);
    } catch (...) { // Ignore the error, because OnUpdateUI() has already returned S_OK.
    }
}
