// What the user did, on its way from a control to the edit model. An event lives on the stack for one call of
// CUIController::FireEvent. Whoever answers it may write an error text into it, which the control then shows.
#pragma once

#include "platform/Text.h"
#include "ui/framework/controls/Choice.h"

class IUIEventCallback;

class CUIEventBase
{
public:
    // The numbers by which handlers and logs know the kinds.
    enum Type : int
    {
        TextDataSet = 2,
        Command = 3,
        Action = 4,
        ViewRequest = 5,
        ComboBoxSet = 7,
        BitEnumSet = 9,
        ViewActivated = 10,
        GenericSet = 11,
        OptionSet = 13
    };

    virtual ~CUIEventBase() = default;
    virtual bool Accept(IUIEventCallback& callback) = 0; // Calls the one method for this kind, and gives its answer.

    Type GetType() const { return m_type; }
    void SetErrorText(std::u16string_view text); // Also an empty one says that the event has failed.
    bool HasError() const { return m_hasError; }
    const Text& GetErrorText() const { return m_errorText; }

protected:
    explicit CUIEventBase(Type type) : m_type(type) {}

private:
    const Type m_type;
    bool m_hasError = false;
    Text m_errorText;
};

// Events of a parameter control. The tag names its parameter.
class CControlEvent : public CUIEventBase
{
public:
    int GetViewId() const { return m_viewId; }
    int GetControlId() const { return m_controlId; }
    const Text& GetTag() const { return m_tag; }

protected:
    CControlEvent(Type type, int viewId, int controlId, std::u16string_view tag)
        : CUIEventBase(type),
          m_viewId(viewId),
          m_controlId(controlId),
          m_tag(tag)
    {
    }

private:
    const int m_viewId;
    const int m_controlId;
    const Text m_tag;
};

// A text was entered. It comes also if the control's validator refuses it, and then says so.
class CTextDataSetEvent final : public CControlEvent
{
public:
    CTextDataSetEvent(int viewId, int controlId, std::u16string_view tag, std::u16string_view value, bool isValid)
        : CControlEvent(TextDataSet, viewId, controlId, tag),
          m_value(value),
          m_isValid(isValid)
    {
    }
    bool Accept(IUIEventCallback& callback) override;

    const Text& GetValue() const { return m_value; }
    bool IsValid() const { return m_isValid; }

private:
    const Text m_value;
    const bool m_isValid;
};

// A button in a view was pressed.
class CCommandEvent final : public CControlEvent
{
public:
    CCommandEvent(int viewId, int controlId, std::u16string_view tag) : CControlEvent(Command, viewId, controlId, tag)
    {
    }
    bool Accept(IUIEventCallback& callback) override;

    void SetCommandFlag(bool flag) { m_commandFlag = flag; }
    bool GetCommandFlag() const { return m_commandFlag; }

private:
    bool m_commandFlag = true;
};

// A button of the action area or the toolbar, or a picture, was pressed.
class CActionEvent final : public CUIEventBase
{
public:
    // Of a button that stays pressed, after the click.
    enum CheckState : int
    {
        Checked = 0,
        Unchecked = 1,
        Uncheckable = 2
    };

    explicit CActionEvent(int actionId) : CUIEventBase(Action), m_actionId(actionId) {}
    bool Accept(IUIEventCallback& callback) override;

    int GetActionId() const { return m_actionId; }
    int GetCheckState() const { return m_checkState; }
    void SetCheckState(int state) { m_checkState = state; }

private:
    const int m_actionId;
    int m_checkState = Uncheckable;
};

// A view is wanted that does not exist yet: whoever answers adds it to the controller.
class CViewRequestEvent final : public CUIEventBase
{
public:
    explicit CViewRequestEvent(int viewId) : CUIEventBase(ViewRequest), m_viewId(viewId) {}
    bool Accept(IUIEventCallback& callback) override;

    int GetViewId() const { return m_viewId; }

private:
    const int m_viewId;
};

class CViewActivatedEvent final : public CUIEventBase
{
public:
    explicit CViewActivatedEvent(int viewId) : CUIEventBase(ViewActivated), m_viewId(viewId) {}
    bool Accept(IUIEventCallback& callback) override;

    int GetViewId() const { return m_viewId; }

private:
    const int m_viewId;
};

// An entry was picked in a list.
class CComboBoxSetEvent final : public CControlEvent
{
public:
    CComboBoxSetEvent(int viewId, int controlId, std::u16string_view tag, const CChoice& choice, int selectedIndex)
        : CControlEvent(ComboBoxSet, viewId, controlId, tag),
          m_selectedIndex(selectedIndex),
          m_choice(choice)
    {
    }
    bool Accept(IUIEventCallback& callback) override;

    const CChoice& GetChoice() const { return m_choice; }
    int GetSelectedIndex() const { return m_selectedIndex; }

private:
    const int m_selectedIndex;
    const CChoice m_choice;
};

// A check box was switched. The value has all bits as they are now.
class CBitEnumSetEvent final : public CControlEvent
{
public:
    CBitEnumSetEvent(int viewId, int controlId, std::u16string_view tag, std::uint32_t value, bool isValid)
        : CControlEvent(BitEnumSet, viewId, controlId, tag),
          m_value(value),
          m_isValid(isValid)
    {
    }
    bool Accept(IUIEventCallback& callback) override;

    std::uint32_t GetValue() const { return m_value; }
    bool IsValid() const { return m_isValid; }

private:
    const std::uint32_t m_value;
    const bool m_isValid;
};

// A value of a kind that only the application's own controls have, such as a date.
class CGenericSetEvent final : public CControlEvent
{
public:
    CGenericSetEvent(int viewId, int controlId, std::u16string_view tag, std::u16string_view value, bool isValid)
        : CControlEvent(GenericSet, viewId, controlId, tag),
          m_value(value),
          m_isValid(isValid)
    {
    }
    bool Accept(IUIEventCallback& callback) override;

    const Text& GetValue() const { return m_value; }
    bool IsValid() const { return m_isValid; }

private:
    const Text m_value;
    const bool m_isValid;
};

// One of several options was picked.
class COptionSetEvent final : public CControlEvent
{
public:
    COptionSetEvent(int viewId, int controlId, std::u16string_view tag, const CChoice& choice)
        : CControlEvent(OptionSet, viewId, controlId, tag),
          m_choice(choice)
    {
    }
    bool Accept(IUIEventCallback& callback) override;

    const CChoice& GetChoice() const { return m_choice; }

private:
    const CChoice m_choice;
};
