// Manages the open user interfaces (controls) of a DTM.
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

    // `invokeId` is the case-insensitive id of the control. Throws CBaseException if `control` does not support
    // IDtmActiveXControl.
    void RegisterActiveXControl(std::u16string_view progId, std::u16string_view invokeId,
                                const ComPtr<IDispatch>& control);

    bool UnregisterActiveXControl(std::u16string_view invokeId);

    // Asks the frame application to close a control, without waiting for the result.
    bool CloseRequest(std::u16string_view invokeId);

    // Asks the frame application to open the user interface of a DTM function.
    bool OpenControl(std::int32_t functionId);

    bool HasOpenControls() const;

    // The next three functions are thread-safe. If several controls have the same ProgID, the oldest control is used.
    void NotifyControl(std::u16string_view progId, std::int32_t code, std::u16string_view text) override;
    void NotifyAllControls(std::int32_t code, std::u16string_view text) override;
    std::uint32_t FindControl(std::u16string_view progId) const override;

    // Closes all controls, but does not wait for the background threads. Waiting could cause a deadlock with the frame
    // application.
    void BeginShutdown();

    // Like BeginShutdown(), but waits for the background threads. Call this before destroying anything that they use.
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

    // Sends notifications on a separate thread, so that the DTM does not wait for the controls.
    Threading::CWorkerQueue<std::unique_ptr<Notification>> m_notifications;
    CInvokeDecoupler m_closeRequestThreads;

    // Guards the members below. Unlock it before calling the frame application or a control, because either may call
    // this object.
    mutable std::mutex m_mutex;
    std::list<RegisteredUserControl> m_controls;

    // Includes controls that are being closed, until the frame application has been notified.
    int m_openControlCount = 0;
    bool m_isClosing = false;
};
