// The central object of a user interface. The controller passes user events to the edit model, and notifications from
// the DTM to the edit model, the status area and the views. It also manages the views, which are identified by their
// ids.
//
// Widgets of a user interface must not be deleted while an event is being handled. Code that removes a widget must
// therefore pass it to Discard instead of deleting it. All functions must be called on the user-interface thread.
#pragma once

#include "platform/ComPtr.h"
#include "platform/Text.h"
#include "ui/framework/UIRevision.h"

#include <QPointer>
#include <QWidget>

#include <functional>
#include <map>
#include <memory>
#include <vector>

class CActionArea;
class CEditModelBase;
class CFdtControlFactory;
class CFdtSplitterWindow;
class CIdentificationArea;
class CNavigationArea;
class CStatusArea;
class CTabFocusRing;
class CTextProvider;
class CToolbarArea;
class CUIEventBase;
class CValidatorFactory;
class IApplicationView;
class QDialog;

class CUIController
{
public:
    // While an object of this class exists, the control is kept alive and discarded widgets are not deleted.
    class DeletionGuard
    {
    public:
        explicit DeletionGuard(CUIController& controller) : DeletionGuard(controller, nullptr) {}
        DeletionGuard(const DeletionGuard&) = delete;
        DeletionGuard& operator=(const DeletionGuard&) = delete;
        ~DeletionGuard();

    private:
        friend class CUIController;

        // `counter` is incremented for the lifetime of this object. It may be null.
        DeletionGuard(CUIController& controller, int* counter);

        const ComPtr<IUnknown> m_control;
        CUIController& m_controller;
        int* const m_counter;
    };

    // The controller keeps `control` alive while an event is being handled. It calls `onUpdatesUnblocked` when
    // AreUpdatesBlocked changes from true to false.
    explicit CUIController(
        const UIRevision& revision, IUnknown* control = nullptr, std::function<void()> onUpdatesUnblocked = [] {});
    CUIController(const CUIController&) = delete;
    CUIController& operator=(const CUIController&) = delete;
    ~CUIController();

    const UIRevision& GetRevision() const { return m_revision; }
    CFdtControlFactory& GetControlFactory() const { return *m_controlFactory; }
    CValidatorFactory& GetValidatorFactory() const { return *m_validatorFactory; }

    // Events

    // Passes the event to the edit model and returns whether the edit model has handled it. Does not throw: if the edit
    // model throws an exception, its message is stored as the error text of the event.
    bool FireEvent(CUIEventBase& event);
    bool IsBusy() const { return m_events > 0; } // True while an event is being handled.

    // Returns true while an event is being handled or a view is being activated. Queued notifications from the DTM must
    // not be processed during this time.
    bool AreUpdatesBlocked() const { return m_events + m_activations > 0; }

    // Returns false if another part of the frame's window has the focus. The user is then working there and must not be
    // interrupted.
    bool MayTakeFocus() const;

    // Hides the widget immediately and blocks its signals. The widget is deleted after the outermost event has been
    // handled.
    void Discard(QWidget* widget);

    // Shows the dialog, waits until it is closed, and returns its result. If the user interface is closed in the
    // meantime, the dialog is closed, too, and the function returns 0. The controller then no longer has any views or
    // areas.
    int RunModal(QDialog& dialog);

    // Views

    // Takes ownership of the view. Returns false if the id is already in use or the window has been closed. The caller
    // then keeps ownership.
    bool AddView(int id, IApplicationView* view);
    IApplicationView* GetView(int id) const; // Returns null if there is no view with this id.

    // Shows the view. If there is no view with this id, the edit model first receives a CViewRequestEvent, so that it
    // can add the view.
    void ActivateView(int id);
    int GetActiveViewId() const { return m_activeView; } // The view that was activated last, or -1.
    void UpdateView(int id, std::u16string_view controlData);
    void SetViewState(int id, int state); // Called by a view when the worst state of its controls has changed.
    void RemoveView(int id);
    void RemoveAllViews();
    void DestroyView(IApplicationView* view); // Discards a view that the controller does not contain.

    // Closes the dialogs and removes the content of the window, including the areas. The edit model receives no more
    // events or notifications.
    void CloseAllViews();

    // Creates the navigation entries and the views that a layout description defines. Throws an exception if the
    // description contains an invalid number.
    void LoadLayout(std::u16string_view layout);

    // The areas. The pointers are null if the window does not exist or has been closed.

    CIdentificationArea* GetIdentificationArea() const { return m_identificationArea; }
    CActionArea* GetActionArea() const { return m_actionArea; }
    CStatusArea* GetStatusArea() const { return m_statusArea; }
    CToolbarArea* GetToolbarArea() const { return m_toolbarArea; }
    CNavigationArea* GetNavigationArea() const { return m_navigationArea; }
    void HideActionArea(bool hide);
    void HideToolbar(bool hide);
    void HideNavigationTree(bool hide);
    bool IsNavigationTreeHidden() const;

    // The initial width of the navigation pane, either in pixels or as a fraction of the window width. The width in
    // pixels is used only if the ratio is 0. A width of -1 means half of the window.
    void SetNavigationPaneWidth(int pixels) { m_navigationPaneWidth = pixels; }
    void SetNavigationPaneRatio(double ratio) { m_navigationPaneRatio = ratio; }
    int GetNavigationPaneWidth() const { return m_navigationPaneWidth; }
    double GetNavigationPaneRatio() const { return m_navigationPaneRatio; }

    // Permissions

    bool IsEditable() const; // Returns IsEditable() of the edit model, or true if there is no edit model.
    bool IsEditingEnabled() const { return m_isEditingEnabled; }
    void EnableEditing(bool on) { m_isEditingEnabled = on; }
    bool IsPrivateDialogEnabled() const { return m_isPrivateDialogEnabled; }
    void SetPrivateDialogEnabled(bool on) { m_isPrivateDialogEnabled = on; }
    const Text& GetUserLevel() const { return m_userLevel; }
    void SetUserLevel(std::u16string_view level);
    void UpdateControlStates(); // Must be called when the result of IsEditable may have changed.

    void OnHelp(int viewId, int helpContextId);
    const Text& GetProgId() const { return m_progId; }
    void SetProgId(std::u16string_view progId) { m_progId = progId; }
    const CTextProvider* GetTextResource() const { return m_texts; } // May be null.
    void SetTextResource(const CTextProvider* texts);

    // Passes a notification from the DTM to the edit model, the status area and the active view. After
    // SetUpdateAllViews(true), all views receive it.
    void UpdateUI(std::int32_t code, std::u16string_view text);
    void SetUpdateAllViews(bool all) { m_updatesAllViews = all; }

    // Called by CFdtActiveXImpl, which creates the content of the window

    void SetContent(QWidget* content) { m_content = content; } // The widget that contains all areas.
    void SetFocusRing(CTabFocusRing* ring) { m_focusRing = ring; }
    void SetSplitterWindow(CFdtSplitterWindow* splitter) { m_splitter = splitter; }
    void SetActionArea(CActionArea* area) { m_actionArea = area; }
    void SetIdentificationArea(CIdentificationArea* area) { m_identificationArea = area; }
    void SetStatusArea(CStatusArea* area) { m_statusArea = area; }
    void SetToolbarArea(CToolbarArea* area) { m_toolbarArea = area; }
    void SetNavigationArea(CNavigationArea* area) { m_navigationArea = area; }
    void SetEditModel(CEditModelBase* model) { m_editModel = model; }

private:
    IApplicationView* FindViewByWindow(const QWidget* window) const;
    void ForEachView(const std::function<void(IApplicationView&)>& call) const; // `call` may add and remove views.

    const UIRevision m_revision;
    IUnknown* const m_control;
    const std::function<void()> m_onUpdatesUnblocked;
    const std::unique_ptr<CFdtControlFactory> m_controlFactory;
    const std::unique_ptr<CValidatorFactory> m_validatorFactory;

    CTabFocusRing* m_focusRing = nullptr;
    int m_navigationPaneWidth = -1;
    double m_navigationPaneRatio = 0.0;
    std::map<int, IApplicationView*> m_views; // The key is the view id. The splitter owns the widgets.
    QPointer<QWidget> m_content;
    CFdtSplitterWindow* m_splitter = nullptr;
    CActionArea* m_actionArea = nullptr;
    CIdentificationArea* m_identificationArea = nullptr;
    CStatusArea* m_statusArea = nullptr;
    CNavigationArea* m_navigationArea = nullptr;
    CToolbarArea* m_toolbarArea = nullptr;
    CEditModelBase* m_editModel = nullptr;
    bool m_isEditingEnabled = false;
    bool m_isPrivateDialogEnabled = false;
    int m_activeView = -1;
    const CTextProvider* m_texts = nullptr;
    Text m_userLevel;
    Text m_progId;
    bool m_updatesAllViews = false;

    int m_events = 0;      // The number of events that are being handled. Events can be nested.
    int m_activations = 0; // The number of views that are being activated.
    int m_guardCount = 0;  // The number of DeletionGuard objects, including those for events and activations.
    std::vector<QPointer<QWidget>> m_discarded;
    std::vector<QDialog*> m_dialogs; // The open dialogs. The last one is on top.
};
