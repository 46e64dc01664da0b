// The pages that a method shows to the user. Each class creates one kind of page.
//
// A page is a MethodPage document. It contains the layout of the controls, the data of one control, and a template for
// the response. The user interface fills in the button that the user has pressed and the value that the user has
// entered, and returns the document.
#pragma once

#include "DeviceModel/methods/MessageVariables.h"
#include "framework/frame/UILayoutBuilder.h"

class CCommandAssembler;
class CParameterBase;

enum class PressedButton
{
    Cancel,
    Ok,
    Yes,
    No,
    Other, // The user has not responded yet, or has pressed another button.
};

class CBuiltInUIBase
{
public:
    CBuiltInUIBase(const CBuiltInUIBase&) = delete;
    CBuiltInUIBase& operator=(const CBuiltInUIBase&) = delete;

    Text GetPageXml() const { return m_page.Xml(); }
    void SetResponse(XmlDocument page) { m_response = std::move(page); }
    PressedButton GetPressedButton() const { return m_response ? ReadPressedButton(m_response) : PressedButton::Other; }

    static PressedButton ReadPressedButton(const XmlNode& response);

protected:
    explicit CBuiltInUIBase(std::u16string_view titleKey); // Creates a page that contains only a title.
    ~CBuiltInUIBase() = default;

    void AddText(std::u16string_view text, std::int32_t height);
    void AddButton(std::uint32_t controlId, std::u16string_view labelKey, std::u16string_view tag);
    XmlNode GetPageElement(std::u16string_view name) const { return m_page.Root().SelectOne(name); }

    const XmlDocument m_page;
    XmlDocument m_response; // Null until the user has responded.
    CUILayoutBuilder m_layout;
    const XmlNode m_view;
};

// Shows a message that the user confirms.
class CBuiltInAcknowledge final : public CBuiltInUIBase
{
public:
    CBuiltInAcknowledge(std::u16string_view titleKey, std::u16string_view prompt, const MessageVariables& variables);
};

// Shows a countdown in seconds, which the user can only cancel.
class CBuiltInDelay final : public CBuiltInUIBase
{
public:
    CBuiltInDelay(std::u16string_view titleKey, std::u16string_view prompt, const MessageVariables& variables,
                  std::uint32_t seconds);

    void SetRemainingSeconds(std::uint32_t seconds) const;

private:
    Text CreateMessage(std::uint32_t seconds) const;

    const Text m_prompt;
};

// Asks the user for the value of a local variable.
class CBuiltInGetLocalVarValue final : public CBuiltInUIBase
{
public:
    CBuiltInGetLocalVarValue(std::u16string_view titleKey, std::u16string_view prompt,
                             const MessageVariables& variables, std::u16string_view name);

    // Stores the entered value in the variable. Returns false if the variable rejects the value or does not exist.
    bool StoreValue() const;

private:
    void AddInput(std::u16string_view name);

    CParameterBase* const m_variable;
};

// Shows the meaning of a response code.
class CBuiltInDisplayResponseStatus final : public CBuiltInUIBase
{
public:
    CBuiltInDisplayResponseStatus(std::u16string_view titleKey, const CCommandAssembler& commands,
                                  std::uint32_t command, std::uint32_t responseCode);
};
