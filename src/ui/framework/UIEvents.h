// The events of the user interface, such as a button click or a new value. CEditModelBase handles these events.
#pragma once

#include "platform/Text.h"
#include "ui/framework/controls/Choice.h"

class IUIEventCallback;

// Do not keep a pointer to an event. Events are destroyed after CUIController::FireEvent().
class CUIEventBase
{
public:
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

    // Calls the function in `callback` that handles this type of event, and returns its result.
    virtual bool Accept(IUIEventCallback& callback) = 0;

    Type GetType() const { return m_type; }

    // Marks the event as failed, even if `text` is empty.
    void SetErrorText(std::u16string_view text);
    bool HasError() const { return m_hasError; }
    const Text& GetErrorText() const { return m_errorText; }

protected:
    explicit CUIEventBase(Type type) : m_type(type) {}

private:
    const Type m_type;
    bool m_hasError = false;
    Text m_errorText;
};

// The base class for events from the controls in a view.
class CControlEvent : public CUIEventBase
{
public:
    int GetViewId() const { return m_viewId; }
    int GetControlId() const { return m_controlId; }
    const Text& GetTag() const { return m_tag; } // The id of the parameter or command.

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

// Sent when the user enters text. IsValid() returns false if the control does not accept the text.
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

// Sent when the user clicks a button in a view. GetTag() returns the id of the command.
class CCommandEvent final : public CControlEvent
{
public:
    CCommandEvent(int viewId, int controlId, std::u16string_view tag) : CControlEvent(Command, viewId, controlId, tag)
    {
    }
    bool Accept(IUIEventCallback& callback) override;

    // A flag that an edit model can use for its own purposes. The framework ignores the flag.
    void SetCommandFlag(bool flag) { m_commandFlag = flag; }
    bool GetCommandFlag() const { return m_commandFlag; }

private:
    bool m_commandFlag = true;
};

// Sent when the user clicks a toolbar button, a button in the button bar, or a picture.
class CActionEvent final : public CUIEventBase
{
public:
    // The state of a toggle button after the click.
    enum CheckState : int
    {
        Checked = 0,
        Unchecked = 1,
        NotCheckable = 2 // Not a toggle button.
    };

    explicit CActionEvent(int actionId) : CUIEventBase(Action), m_actionId(actionId) {}
    bool Accept(IUIEventCallback& callback) override;

    int GetActionId() const { return m_actionId; }
    int GetCheckState() const { return m_checkState; }
    void SetCheckState(int state) { m_checkState = state; }

private:
    const int m_actionId;
    int m_checkState = NotCheckable;
};

// Asks the edit model to create a view that is about to be shown but does not exist yet.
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

// Sent when the user selects an entry in a drop-down list. The new value is GetChoice().GetTag().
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

// Sent when the user clicks a check box of a bit field. GetValue() returns the new value of all bits.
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

// Sent when the user enters a value in a control without its own event class, such as a date picker.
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

// Sent when the user selects a radio button. The new value is GetChoice().GetTag().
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
