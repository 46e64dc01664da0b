// Shows the pages of a device method, such as a self-test, and sends the user's input back to the DTM. Methods are
// started by this user interface or by the frame.
//
// Each page fills the whole window, and the navigation tree and the toolbar are hidden. When the user presses a button,
// the complete page is sent to the DTM. When the method has ended, the previous view returns.
//
// Some parameters have an edit action: a small method that the DTM runs before or after the user edits the parameter.
// This class shows the pages of edit actions, too.
#pragma once

#include "fdt/IMethodInteraction.h"
#include "fdt/IParameterAccess.h"
#include "platform/ComPtr.h"
#include "platform/Xml.h"

#include <QPointer>
#include <QWidget>

#include <vector>

class COnlineEditModel;
class CFdtControlBase;
class CUIController;
class CUIEventBase;
class IApplicationView;

class CMethodProxy
{
public:
    explicit CMethodProxy(COnlineEditModel& owner) : m_owner(owner) {}

    void Init(CUIController& controller, const ComPtr<IParameterAccess>& dtm);
    void ReleaseDtm() { m_methods = nullptr; }
    void SetProgId(std::u16string_view progId) { m_progId = progId; }

    bool IsRunning() const { return m_runningSequence != Sequence::None; }
    bool IsPageShown() const;
    bool IsWaitingForUser() const { return m_isWaitingForUser; } // True while the user can fill in the page.

    void StartMethod(std::u16string_view method); // Does nothing if a method or an edit action is already running.
    void OnEditActionStarted();                   // Must be called when the DTM has started an edit action.
    void AbortMethod();                           // Called when the window is closed during a method.

    // Both functions return true if the notification or the event belongs to a method. In this case, the caller must
    // not handle it.
    bool UpdateUI(std::int32_t code, std::u16string_view text);
    bool HandleEvent(CUIEventBase& event);

private:
    // A sequence of pages from the DTM.
    enum class Sequence
    {
        None,
        Method,
        EditAction
    };

    void OnMethodStartedByFrame();
    void BeginSequence(Sequence sequence);
    void EndSequence();
    void ShowPreviousView();
    void ShowMethodPage(std::u16string_view text);
    void SetWaitingForUser(bool waiting);
    void SetPageValue(std::u16string_view tag, std::u16string_view value);
    void SendPage(std::u16string_view button);
    std::vector<CFdtControlBase*> GetPageControls() const; // Returns the controls of the page from top to bottom.
    CFdtControlBase* FindInvalidEntry() const;
    bool IsUserTyping() const;
    void FocusFirstInput() const;

    COnlineEditModel& m_owner;
    CUIController* m_controller = nullptr;
    ComPtr<IMethodInteraction> m_methods; // Null if the DTM does not support methods.
    Text m_progId;

    Sequence m_runningSequence = Sequence::None;
    XmlDocument m_page; // The current page with the values that the user has entered.
    Text m_pageLayout;  // The layout of m_page. A new page with the same layout reuses the controls.
    bool m_isWaitingForUser = false;

    // The view that was active and the widget that had the focus before the method started. Both are restored when the
    // method has ended.
    int m_previousView = 0;
    QPointer<QWidget> m_previousFocus;
};
