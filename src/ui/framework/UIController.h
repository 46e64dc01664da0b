// Connects the views, the edit model and the DTM. All functions must be called on the user-interface thread.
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
    // Keeps the views, the areas and the COM object alive, even if the frame application closes the window in the
    // meantime.
    class DeletionGuard
    {
    public:
        explicit DeletionGuard(CUIController& controller) : DeletionGuard(controller, nullptr) {}
        DeletionGuard(const DeletionGuard&) = delete;
        DeletionGuard& operator=(const DeletionGuard&) = delete;
        ~DeletionGuard();

    private:
        friend class CUIController;

        // Keeps `*nestingDepth` incremented while the guard exists. Pass &m_eventDepth, &m_activationDepth or null.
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

    // Returns true if the edit model handled the event. Never throws, but stores an exception from the edit model as
    // the event's error text.
    bool FireEvent(CUIEventBase& event);
    bool IsBusy() const { return m_eventDepth > 0; } // True while an event is being handled.

    // If true, notifications from the DTM must wait, because an event is being handled or a view is being activated.
    bool AreNotificationsBlocked() const { return m_eventDepth + m_activationDepth > 0; }

    // If false, don't take the focus: the user is working in another part of the frame application.
    bool MayTakeFocus() const;

    // Hides the widget now and deletes it once no DeletionGuard is left, because one of its event handlers may still be
    // running.
    void HideAndDeleteLater(QWidget* widget);

    // Shows the dialog and returns its result. Returns 0 if the window was closed meanwhile; the views and areas may no
    // longer exist then.
    int RunModal(QDialog& dialog);

    // Views

    // Takes ownership of the view if successful. Returns false if the id is already in use or the window is closed.
    bool AddView(int id, IApplicationView* view);
    IApplicationView* GetView(int id) const; // Returns null if no view has this id.

    // Shows the view. If no view has this id, first sends a CViewRequestEvent, so that the edit model can add one.
    void ActivateView(int id);
    int GetActiveViewId() const { return m_activeViewId; } // The view that was activated last, or -1.
    void UpdateView(int id, std::u16string_view controlData);
    void SetViewState(int id, int state); // Called by a view when its state changes.
    void RemoveView(int id);
    void RemoveAllViews();
    void DestroyView(IApplicationView* view); // Deletes a view that AddView rejected.

    // Called when the frame application deletes the window. Closes all dialogs, views and areas, and disconnects the
    // edit model.
    void CloseAllViews();

    // Creates the navigation entries and views that the layout description (an XML document) defines. Throws an
    // exception if the description contains an invalid number.
    void LoadLayout(std::u16string_view layout);

    // These return null unless the window is open. A COM call can delete the areas, so create a DeletionGuard before
    // the call if you use an area afterwards.
    CIdentificationArea* GetIdentificationArea() const { return m_identificationArea; }
    CActionArea* GetActionArea() const { return m_actionArea; }
    CStatusArea* GetStatusArea() const { return m_statusArea; }
    CToolbarArea* GetToolbarArea() const { return m_toolbarArea; }
    CNavigationArea* GetNavigationArea() const { return m_navigationArea; }
    void HideActionArea(bool hide);
    void HideToolbar(bool hide);
    void HideNavigationTree(bool hide);
    bool IsNavigationTreeHidden() const;

    // The initial width of the navigation pane. A ratio other than 0 takes precedence over the width in pixels.
    void SetNavigationPaneWidth(int pixels) { m_navigationPaneWidth = pixels; }  // -1 means half of the window.
    void SetNavigationPaneRatio(double ratio) { m_navigationPaneRatio = ratio; } // A fraction of the window width.
    int GetNavigationPaneWidth() const { return m_navigationPaneWidth; }
    double GetNavigationPaneRatio() const { return m_navigationPaneRatio; }

    // Permissions

    // True if the edit model lets the user change values, or if there is no edit model.
    bool IsEditable() const;
    // True if the DTM has locked the data set for this window. Edit models check this in their IsEditable().
    bool IsEditingEnabled() const { return m_isEditingEnabled; }
    void EnableEditing(bool on) { m_isEditingEnabled = on; }

    // Whether the frame application lets the DTM open its own windows, such as the online help.
    bool IsPrivateDialogEnabled() const { return m_isPrivateDialogEnabled; }
    void SetPrivateDialogEnabled(bool on) { m_isPrivateDialogEnabled = on; }

    const Text& GetUserLevel() const { return m_userLevel; }
    void SetUserLevel(std::u16string_view level);

    // Locks or unlocks the controls in all views. Must be called when the result of IsEditable() may have changed.
    void UpdateControlStates();

    void OnHelp(int viewId, int helpContextId);
    const Text& GetProgId() const { return m_progId; }
    void SetProgId(std::u16string_view progId) { m_progId = progId; }
    const CTextProvider* GetTextResource() const { return m_texts; } // May be null.
    void SetTextResource(const CTextProvider* texts);

    // Passes a notification from the DTM to the edit model, the status area and the active view.
    void UpdateUI(std::int32_t notificationCode, std::u16string_view notificationText);
    // If true, UpdateUI notifies all views instead of just the active one.
    void SetUpdateAllViews(bool notifyAllViews) { m_notifiesAllViews = notifyAllViews; }

    // Called by CFdtActiveXImpl, which creates the window and its areas.
    void SetWindowContent(QWidget* content) { m_windowContent = content; } // The widget that contains all areas.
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
    std::map<int, IApplicationView*> m_views; // The key is the view id. The splitter owns the widgets.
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

    // How deeply FireEvent() and ActivateView() are nested. While either is above 0, notifications from the DTM must
    // wait, because they could change the views in the middle of an event.
    int m_eventDepth = 0;
    int m_activationDepth = 0;

    int m_guardCount = 0; // The number of DeletionGuard objects. While one exists, no widget is deleted.
    std::vector<QPointer<QWidget>> m_widgetsToDelete;
    std::vector<QDialog*> m_openDialogs; // The last one is on top.
};
