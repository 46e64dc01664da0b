// The hub of a user interface. Events of the user go through it to the edit model, notifications of the DTM to the
// areas and views. It knows the views by their ids.
//
// Nothing of a user interface is deleted while one of its events is at work: whoever removes a widget hands it to
// Discard. All here happens on the user-interface thread.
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
    // While one of these lives, the control does, too, and no discarded widget is deleted.
    class Work
    {
    public:
        explicit Work(CUIController& controller) : Work(controller, nullptr) {}
        Work(const Work&) = delete;
        Work& operator=(const Work&) = delete;
        ~Work();

    private:
        friend class CUIController;
        Work(CUIController& controller, int* kind); // Counted also among those of its kind.

        const ComPtr<IUnknown> m_control;
        CUIController& m_controller;
        int* const m_kind;
    };

    // The control lives on while an event of it is at work. `updatesMayCome` hears when MustUpdatesWait has ended.
    explicit CUIController(
        const UIRevision& revision, IUnknown* control = nullptr, std::function<void()> updatesMayCome = [] {});
    CUIController(const CUIController&) = delete;
    CUIController& operator=(const CUIController&) = delete;
    ~CUIController();

    const UIRevision& GetRevision() const { return m_revision; }
    CFdtControlFactory& GetControlFactory() const { return *m_controlFactory; }
    CValidatorFactory& GetValidatorFactory() const { return *m_validatorFactory; }

    // Events

    // Hands it to the edit model and gives its answer. An exception ends here and becomes the event's error.
    bool FireEvent(CUIEventBase& event);
    bool IsBusy() const { return m_events > 0; }                          // While an event is at work.
    bool MustUpdatesWait() const { return m_events + m_activations > 0; } // Also while a view is on its way.

    // Whether this user interface may take the focus: not while the user works elsewhere in the frame's window.
    bool MayTakeFocus() const;

    // Takes a widget off the screen now. It raises no event any more, and is deleted when the outermost event has
    // ended.
    void Discard(QWidget* widget);

    // Shows a dialog until it ends, or until the window of the user interface goes: then the answer is 0, and no view
    // and no area is left.
    int RunModal(QDialog& dialog);

    // Views

    bool AddView(int id, IApplicationView* view); // Takes it over; false if the id is taken.
    IApplicationView* GetView(int id) const;      // Null if there is none.
    void ActivateView(int id);                    // Shows it. One that does not exist is asked of the edit model.
    int GetActiveViewId() const { return m_activeView; } // The last one activated, or -1.
    void UpdateView(int id, std::u16string_view controlData);
    void SetViewState(int id, int state); // From the view: its worst control is in this state now.
    void RemoveView(int id);
    void RemoveAllViews();
    void DestroyView(IApplicationView* view); // One that has not been added.
    void CloseAllViews();                     // The window goes, with all that is in it; the edit model hears no more.

    // Makes navigation and views of a layout description. Throws what the conversions throw for a wrong number in it.
    void LoadLayout(std::u16string_view layout);

    // The areas: null without a window

    CIdentificationArea* GetIdentificationArea() const { return m_identificationArea; }
    CActionArea* GetActionArea() const { return m_actionArea; }
    CStatusArea* GetStatusArea() const { return m_statusArea; }
    CToolbarArea* GetToolbarArea() const { return m_toolbarArea; }
    CNavigationArea* GetNavigationArea() const { return m_navigationArea; }
    void HideActionArea(bool hide);
    void HideToolbar(bool hide);
    void HideNavigationTree(bool hide);
    bool IsNavigationTreeHidden() const;
    void SetNavigationPaneWidth(int pixels) { m_navigationPaneWidth = pixels; } // Counts if the ratio is 0.
    void SetNavigationPaneRatio(double ratio) { m_navigationPaneRatio = ratio; }
    int GetNavigationPaneWidth() const { return m_navigationPaneWidth; } // -1: half of the width.
    double GetNavigationPaneRatio() const { return m_navigationPaneRatio; }

    // Who may do what

    bool IsEditable() const; // As the edit model says.
    bool IsEditingEnabled() const { return m_isEditingEnabled; }
    void EnableEditing(bool on) { m_isEditingEnabled = on; }
    bool IsPrivateDialogEnabled() const { return m_isPrivateDialogEnabled; }
    void SetPrivateDialogEnabled(bool on) { m_isPrivateDialogEnabled = on; }
    const Text& GetUserLevel() const { return m_userLevel; }
    void SetUserLevel(std::u16string_view level);
    void UpdateControlStates(); // Whether their values can be edited has changed.

    void OnHelp(int viewId, int helpContextId);
    const Text& GetProgId() const { return m_progId; }
    void SetProgId(std::u16string_view progId) { m_progId = progId; }
    const CTextProvider* GetTextResource() const { return m_texts; } // May be null.
    void SetTextResource(const CTextProvider* texts);

    // A notification of the DTM. Views get it if they are active, or all of them if the application wants that.
    void UpdateUI(std::int32_t code, std::u16string_view text);
    void SetUpdateAllViews(bool all) { m_updatesAllViews = all; }

    // For the host

    void SetContent(QWidget* content) { m_content = content; } // All that is in the window.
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
    void ForEachView(const std::function<void(IApplicationView&)>& call) const; // Views may come and go meanwhile.

    const UIRevision m_revision;
    IUnknown* const m_control;
    const std::function<void()> m_updatesMayCome;
    const std::unique_ptr<CFdtControlFactory> m_controlFactory;
    const std::unique_ptr<CValidatorFactory> m_validatorFactory;

    CTabFocusRing* m_focusRing = nullptr;
    int m_navigationPaneWidth = -1;
    double m_navigationPaneRatio = 0.0;
    std::map<int, IApplicationView*> m_views; // Children of the splitter.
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

    int m_events = 0;      // At work, one inside the other.
    int m_activations = 0; // Views on their way to the screen.
    int m_works = 0;       // All of these, and whatever else may have a widget's own code below it.
    std::vector<QPointer<QWidget>> m_discarded;
    std::vector<QDialog*> m_dialogs; // Open ones, the last one on top.
};
