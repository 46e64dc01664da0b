// Connects the views of a DTM's user interface to the DTM and to the edit model, which contains the logic of the user
// interface. All functions must be called on the user-interface thread.
#pragma once

#include "platform/ComPtr.h"
#include "platform/Text.h"
#include "ui/framework/LayoutOptions.h"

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
    // While a DeletionGuard exists, the control (a COM object) and the parts of its window are not deleted, even if the
    // frame application closes the window.
    class DeletionGuard
    {
    public:
        explicit DeletionGuard(CUIController& controller) : DeletionGuard(controller, nullptr) {}
        DeletionGuard(const DeletionGuard&) = delete;
        DeletionGuard& operator=(const DeletionGuard&) = delete;
        ~DeletionGuard();

    private:
        friend class CUIController;

        // The constructor increments `*nestingDepth`, and the destructor decrements it. `nestingDepth` is
        // &m_eventDepth, &m_activationDepth or null.
        DeletionGuard(CUIController& controller, int* nestingDepth);

        const ComPtr<IUnknown> m_control;
        CUIController& m_controller;
        int* const m_nestingDepth;
    };

    // `control` is the COM object of the user interface. `onNotificationsUnblocked` is called when
    // AreNotificationsBlocked() becomes false.
    explicit CUIController(
        const LayoutOptions& layoutOptions, IUnknown* control = nullptr,
        std::function<void()> onNotificationsUnblocked = [] {});
    CUIController(const CUIController&) = delete;
    CUIController& operator=(const CUIController&) = delete;
    ~CUIController();

    const LayoutOptions& GetLayoutOptions() const { return m_layoutOptions; }
    CFdtControlFactory& GetControlFactory() const { return *m_controlFactory; }
    CValidatorFactory& GetValidatorFactory() const { return *m_validatorFactory; }

    // Events

    // Sends the event to the edit model and returns true if the edit model handled it. If the edit model throws an
    // exception, the exception's message becomes the error text of the event.
    bool FireEvent(CUIEventBase& event);
    bool IsBusy() const { return m_eventDepth > 0; } // True while an event is being handled.

    // Returns true while an event is being handled or a view is being activated. Notifications from the DTM must wait
    // until this is over.
    bool AreNotificationsBlocked() const { return m_eventDepth + m_activationDepth > 0; }

    // Returns false if the user is working in another part of the frame application. Do not move the focus in that
    // case.
    bool MayTakeFocus() const;

    // Hides the widget now and deletes it when the last DeletionGuard is destroyed, because an event handler of the
    // widget may still be running.
    void HideAndDeleteLater(QWidget* widget);

    // Shows the dialog and returns its result, or 0 if the window was closed while the dialog was open. Callers that
    // use a view after this call need a DeletionGuard, because closing the window deletes the views.
    int RunModal(QDialog& dialog);

    // Views

    // Returns false if the id is already in use or the window is closed. The controller owns the view only if this
    // returns true.
    bool AddView(int id, IApplicationView* view);
    IApplicationView* GetView(int id) const; // Returns null if no view has this id.

    // Shows the view. If no view has this id, first sends a CViewRequestEvent, so that the edit model can add one.
    void ActivateView(int id);
    int GetActiveViewId() const { return m_activeViewId; } // The view that was shown last, or -1 if there is none.
    void UpdateView(int id, std::u16string_view controlData);
    void SetViewState(int id, int state); // Called by a view when its state changes.
    void RemoveView(int id);
    void RemoveAllViews();
    void DestroyView(IApplicationView* view); // Deletes a view that AddView rejected.

    // Called when the frame application deletes the window. Closes all dialogs, deletes the views and the other parts
    // of the window, and stops sending events to the edit model.
    void CloseAllViews();

    // Creates the navigation entries and views from `layout`, an XML document. Throws an exception if it contains an
    // invalid number.
    void LoadLayout(std::u16string_view layout);

    // These functions return null if the window is closed. The frame application can close the window during any COM
    // call, so create a DeletionGuard first if you need the pointer after the call.
    CIdentificationArea* GetIdentificationArea() const { return m_identificationArea; }
    CActionArea* GetActionArea() const { return m_actionArea; }
    CStatusArea* GetStatusArea() const { return m_statusArea; }
    CToolbarArea* GetToolbarArea() const { return m_toolbarArea; }
    CNavigationArea* GetNavigationArea() const { return m_navigationArea; }
    void HideActionArea(bool hide);
    void HideToolbar(bool hide);
    void HideNavigationTree(bool hide);
    bool IsNavigationTreeHidden() const;

    // The initial width of the navigation tree. If the ratio is not 0, the ratio is used instead of the width in
    // pixels.
    void SetNavigationPaneWidth(int pixels) { m_navigationPaneWidth = pixels; }  // -1 means half of the window.
    void SetNavigationPaneRatio(double ratio) { m_navigationPaneRatio = ratio; } // A fraction of the window width.
    int GetNavigationPaneWidth() const { return m_navigationPaneWidth; }
    double GetNavigationPaneRatio() const { return m_navigationPaneRatio; }

    // Permissions

    // True if the edit model lets the user change values, or if there is no edit model.
    bool IsEditable() const;
    // True if this window has locked the data set for editing. Without this lock, IsEditable() of the edit model must
    // return false.
    bool IsEditingEnabled() const { return m_isEditingEnabled; }
    void EnableEditing(bool on) { m_isEditingEnabled = on; }

    // True if the frame application lets the DTM open windows of its own, such as the online help.
    bool IsPrivateDialogEnabled() const { return m_isPrivateDialogEnabled; }
    void SetPrivateDialogEnabled(bool on) { m_isPrivateDialogEnabled = on; }

    const Text& GetUserLevel() const { return m_userLevel; }
    void SetUserLevel(std::u16string_view level);

    // Makes the controls in all views editable or read-only. Call this whenever the result of IsEditable() may have
    // changed.
    void UpdateControlStates();

    void OnHelp(int viewId, int helpContextId);
    const Text& GetProgId() const { return m_progId; }
    void SetProgId(std::u16string_view progId) { m_progId = progId; }
    const CTextProvider* GetTextResource() const { return m_texts; } // May be null.
    void SetTextResource(const CTextProvider* texts);

    // Passes a notification from the DTM to the edit model, the status bar and the active view.
    void UpdateUI(std::int32_t notificationCode, std::u16string_view notificationText);
    // If true, UpdateUI() passes notifications to all views, not only to the active one.
    void SetUpdateAllViews(bool notifyAllViews) { m_notifiesAllViews = notifyAllViews; }

    // CFdtActiveXImpl calls these functions to set the parts of the window that it has created.
    void SetWindowContent(QWidget* content) { m_windowContent = content; } // Contains all parts of the window.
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
    void ForEachView(const std::function<void(IApplicationView&)>& call) const; // `call` may add or remove views.

    const LayoutOptions m_layoutOptions;
    IUnknown* const m_control;
    const std::function<void()> m_onNotificationsUnblocked;
    const std::unique_ptr<CFdtControlFactory> m_controlFactory;
    const std::unique_ptr<CValidatorFactory> m_validatorFactory;

    CTabFocusRing* m_focusRing = nullptr;
    int m_navigationPaneWidth = -1;
    double m_navigationPaneRatio = 0.0;
    std::map<int, IApplicationView*> m_views; // The views by id. The splitter owns their widgets.
    QPointer<QWidget> m_windowContent;
    CFdtSplitterWindow* m_splitter = nullptr;
    CActionArea* m_actionArea = nullptr;
    CIdentificationArea* m_identificationArea = nullptr;
    CStatusArea* m_statusArea = nullptr;
    CNavigationArea* m_navigationArea = nullptr;
    CToolbarArea* m_toolbarArea = nullptr;
    CEditModelBase* m_editModel = nullptr;
    bool m_isEditingEnabled = false;
    bool m_isPrivateDialogEnabled = false;
    int m_activeViewId = -1;
    const CTextProvider* m_texts = nullptr;
    Text m_userLevel;
    Text m_progId;
    bool m_notifiesAllViews = false;

    // The number of FireEvent() and ActivateView() calls in progress. Notifications from the DTM wait until no such
    // call is in progress, because a notification could change the views.
    int m_eventDepth = 0;
    int m_activationDepth = 0;

    int m_guardCount = 0; // The number of existing DeletionGuards. Widgets are only deleted when it is 0.
    std::vector<QPointer<QWidget>> m_widgetsToDelete;
    std::vector<QDialog*> m_openDialogs; // The last one is on top.
};
