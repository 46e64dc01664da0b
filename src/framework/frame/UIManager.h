// Manages the open user interfaces of a DTM. The frame opens and closes the user interfaces. Each user interface
// registers itself, and then receives notifications about changes. The notifications are delivered one at a time,
// without blocking the caller.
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

    // Add or remove a control, and notify the frame that the functions have changed. Invoke ids are case-insensitive.
    // RegisterActiveXControl throws CBaseException if `control` does not have the required interface.
    void RegisterActiveXControl(std::u16string_view progId, std::u16string_view invokeId,
                                const ComPtr<IDispatch>& control);
    bool UnregisterActiveXControl(std::u16string_view invokeId); // Returns false if the id is unknown.

    // Asks the frame to close a user interface. Calls the frame on another thread, so that a user interface can close
    // itself. Returns false if no thread can be created.
    bool CloseRequest(std::u16string_view invokeId);

    // Asks the frame to open the user interface of a function. Returns false if the frame rejects the request.
    bool OpenControl(std::int32_t functionId);

    bool HasOpenControls() const;

    // Notify the first control with this ProgID, or all controls. Thread-safe.
    void NotifyControl(std::u16string_view progId, std::int32_t code, std::u16string_view text) override;
    void NotifyAllControls(std::int32_t code, std::u16string_view text) override;
    std::uint32_t FindControl(std::u16string_view progId) const override;

    // Closes all user interfaces and stops the notifications. Does not wait for the threads of this class, because one
    // of these threads may have made the call during which the frame releases the DTM.
    void Close();

    // Calls Close, and waits until the threads of this class have ended. Must be called before any object that these
    // threads use is destroyed.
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
        std::uint32_t control; // The cookie of the control.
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
    // The number of open controls. A control that has been removed from m_controls still counts until the frame has
    // been notified.
    int m_openCount = 0;
    bool m_isClosing = false;
};
