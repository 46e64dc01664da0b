// The framework's half of every user interface: its window with the areas, its life between frame and DTM, and the road
// of the DTM's notifications. FdtActiveXControl makes the COM object around it.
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
    // The size is the one that its window has if nobody says otherwise.
    CFdtActiveXImpl(IUnknown& control, const UIRevision& revision, QSize naturalSize);
    CFdtActiveXImpl(const CFdtActiveXImpl&) = delete;
    CFdtActiveXImpl& operator=(const CFdtActiveXImpl&) = delete;
    ~CFdtActiveXImpl();

    // Before Init. The model belongs to the control.
    void SetProgId(std::u16string_view progId) { m_progId = progId; }
    void SetEditModel(CEditModelBase* model) { m_editModel = model; }
    void EnableUpdateQueue(bool on) { m_queuesUpdates = on; } // Notifications wait while an event is at work.

    // What the frame and the DTM call.
    HRESULT CreateWidget(QWidget* parent, QWidget** widget);
    HRESULT Init(BSTR invokeId, BSTR functionCall, IDtm* dtm, VARIANT_BOOL* result);
    HRESULT PrepareToRelease(VARIANT_BOOL* result);
    HRESULT OnUpdateUI(std::int32_t code, const VARIANT& data);

private:
    class Window;
    class Content;

    void WindowIsGone();
    bool Register(); // False if it could not even ask.
    void Start();
    void ReadDtmInfo();
    void LetGoOfDtm();
    void ProcessQueuedUpdates();

    struct QueuedUpdate
    {
        std::int32_t code;
        Text text;
    };

    IUnknown& m_control;
    const QSize m_naturalSize;
    Text m_progId;
    CEditModelBase* m_editModel = nullptr; // Until the DTM has been let go.
    bool m_queuesUpdates = false;

    ComPtr<IDtm> m_dtm;
    Text m_invokeId;
    bool m_isRegistering = false; // Until the DTM has answered, or the frame closes the control meanwhile.
    bool m_isRegistered = false;

    CTextProvider m_texts;
    CUIController m_controller;
    Window* m_window = nullptr; // The frame's, which deletes it when it likes.
    Content* m_content = nullptr;

    std::deque<QueuedUpdate> m_updates;
    MessageReceiver m_messages; // Of the apartment, where notifications arrive, too: in Qt's queue they would overtake.
};
