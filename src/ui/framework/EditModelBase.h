// The base class of the edit models. An edit model is the application logic behind a user interface: it creates the
// views, handles user events and notifications from the DTM, and decides whether values can be edited. Each user
// interface derives its own edit model and overrides the functions that it needs. An override of Shutdown must call
// CEditModelBase::Shutdown.
//
// The functions are called in this order: Init, SetFunctionCall, CreateUI, then HandleEvent and UpdateUI any number of
// times, then CanClose, and Shutdown if CanClose has returned true. If the frame deletes the window without calling
// PrepareToRelease first, Shutdown is called without CanClose.
//
// The frame can close the user interface during any call to the DTM and while a dialog is open, even before or during
// CreateUI. After each such call or dialog, an edit model must therefore expect that:
//   - Shutdown has been called. GetDtm then returns null.
//   - The frame has deleted the window. The controller then returns null for all areas, such as GetStatusArea. Pointers
//     to areas that the edit model obtained before the call remain valid until the current event handler or CreateUI
//     returns.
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

    virtual void UpdateUI(std::int32_t code, std::u16string_view text); // Handles a notification from the DTM.
    virtual void Init(CUIController& controller, const CTextProvider& texts, const ComPtr<IDtm>& dtm,
                      std::u16string_view invokeId, std::u16string_view progId);
    virtual void CreateUI() {}
    virtual void Shutdown();
    virtual bool HandleEvent(CUIEventBase& event) { return event.Accept(*this); }
    virtual void OnHelp(int viewId, int helpContextId);

    // The function call is an XML document that identifies the DTM function that the user interface belongs to.
    virtual void SetFunctionCall(std::u16string_view functionCall) { m_functionCall = functionCall; }

    virtual void SetUserLevel(std::u16string_view level) { m_userLevel = level; }

    // By default, values can be edited unless the user level is "observer" or the controller has disabled editing.
    virtual bool IsEditable() const;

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
    CUIController* GetUIController() const { return m_controller; }  // Null before Init.
    const CTextProvider* GetTextResource() const { return m_texts; } // Null before Init.
    const ComPtr<IDtm>& GetDtm() const { return m_dtm; }             // Null before Init and after Shutdown.

    // Returns null before Init, after Shutdown, and if the DTM does not implement IDTMBaseServices.
    ComPtr<IDTMBaseServices> GetDtmServices() const { return m_services; }

    const Text& GetInvokeId() const { return m_invokeId; }
    const Text& GetFunctionCall() const { return m_functionCall; }
    const Text& GetUserLevel() const { return m_userLevel; }
    const Text& GetProgId() const { return m_progId; }

    // Adds a view to the user interface. If the id is already in use or the frame has closed the window, the function
    // deletes the view and returns false.
    bool AddView(int id, std::unique_ptr<CApplicationViewBase> view);

    // Returns the text with this key in the user's language. If the DTM has no such text, returns "##" followed by the
    // key. Throws ComError if the call to the DTM fails.
    Text GetTranslatedText(std::u16string_view key) const;

    // Returns a string that the DTM stores under this name, such as "Manufacturer", or an empty string if there is
    // none.
    Text GetItemAsText(std::u16string_view name) const;

    // Shows the manufacturer, the device picture and the company logo of the DTM in the identification area.
    void ShowIdentification() const;

    void RequestClose() const;           // Asks the frame to close the user interface. The frame may reject this.
    std::uint32_t GetFunctionId() const; // Reads the id from the function call. Returns 0 if there is none.

private:
    CUIController* m_controller = nullptr;
    ComPtr<IDtm> m_dtm;
    ComPtr<IDTMBaseServices> m_services;
    Text m_invokeId;
    const CTextProvider* m_texts = nullptr;
    Text m_functionCall;
    Text m_userLevel;
    Text m_progId;
};
