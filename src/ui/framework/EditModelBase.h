// The application behind a user interface: it builds the views, answers what the user and the DTM do, and says what may
// be edited. Each user interface has one of its own; what that does not override does nothing.
//
// In the life of a user interface: Init, SetFunctionCall, CreateUI; then events and updates; CanClose, and Shutdown
// after its "yes". Shutdown may come in any call of the DTM, also before CreateUI or in it, and from under a dialog:
// afterwards the DTM is gone. The frame may delete the window in the same places. Then the controller has no areas any
// more, but those that one has got from it before live until the event or CreateUI has ended.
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

    virtual void UpdateUI(std::int32_t code, std::u16string_view text); // A notification of the DTM.
    virtual void Init(CUIController& controller, const CTextProvider& texts, const ComPtr<IDtm>& dtm,
                      std::u16string_view invokeId, std::u16string_view progId);
    virtual void CreateUI() {}
    virtual void Shutdown();
    virtual bool HandleEvent(CUIEventBase& event) { return event.Accept(*this); }
    virtual void OnHelp(int viewId, int helpContextId);
    virtual void SetFunctionCall(std::u16string_view functionCall) { m_functionCall = functionCall; }
    virtual void SetUserLevel(std::u16string_view level) { m_userLevel = level; }
    virtual bool IsEditable() const; // Not for an observer, and not while the controller's editing is off.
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
    CUIController* GetUIController() const { return m_controller; }        // Null before Init.
    const CTextProvider* GetTextResource() const { return m_texts; }       // The same.
    const ComPtr<IDtm>& GetDtm() const { return m_dtm; }                   // Null after Shutdown.
    ComPtr<IDTMBaseServices> GetDtmServices() const { return m_services; } // Null also if the DTM has none.
    const Text& GetInvokeId() const { return m_invokeId; }
    const Text& GetFunctionCall() const { return m_functionCall; }
    const Text& GetUserLevel() const { return m_userLevel; }
    const Text& GetProgId() const { return m_progId; }

    // Makes it a view of the user interface. False if the window has gone meanwhile.
    bool AddView(int id, std::unique_ptr<CApplicationViewBase> view);

    Text GetTranslatedText(std::u16string_view key) const; // "##" and the key if the DTM does not know it.
    Text GetItem(std::u16string_view name) const;          // A named text of the DTM; empty if it has none.
    void ShowIdentification() const;                       // Maker and pictures, as the DTM names them.
    void RequestClose() const;                             // The frame closes the user interface, if it agrees.
    std::uint32_t GetFunctionId() const;                   // Of the function call; 0 if it names none.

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
