// The open user interfaces of a DTM. Each registers itself; from then on it hears what changes, on its own thread, one
// notification after the other. The frame opens and closes them.
#pragma once

#include "fdt/IDtmActiveXControl.h"
#include "framework/base/InvokeDecoupler.h"
#include "framework/base/RegisteredInterface.h"
#include "framework/base/WorkerQueue.h"
#include "framework/frame/IUIManager.h"

#include <list>
#include <mutex>

class IContainerServices;
class IDTMNotification;

class CUIManager final : public IUIManager
{
public:
    ~CUIManager() { Terminate(); }

    void Initialize(IContainerServices& container, IDTMNotification& notification);

    // Invoke ids are compared without regard to case. The frame learns that the functions have changed. Register throws
    // CBaseException for a control that cannot be called.
    void RegisterActiveXControl(std::u16string_view progId, std::u16string_view invokeId,
                                const ComPtr<IDispatch>& control);
    bool UnregisterActiveXControl(std::u16string_view invokeId); // False if there is none.

    // Ask the frame: to close a user interface, once the call of that user interface has returned; to open that of a
    // function. False if that cannot be asked, or if the frame refuses to open.
    bool CloseRequest(std::u16string_view invokeId);
    bool OpenControl(std::int32_t functionId);

    bool HasOpenControls() const;

    // The first control of this ProgID, or all of them. Any thread.
    void NotifyControl(std::u16string_view progId, std::int32_t code, std::u16string_view text) override;
    void NotifyAllControls(std::int32_t code, std::u16string_view text) override;
    std::uint32_t FindControl(std::u16string_view progId) const override;

    // Closes every user interface and tells them nothing more. It does not wait for the threads of this class: one of
    // them may be in a call that makes the frame release the DTM.
    void Close();

    // Closes, if that is still to do, and waits for those threads: nothing that they use may go before.
    void Terminate();

private:
    struct RegisteredUserControl
    {
        CRegisteredInterface<IDtmActiveXControl> control;
        Text invokeId;
        Text progId;
    };
    struct Notification
    {
        std::uint32_t control; // Its cookie.
        std::int32_t code;
        Text text;
    };

    void Post(const RegisteredUserControl& control, std::int32_t code, std::u16string_view text);
    static void Deliver(const Notification& notification);
    void RemovePendingNotifications(std::uint32_t control); // 0: all.
    void CloseAll();

    IContainerServices* m_container = nullptr;
    IDTMNotification* m_notification = nullptr;
    Threading::CWorkerQueue<std::unique_ptr<Notification>> m_notifications;
    CInvokeDecoupler m_closeRequests;

    mutable std::mutex m_mutex; // Guards the members below. Never held while frame or controls are called.
    std::list<RegisteredUserControl> m_controls; // In the order of their registration.
    int m_openCount = 0;                         // With those whose end the frame is just being told.
    bool m_isClosing = false;
};
