// The common implementation of all user interfaces. Creates the window with its areas, registers the control with the
// DTM and unregisters it, and passes the notifications from the DTM to the controller. FdtActiveXControl wraps this
// class in a COM object.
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
    // `naturalSize` is the size hint of the window.
    CFdtActiveXImpl(IUnknown& control, const UIRevision& revision, QSize naturalSize);
    CFdtActiveXImpl(const CFdtActiveXImpl&) = delete;
    CFdtActiveXImpl& operator=(const CFdtActiveXImpl&) = delete;
    ~CFdtActiveXImpl();

    // These functions must be called before Init. The caller keeps ownership of the model.
    void SetProgId(std::u16string_view progId) { m_progId = progId; }
    void SetEditModel(CEditModelBase* model) { m_editModel = model; }

    // If enabled, notifications from the DTM that arrive while an event is being handled are queued until the event has
    // been handled.
    void EnableUpdateQueue(bool on) { m_queuesUpdates = on; }

    // Called by the frame and by the DTM.
    HRESULT CreateWidget(QWidget* parent, QWidget** widget);
    HRESULT Init(BSTR invokeId, BSTR functionCall, IDtm* dtm, VARIANT_BOOL* result);
    HRESULT PrepareToRelease(VARIANT_BOOL* result);
    HRESULT OnUpdateUI(std::int32_t code, const VARIANT& data);

private:
    class Window;
    class Content;

    void OnWindowDeleted();
    bool RegisterAtDtm(); // Returns false if the DTM does not support the registration of controls.
    void StartUserInterface();
    void ReadDtmInfo();
    void ReleaseDtm();
    void ProcessQueuedUpdates();

    struct QueuedUpdate
    {
        std::int32_t code;
        Text text;
    };

    IUnknown& m_control;
    const QSize m_naturalSize;
    Text m_progId;
    CEditModelBase* m_editModel = nullptr; // Null after ReleaseDtm.
    bool m_queuesUpdates = false;

    ComPtr<IDtm> m_dtm;
    Text m_invokeId;
    bool m_isRegistering = false; // True during RegisterAtDtm. Reset if the frame closes the control in the meantime.
    bool m_isRegistered = false;

    CTextProvider m_texts;
    CUIController m_controller;
    Window* m_window = nullptr; // Null before CreateWidget, and after the frame has deleted the window.
    Content* m_content = nullptr;

    std::deque<QueuedUpdate> m_updates;

    // Posts messages to the queue of the apartment. The notifications from the DTM arrive in the same queue, so queued
    // and new notifications stay in order. The event queue of Qt would not keep this order.
    MessageReceiver m_messages;
};
