// The user's side of a device method, whoever has started it. The method sends pages, the user fills them in and
// presses a button, and the whole page goes back. Each page takes the window, without navigation and toolbar; at the
// end the old view returns. An edit action, which a parameter has before or after an edit, has such pages, too.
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
    void LetGoOfDtm() { m_methods = nullptr; }
    void SetProgId(std::u16string_view progId) { m_progId = progId; }

    bool IsRunning() const { return m_running != Sequence::None; }
    bool IsPageShown() const;
    bool IsWaiting() const { return m_isWaiting; } // For the user, who can use the page.

    void StartMethod(std::u16string_view method); // Unless one runs already.
    void BeginEditAction();                       // One that the DTM has begun.
    void AbortMethod();                           // The window goes.

    // True if it was for a method.
    bool UpdateUI(std::int32_t code, std::u16string_view text);
    bool HandleEvent(CUIEventBase& event);

private:
    enum class Sequence
    {
        None,
        Method,
        EditAction
    };

    void TakeOver();
    void TakeWindow(Sequence sequence);
    void GiveWindowBack();
    void ShowOldView();
    void ShowMethodPage(std::u16string_view text);
    void SetWaiting(bool waiting);
    void SetPageValue(std::u16string_view tag, std::u16string_view value);
    void SendPage(std::u16string_view button);
    std::vector<CFdtControlBase*> GetRows() const; // Of the page, from the top.
    CFdtControlBase* FindInvalidEntry() const;
    bool IsUserTyping() const;
    void FocusFirstInput() const;

    COnlineEditModel& m_owner;
    CUIController* m_controller = nullptr;
    ComPtr<IMethodInteraction> m_methods; // Null if the DTM has none.
    Text m_progId;

    Sequence m_running = Sequence::None;
    XmlDocument m_page; // With what the user has entered.
    Text m_layout;      // Of that page.
    bool m_isWaiting = false;

    // What there was before.
    int m_oldView = 0;
    QPointer<QWidget> m_oldFocus;
};
