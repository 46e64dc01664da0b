// Manages the open user interfaces (controls) of a DTM. Sends notifications on a separate thread, so that the DTM does
// not wait for the controls.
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

    void Initialize(IContainerServices& frameServices, IDTMNotification& notification);

    // `invokeId` identifies the control, and is case-insensitive. Throws CBaseException if `control` does not support
    // IDtmActiveXControl.
    void RegisterActiveXControl(std::u16string_view progId, std::u16string_view invokeId,
                                const ComPtr<IDispatch>& control);

    // Called when a control closes. Returns false if `invokeId` is unknown.
    bool UnregisterActiveXControl(std::u16string_view invokeId);

    // Starts a thread that asks the frame to close a control, or returns false if the thread cannot be started. A
    // separate thread is needed because the frame cannot close the control until this function has returned.
    bool CloseRequest(std::u16string_view invokeId);

    // Asks the frame to open a DTM function's user interface. Returns false if the frame refuses.
    bool OpenControl(std::int32_t functionId);

    bool HasOpenControls() const;

    // These functions are thread-safe. If several controls have the same ProgID, NotifyControl() and FindControl() use
    // the one that was registered first.
    void NotifyControl(std::u16string_view progId, std::int32_t code, std::u16string_view text) override;
    void NotifyAllControls(std::int32_t code, std::u16string_view text) override;
    std::uint32_t FindControl(std::u16string_view progId) const override;

    // Closes all controls without waiting for this class's threads to finish. The frame may be waiting for this
    // function to return, so a thread that is waiting for the frame could never finish.
    void BeginShutdown();

    // Calls BeginShutdown() and waits for this class's threads to finish. Call this before destroying any objects that
    // those threads use.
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
        std::uint32_t controlCookie; // Identifies the control in InterfaceTable.
        std::int32_t code;
        Text text;
    };

    void QueueNotification(const RegisteredUserControl& control, std::int32_t code, std::u16string_view text);
    static void DeliverNotification(const Notification& notification);
    void RemovePendingNotifications(std::uint32_t controlCookie); // 0 means all controls.
    void CloseAll();

    IContainerServices* m_frameServices = nullptr;
    IDTMNotification* m_frameNotifier = nullptr;
    Threading::CWorkerQueue<std::unique_ptr<Notification>> m_notifications;
    CInvokeDecoupler m_closeRequestThreads;

    // Guards the members below. Release it before calling the frame or a control, because they may call back into this
    // class.
    mutable std::mutex m_mutex;
    std::list<RegisteredUserControl> m_controls; // In registration order.
    // Includes controls that have been removed from m_controls but whose closing has not yet been reported to the
    // frame.
    int m_openControlCount = 0;
    bool m_isClosing = false;
};
