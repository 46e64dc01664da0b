// Manages the open user interfaces of a DTM, which are also called controls. The frame opens and closes the controls.
// Each control registers itself with this class, and then receives notifications about changes. A separate thread
// delivers the notifications one at a time, so that the DTM does not have to wait for the controls.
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

    // These functions add or remove a control. They also notify the frame that the DTM's functions have changed,
    // because a function is disabled while its control is open. `invokeId` identifies the control and is
    // case-insensitive. RegisterActiveXControl throws CBaseException if `control` does not support IDtmActiveXControl.
    void RegisterActiveXControl(std::u16string_view progId, std::u16string_view invokeId,
                                const ComPtr<IDispatch>& control);
    bool UnregisterActiveXControl(std::u16string_view invokeId); // Returns false if the id is unknown.

    // Asks the frame to close a control. Calls the frame on another thread, so that a control can call this function to
    // close itself. Returns false if the thread cannot be created.
    bool CloseRequest(std::u16string_view invokeId);

    // Asks the frame to open the control of a function. Returns false if the frame rejects the request.
    bool OpenControl(std::int32_t functionId);

    bool HasOpenControls() const;

    // Thread-safe. If several controls have the same ProgID, NotifyControl and FindControl use the one that was
    // registered first.
    void NotifyControl(std::u16string_view progId, std::int32_t code, std::u16string_view text) override;
    void NotifyAllControls(std::int32_t code, std::u16string_view text) override;
    std::uint32_t FindControl(std::u16string_view progId) const override;

    // Closes all controls and discards all notifications from now on. Does not wait for the threads of this class,
    // because that could cause a deadlock: the frame may release the DTM during a call that one of these threads makes.
    void Close();

    // Calls Close, and then waits until the threads of this class have ended. Must be called before the objects that
    // these threads use are destroyed.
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
        std::uint32_t control; // The control's cookie in InterfaceTable.
        std::int32_t code;
        Text text;
    };

    void QueueNotification(const RegisteredUserControl& control, std::int32_t code, std::u16string_view text);
    static void DeliverNotification(const Notification& notification);
    void RemovePendingNotifications(std::uint32_t control); // 0 means all controls.
    void CloseAll();

    IContainerServices* m_container = nullptr;
    IDTMNotification* m_notification = nullptr;
    Threading::CWorkerQueue<std::unique_ptr<Notification>> m_notifications;
    CInvokeDecoupler m_closeRequests;

    // Guards the members below. Not held while the frame or a control is called.
    mutable std::mutex m_mutex;
    std::list<RegisteredUserControl> m_controls; // In the order of their registration.
    // The number of open controls. After a control has been removed from m_controls, it still counts as open until the
    // frame has been notified.
    int m_openControlCount = 0;
    bool m_isClosing = false;
};
