#include "framework/frame/UIManager.h"

#include "fdt/IUpdateUI.h"
#include "framework/base/Logger.h"
#include "framework/frame/IContainerServices.h"
#include "framework/frame/IDTMNotification.h"
#include "platform/Clock.h"
#include "platform/Format.h"

#include <algorithm>

using std::chrono::milliseconds;

namespace {

// Waits up to 100 ms for `condition` to become true. Handles COM calls while waiting.
template <typename Condition>
void WaitBriefly(Condition condition)
{
    const milliseconds end = Clock::GetMonotonicTime() + milliseconds(100);
    while (!condition() && Clock::GetMonotonicTime() <= end) {
        PumpMessagesExceptInput();
        Clock::Sleep(milliseconds(1));
    }
}

} // namespace

void CUIManager::Initialize(IContainerServices& frameServices, IDTMNotification& notification)
{
    m_frameServices = &frameServices;
    m_frameNotifier = &notification;
    m_notifications.Start([](std::unique_ptr<Notification>& each) { DeliverNotification(*each); });
}

void CUIManager::RegisterActiveXControl(std::u16string_view progId, std::u16string_view invokeId,
                                        const ComPtr<IDispatch>& control)
{
    const ComPtr<IDtmActiveXControl> activeXControl = control.As<IDtmActiveXControl>();
    if (!activeXControl)
        throw CBaseException(u"CUIManager::RegisterActiveXControl", BaseErrorCode::InterfaceNotRegistered);
    RegisteredUserControl entry{CRegisteredInterface(activeXControl.Get()), Text(invokeId), Text(progId)};
    {
        const std::scoped_lock lock(m_mutex);
        m_controls.push_back(std::move(entry));
        ++m_openControlCount;
    }
    // A DTM function is disabled while its control is open, so tell the frame application to update its menu.
    if (m_frameNotifier) m_frameNotifier->SignalFunctionChanged();
}

bool CUIManager::UnregisterActiveXControl(std::u16string_view invokeId)
{
    std::list<RegisteredUserControl> removed;
    bool isClosing = false;
    {
        const std::scoped_lock lock(m_mutex);
        const auto found = std::ranges::find_if(
            m_controls, [&](const auto& each) { return EqualsIgnoringCase(each.invokeId, invokeId); });
        if (found == m_controls.end()) return false;
        removed.splice(removed.end(), m_controls, found);
        isClosing = m_isClosing;
    }
    RemovePendingNotifications(removed.front().control.GetCookie());
    if (!isClosing) m_frameNotifier->SignalFunctionChanged();

    const Text closedId = removed.front().invokeId;
    removed.clear();
    m_frameNotifier->SingalApplicationClosed(closedId);
    GetLogger().Log(LogLevel::LibraryTrace, {}, u"CUIManager::DestroyControl", u"ActiveX is released");
    const std::scoped_lock lock(m_mutex);
    --m_openControlCount;
    return true;
}

bool CUIManager::HasOpenControls() const
{
    const std::scoped_lock lock(m_mutex);
    return m_openControlCount > 0;
}

std::uint32_t CUIManager::FindControl(std::u16string_view progId) const
{
    const std::scoped_lock lock(m_mutex);
    const auto found = std::ranges::find(m_controls, progId, &RegisteredUserControl::progId);
    return found == m_controls.end() ? 0 : found->control.GetCookie();
}

void CUIManager::NotifyControl(std::u16string_view progId, std::int32_t code, std::u16string_view text)
{
    const std::scoped_lock lock(m_mutex);
    const auto found = std::ranges::find_if(m_controls, [&](const auto& each) { return each.progId == progId; });
    if (found != m_controls.end()) QueueNotification(*found, code, text);
}

void CUIManager::NotifyAllControls(std::int32_t code, std::u16string_view text)
{
    const std::scoped_lock lock(m_mutex);
    for (const RegisteredUserControl& control : m_controls)
        QueueNotification(control, code, text);
}

void CUIManager::QueueNotification(const RegisteredUserControl& control, std::int32_t code, std::u16string_view text)
{
    if (m_isClosing) return;
    m_notifications.PushBack(
        std::make_unique<Notification>(Notification{control.control.GetCookie(), code, Text(text)}));
}

// Does nothing if the control has been closed or does not support notifications.
void CUIManager::DeliverNotification(const Notification& notification)
{
    const auto control = InterfaceTable::Get<IDtmActiveXControl>(notification.controlCookie);
    if (const ComPtr<IUpdateUI> receiver = control.As<IUpdateUI>())
        receiver->UpdateUI(notification.code, Variant(notification.text).Get());
}

// Removes the queued notifications for a control. If a notification is being delivered, waits briefly for it to finish.
void CUIManager::RemovePendingNotifications(std::uint32_t controlCookie)
{
    m_notifications.Pause();
    WaitBriefly([this] { return m_notifications.IsPaused(); });
    m_notifications.RemoveIf([&](const std::unique_ptr<Notification>& each) {
        return controlCookie == 0 || each->controlCookie == controlCookie;
    });
    m_notifications.Resume();
}

bool CUIManager::CloseRequest(std::u16string_view invokeId)
{
    struct Request final : IDecoupledFunctionObject
    {
        Request(IContainerServices& services, std::u16string_view controlId) : container(services), id(controlId) {}
        void Execute() override { container.CloseActiveXRequest(id, false); }
        IContainerServices& container;
        Text id;
    };
    // Send the request on a new thread. The caller is usually the control itself, and the frame application cannot
    // close the control until this function has returned.
    return m_frameServices && m_closeRequestThreads.Invoke(std::make_unique<Request>(*m_frameServices, invokeId));
}

bool CUIManager::OpenControl(std::int32_t functionId)
{
    return m_frameServices &&
           m_frameServices->OpenActiveXRequest(Format(
               u"<FDT xmlns=\"x-schema:DTMFunctionCallSchema.xml\" xmlns:func=\"x-schema:DTMFunctionsSchema.xml\">"
               u"<FDTFunctionCall func:functionId=\"%d\"/></FDT>",
               functionId));
}

void CUIManager::CloseAll()
{
    if (!HasOpenControls()) {
        GetLogger().Log(LogLevel::LibraryTrace, {}, u"CUIManager::CloseAll", u"No ActiveX control is left open!");
        return;
    }
    std::vector<Text> invokeIds;
    {
        const std::scoped_lock lock(m_mutex);
        for (const RegisteredUserControl& control : m_controls)
            invokeIds.push_back(control.invokeId);
    }
    for (const Text& id : invokeIds)
        m_frameServices->CloseActiveXRequest(id, false);
    WaitBriefly([this] { return !HasOpenControls(); });
}

void CUIManager::BeginShutdown()
{
    {
        const std::scoped_lock lock(m_mutex);
        if (std::exchange(m_isClosing, true) || !m_frameServices) return;
    }
    RemovePendingNotifications(0);
    CloseAll();
}

void CUIManager::Terminate()
{
    BeginShutdown();
    m_notifications.Stop(true);
    m_closeRequestThreads.WaitForAll();
}
