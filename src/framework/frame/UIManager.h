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

    // `invokeId` identifies this control; case does not matter. Throws CBaseException if `control` does not support
    // IDtmActiveXControl.
    void RegisterActiveXControl(std::u16string_view progId, std::u16string_view invokeId,
                                const ComPtr<IDispatch>& control);

    // Called when a control closes. Returns false if `invokeId` is unknown.
    bool UnregisterActiveXControl(std::u16string_view invokeId);

    // Asks the frame to close a control, which is usually the caller itself. Sends the request on a new thread, so that
    // the control does not wait for its own closing. Returns false if the thread cannot be started.
    bool CloseRequest(std::u16string_view invokeId);

    // Asks the frame to open the user interface of a DTM function. Returns false if the frame does not open it.
    bool OpenControl(std::int32_t functionId);

    bool HasOpenControls() const;

    // The next three functions are thread-safe. If several controls have the same ProgID, NotifyControl() and
    // FindControl() use the one that was registered first.
    void NotifyControl(std::u16string_view progId, std::int32_t code, std::u16string_view text) override;
    void NotifyAllControls(std::int32_t code, std::u16string_view text) override;
    std::uint32_t FindControl(std::u16string_view progId) const override;

    // Closes all controls, but does not wait for the background threads. Waiting could cause a deadlock, because these
    // threads may need the frame, which is waiting for this function.
    void BeginShutdown();

    // Calls BeginShutdown() and waits for the background threads to finish. Call this before destroying anything that
    // these threads use.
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

    // Guards the members below. Never hold it while calling the frame or a control, because they may call back into
    // this class.
    mutable std::mutex m_mutex;
    std::list<RegisteredUserControl> m_controls; // In registration order.
    // Includes controls that are no longer in m_controls, until the frame has been told that they closed.
    int m_openControlCount = 0;
    bool m_isClosing = false;
};
