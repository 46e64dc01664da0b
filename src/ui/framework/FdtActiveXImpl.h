// The common implementation of all DTM user interfaces. Creates the window and connects it to the DTM.
#pragma once

#include "fdt/IDtmActiveXControl.h"
#include "platform/ComPtr.h"
#include "platform/MessageReceiver.h"
#include "ui/framework/TextProvider.h"
#include "ui/framework/UIController.h"

#include <QSize>

#include <deque>

class CFdtActiveXImpl
{
public:
    // `control` is the COM object that owns this object. `preferredSize` is the window's size hint.
    CFdtActiveXImpl(IUnknown& control, const LayoutOptions& layoutOptions, QSize preferredSize);
    CFdtActiveXImpl(const CFdtActiveXImpl&) = delete;
    CFdtActiveXImpl& operator=(const CFdtActiveXImpl&) = delete;
    ~CFdtActiveXImpl();

    // Both functions must be called before Init(). `model` must outlive this object.
    void SetProgId(std::u16string_view progId) { m_progId = progId; }
    void SetEditModel(CEditModelBase* model) { m_editModel = model; }

    // If `on` is true, notifications from the DTM are queued while a user-interface event is being handled.
    void EnableUpdateQueue(bool on) { m_queuesUpdatesDuringEvents = on; }

    // These functions implement the COM interfaces IControlWindow, IDtmActiveXControl and IUpdateUI.
    HRESULT CreateWidget(QWidget* parent, QWidget** widget);
    HRESULT Init(BSTR invokeId, BSTR functionCall, IDtm* dtm, VARIANT_BOOL* result);
    HRESULT PrepareToRelease(VARIANT_BOOL* result);
    HRESULT OnUpdateUI(std::int32_t notificationCode, const VARIANT& notificationText);

private:
    class Window;
    class WindowContent;

    void OnWindowDeleted();
    bool RegisterWithDtm(); // Returns false if the DTM does not support registration.
    void StartUserInterface();
    void ReadDtmInfo();
    void ReleaseDtm();
    void ProcessQueuedUpdates();

    struct QueuedUpdate
    {
        std::int32_t notificationCode;
        Text notificationText;
    };

    IUnknown& m_control;
    const QSize m_preferredSize;
    Text m_progId;
    CEditModelBase* m_editModel = nullptr; // Null after ReleaseDtm.
    bool m_queuesUpdatesDuringEvents = false;

    ComPtr<IDtm> m_dtm;
    Text m_invokeId;

    bool m_isRegistering = false; // True while Init() initializes the edit model and registers the control.
    bool m_isClosedWhileRegistering = false;
    bool m_isRegistered = false; // True if the DTM accepted the registration and locked the data set.

    CTextProvider m_texts;
    CUIController m_controller;

    // Null before CreateWidget() and after the frame application has deleted the window.
    Window* m_window = nullptr;
    WindowContent* m_content = nullptr;

    std::deque<QueuedUpdate> m_queuedUpdates;

    // Runs ReleaseDtm() and ProcessQueuedUpdates() later, in the COM message loop of this thread.
    MessageReceiver m_messageReceiver;
};
