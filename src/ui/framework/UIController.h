// Connects the views of a user interface to the DTM and to the edit model. The edit model responds to user input.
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

// All functions must be called on the user-interface thread.
class CUIController
{
public:
    // While this guard exists, the control and its widgets stay alive, even if the window is closed.
    class DeletionGuard
    {
    public:
        explicit DeletionGuard(CUIController& controller) : DeletionGuard(controller, nullptr) {}
        DeletionGuard(const DeletionGuard&) = delete;
        DeletionGuard& operator=(const DeletionGuard&) = delete;
        ~DeletionGuard();

    private:
        friend class CUIController;

        // Increments `*nestingDepth`. The destructor decrements it again. `nestingDepth` may be null.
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

    // Sends the event to the edit model. Returns true if the edit model handled the event. If the edit model throws an
    // exception, returns false and stores the exception's message in the event.
    bool FireEvent(CUIEventBase& event);
    bool IsBusy() const { return m_eventDepth > 0; }

    // Notifications from the DTM must wait while FireEvent() or ActivateView() is running, because they could change
    // the views.
    bool AreNotificationsBlocked() const { return m_eventDepth + m_activationDepth > 0; }

    // Notifications from the DTM also wait while the returned guard exists.
    DeletionGuard BlockNotifications() { return {*this, &m_activationDepth}; }

    // Returns false if the user is working in another part of the frame application.
    bool MayTakeFocus() const;

    // Use this function instead of `delete` if an event handler of the widget may still be running.
    void HideAndDeleteLater(QWidget* widget);

    // Returns the dialog's result, or 0 if the DTM's window was closed before or during the call. Closing that window
    // also deletes its views. To keep a view alive after this call, create a DeletionGuard before the call.
    int RunModal(QDialog& dialog);

    // Views

    // Takes ownership of the view. If the id is already in use or the window is closed, returns false, and the caller
    // still owns the view.
    bool AddView(int id, IApplicationView* view);
    IApplicationView* GetView(int id) const; // Returns null if no view has this id.

    // Shows the view. If the view does not exist yet, the edit model creates it.
    void ActivateView(int id);
    int GetActiveViewId() const { return m_activeViewId; } // The view that was shown last, or -1 if there is none.
    void UpdateView(int id, std::u16string_view controlData);
    void SetViewState(int id, int state);
    void RemoveView(int id);
    void RemoveAllViews();
    void DestroyView(IApplicationView* view); // Deletes a view that AddView() rejected.

    // Closes all views and dialogs. Called when the frame application deletes the window.
    void CloseAllViews();

    // Creates the navigation entries and views from an XML document. Throws an exception if a number in it is invalid.
    void LoadLayout(std::u16string_view layout);

    // These functions return null if the window is closed. Any COM call may close the window. To keep a pointer valid
    // after such a call, create a DeletionGuard first.
    CIdentificationArea* GetIdentificationArea() const { return m_identificationArea; }
    CActionArea* GetActionArea() const { return m_actionArea; }
    CStatusArea* GetStatusArea() const { return m_statusArea; }
    CToolbarArea* GetToolbarArea() const { return m_toolbarArea; }
    CNavigationArea* GetNavigationArea() const { return m_navigationArea; }
    void HideActionArea(bool hide);
    void HideToolbar(bool hide);
    void HideNavigationTree(bool hide);
    bool IsNavigationTreeHidden() const;

    // The initial width of the navigation tree. A ratio other than 0 overrides the width in pixels.
    void SetNavigationPaneWidth(int pixels) { m_navigationPaneWidth = pixels; }  // -1 means half of the window.
    void SetNavigationPaneRatio(double ratio) { m_navigationPaneRatio = ratio; } // A fraction of the window width.
    int GetNavigationPaneWidth() const { return m_navigationPaneWidth; }
    double GetNavigationPaneRatio() const { return m_navigationPaneRatio; }

    // Permissions

    // True if the edit model lets the user change values.
    bool IsEditable() const;

    // True if this window has locked the data set, which is required for editing.
    bool IsEditingEnabled() const { return m_isEditingEnabled; }
    void EnableEditing(bool on) { m_isEditingEnabled = on; }

    // True if the frame application lets the DTM open windows of its own, such as the online help.
    bool IsPrivateDialogEnabled() const { return m_isPrivateDialogEnabled; }
    void SetPrivateDialogEnabled(bool on) { m_isPrivateDialogEnabled = on; }

    const Text& GetUserLevel() const { return m_userLevel; }
    void SetUserLevel(std::u16string_view level);

    // Makes all controls editable or read-only. Call this when the result of IsEditable() may have changed.
    void UpdateControlStates();

    void OnHelp(int viewId, int helpContextId);
    const Text& GetProgId() const { return m_progId; }
    void SetProgId(std::u16string_view progId) { m_progId = progId; }
    const CTextProvider* GetTextResource() const { return m_texts; } // May be null.
    void SetTextResource(const CTextProvider* texts);

    // Handles a notification from the DTM.
    void UpdateUI(std::int32_t notificationCode, std::u16string_view notificationText);

    // If true, UpdateUI() passes notifications to all views, not only to the active one.
    void SetUpdateAllViews(bool notifyAllViews) { m_notifiesAllViews = notifyAllViews; }

    // CFdtActiveXImpl creates the parts of the window, and then passes them to these functions.
    void SetWindowContent(QWidget* content) { m_windowContent = content; }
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

    int m_eventDepth = 0;      // How many FireEvent() calls are in progress.
    int m_activationDepth = 0; // The same for ActivateView(), plus the number of guards from BlockNotifications().

    int m_guardCount = 0; // The number of DeletionGuards.
    std::vector<QPointer<QWidget>> m_widgetsToDelete;
    std::vector<QDialog*> m_openDialogs;
};
