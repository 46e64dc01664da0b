// The pages that a device method can show to the user. Each page is a MethodPage XML document.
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
    OtherOrNone, // The user clicked another button, or has not answered yet.
};

class CBuiltInUIBase
{
public:
    CBuiltInUIBase(const CBuiltInUIBase&) = delete;
    CBuiltInUIBase& operator=(const CBuiltInUIBase&) = delete;

    Text GetPageXml() const { return m_page.ToXml(); }

    // `answeredPage` is the whole page. Its Response element contains the clicked button and the entered value.
    void SetResponse(XmlDocument answeredPage) { m_response = std::move(answeredPage); }

    PressedButton GetPressedButton() const
    {
        return m_response ? ReadPressedButton(m_response) : PressedButton::OtherOrNone;
    }

    static PressedButton ReadPressedButton(const XmlNode& response);

protected:
    explicit CBuiltInUIBase(std::u16string_view titleKey); // Creates a page with a title and no other controls.
    ~CBuiltInUIBase() = default;

    void AddText(std::u16string_view text, std::int32_t height);
    void AddButton(std::uint32_t controlId, std::u16string_view labelKey, std::u16string_view tag);
    XmlNode GetPageElement(std::u16string_view name) const { return m_page.RootElement().SelectOne(name); }

    const XmlDocument m_page;
    XmlDocument m_response; // Null until the user responds.
    CUILayoutBuilder m_layoutBuilder;
    const XmlNode m_viewElement;
};

// Shows a message with an OK and a Cancel button.
class CBuiltInAcknowledge final : public CBuiltInUIBase
{
public:
    CBuiltInAcknowledge(std::u16string_view titleKey, std::u16string_view prompt, const MessageVariables& variables);
};

// Shows a message with a countdown and a Cancel button.
class CBuiltInDelay final : public CBuiltInUIBase
{
public:
    CBuiltInDelay(std::u16string_view titleKey, std::u16string_view prompt, const MessageVariables& variables,
                  std::uint32_t seconds);

    void SetRemainingSeconds(std::uint32_t seconds) const;

private:
    Text CreateCountdownText(std::uint32_t seconds) const;

    const Text m_prompt;
};

// Asks the user to enter the value of a device method's local variable.
class CBuiltInGetLocalVarValue final : public CBuiltInUIBase
{
public:
    CBuiltInGetLocalVarValue(std::u16string_view titleKey, std::u16string_view prompt,
                             const MessageVariables& variables, std::u16string_view variableName);

    // Stores the user's entry in the device method's local variable. Returns false if the entry is invalid or the
    // variable does not exist.
    bool StoreValue() const;

private:
    void AddInputControl(std::u16string_view variableName);

    CParameterBase* const m_variable;
};

// Shows the meaning of `responseCode`, the device's response to `command`.
class CBuiltInDisplayResponseStatus final : public CBuiltInUIBase
{
public:
    CBuiltInDisplayResponseStatus(std::u16string_view titleKey, const CCommandAssembler& commands,
                                  std::uint32_t command, std::uint32_t responseCode);
};
