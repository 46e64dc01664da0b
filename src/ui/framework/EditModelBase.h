// The base class of edit models. An edit model is the logic of a user interface: it creates the views and handles
// events.
#pragma once

#include "fdt/IDTMBaseServices.h"
#include "fdt/IDtm.h"
#include "platform/ComPtr.h"
#include "ui/framework/IUIEventCallback.h"

#include <memory>

class CApplicationViewBase;
class CTextProvider;
class CUIController;

class CEditModelBase : public IUIEventCallback
{
public:
    virtual ~CEditModelBase() = default;

    // Handles a notification from the DTM. DtmNotification.h lists the codes and describes the texts.
    virtual void UpdateUI(std::int32_t notificationCode, std::u16string_view notificationText);

    // The framework calls Init() first, then SetFunctionCall() and CreateUI().
    virtual void Init(CUIController& controller, const CTextProvider& texts, const ComPtr<IDtm>& dtm,
                      std::u16string_view invokeId, std::u16string_view progId);
    virtual void CreateUI() {}

    // Releases the DTM. Overrides must call CEditModelBase::Shutdown(). May be called before or during CreateUI().
    virtual void Shutdown();

    virtual bool HandleEvent(CUIEventBase& event) { return event.Accept(*this); }
    virtual void OnHelp(int viewId, int helpContextId);

    // `functionCall` is an XML document with the id of the DTM function that opened this user interface.
    virtual void SetFunctionCall(std::u16string_view functionCall) { m_functionCall = functionCall; }

    virtual void SetUserLevel(std::u16string_view level) { m_userLevel = level; }
    virtual bool IsEditable() const;

    // Return false to keep the window open. The frame application may also close the window without asking.
    virtual bool CanClose() { return true; }
    virtual void OnViewStateChanged(int viewId);

    bool OnActionEvent(CActionEvent&) override { return false; }
    bool OnCommandEvent(CCommandEvent&) override { return false; }
    bool OnViewActivatedEvent(CViewActivatedEvent&) override { return false; }
    bool OnViewRequestEvent(CViewRequestEvent&) override { return false; }
    bool OnBitEnumSetEvent(CBitEnumSetEvent&) override { return false; }
    bool OnComboBoxSetEvent(CComboBoxSetEvent&) override { return false; }
    bool OnTextDataSetEvent(CTextDataSetEvent&) override { return false; }
    bool OnGenericSetEvent(CGenericSetEvent&) override { return false; }
    bool OnOptionSetEvent(COptionSetEvent&) override { return false; }

protected:
    CUIController* GetUIController() const { return m_controller; }  // Null before Init().
    const CTextProvider* GetTextResource() const { return m_texts; } // Null before Init().

    // These functions return null before Init() and after Shutdown(). Check for null again after each COM call or
    // dialog, because the window may have been closed in the meantime.
    const ComPtr<IDtm>& GetDtm() const { return m_dtm; }
    ComPtr<IDTMBaseServices> GetDtmServices() const { return m_dtmServices; } // Null if the DTM lacks this interface.

    const Text& GetInvokeId() const { return m_invokeId; }
    const Text& GetFunctionCall() const { return m_functionCall; }
    const Text& GetUserLevel() const { return m_userLevel; }
    const Text& GetProgId() const { return m_progId; }

    // Returns false and deletes the view if the id is already in use or the window is closed.
    bool AddView(int id, std::unique_ptr<CApplicationViewBase> view);

    // Returns "##" followed by the key if the text does not exist. Throws ComError if the DTM reports an error.
    Text GetTranslatedText(std::u16string_view key) const;

    Text GetDtmProperty(std::u16string_view propertyName) const;
    void ShowIdentification() const; // Shows the manufacturer and the pictures in the header of the window.
    void RequestClose() const;       // Asks the frame application to close the window. The frame may refuse.

    // Returns the id of the DTM function that opened this user interface, or 0 if the id is unknown.
    std::uint32_t GetFunctionId() const;

private:
    CUIController* m_controller = nullptr;
    ComPtr<IDtm> m_dtm;
    ComPtr<IDTMBaseServices> m_dtmServices;
    Text m_invokeId;
    const CTextProvider* m_texts = nullptr;
    Text m_functionCall;
    Text m_userLevel;
    Text m_progId;
};
