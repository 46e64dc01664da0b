// Shows the pages of a device method, such as a self-test, and sends the user's input to the DTM.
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
    void ReleaseDtm() { m_methodInteraction = nullptr; }
    void SetProgId(std::u16string_view controlProgId) { m_controlProgId = controlProgId; }

    bool IsRunning() const { return m_runningSequence != PageSequence::None; }
    bool IsPageShown() const;
    bool IsWaitingForUser() const { return m_isWaitingForUser; } // True while the user can fill in the page.

    void StartMethod(std::u16string_view method); // Does nothing if another device method is running.
    void OnEditActionStarted();

    // Must be called if the window closes during a device method.
    void AbortMethod();

    // If these functions return false, the caller must handle the notification or event.
    bool UpdateUI(std::int32_t notificationCode, std::u16string_view notificationText);
    bool HandleEvent(CUIEventBase& event);

private:
    enum class PageSequence
    {
        None,
        Method,
        EditAction // A short method that the DTM runs before or after the user edits a parameter.
    };

    void OnMethodStartedByFrame();
    void BeginSequence(PageSequence sequence);
    void EndSequence();
    void ShowPreviousView();
    void ShowMethodPage(std::u16string_view pageXml);
    void SetWaitingForUser(bool waiting);
    void SetPageValue(std::u16string_view controlTag, std::u16string_view value);
    void SendPage(std::u16string_view clickedButton);
    std::vector<CFdtControlBase*> GetPageControls() const; // Returns the controls of the page from top to bottom.
    CFdtControlBase* FindInvalidEntry() const;
    bool IsUserTyping() const;
    void FocusFirstInput() const;

    COnlineEditModel& m_owner;
    CUIController* m_controller = nullptr;
    ComPtr<IMethodInteraction> m_methodInteraction; // Null if the DTM does not support device methods.
    Text m_controlProgId;

    PageSequence m_runningSequence = PageSequence::None;
    XmlDocument m_page; // The current page, with the values that the user has entered.
    Text m_pageLayout;  // The layout of m_page. If the next page has the same layout, we keep the controls.
    bool m_isWaitingForUser = false;

    // Restored when the device method ends.
    int m_previousViewId = 0;
    QPointer<QWidget> m_previousFocus;
};
