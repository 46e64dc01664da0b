// The pages that a method shows to its user. Each class writes one kind of page.
//
// A page is a MethodPage document: the layout of its controls, the data of one of them, and the response, which names a
// button. It comes back with the button that the user has pressed, and with what he has entered.
#pragma once

#include "DeviceModel/methods/MessageVariables.h"
#include "framework/frame/UILayoutBuilder.h"

class CCommandAssembler;
class CParameterBase;

enum class PageState
{
    Cancel,
    Ok,
    Yes,
    No,
    Other, // No answer yet, or none of these.
};

class CBuiltInUIBase
{
public:
    CBuiltInUIBase(const CBuiltInUIBase&) = delete;
    CBuiltInUIBase& operator=(const CBuiltInUIBase&) = delete;

    Text GetPageXml() const { return m_page.Xml(); }
    void SetResponse(XmlDocument page) { m_response = std::move(page); }
    PageState GetState() const { return m_response ? ReadState(m_response) : PageState::Other; }

    static PageState ReadState(const XmlNode& response);

protected:
    explicit CBuiltInUIBase(std::u16string_view titleKey); // With a title and nothing else.
    ~CBuiltInUIBase() = default;

    void AddText(std::u16string_view text, std::int32_t height);
    void AddButton(std::uint32_t controlId, std::u16string_view labelKey, std::u16string_view tag);
    XmlNode GetPart(std::u16string_view name) const { return m_page.Root().SelectOne(name); }

    const XmlDocument m_page;
    XmlDocument m_response; // Null before the user has answered.
    CUILayoutBuilder m_layout;
    const XmlNode m_view;
};

// Tells the user something. He confirms it.
class CBuiltInAcknowledge final : public CBuiltInUIBase
{
public:
    CBuiltInAcknowledge(std::u16string_view titleKey, std::u16string_view prompt, const MessageVariables& variables);
};

// Counts seconds. The user can only cancel.
class CBuiltInDelay final : public CBuiltInUIBase
{
public:
    CBuiltInDelay(std::u16string_view titleKey, std::u16string_view prompt, const MessageVariables& variables,
                  std::uint32_t seconds);

    void SetRemaining(std::uint32_t seconds) const;

private:
    Text Describe(std::uint32_t seconds) const;

    const Text m_prompt;
};

// Asks for the value of a local variable.
class CBuiltInGetLocalVarValue final : public CBuiltInUIBase
{
public:
    CBuiltInGetLocalVarValue(std::u16string_view titleKey, std::u16string_view prompt,
                             const MessageVariables& variables, std::u16string_view name);

    bool StoreValue() const; // False if the variable does not take it, or does not exist.

private:
    void AddInput(std::u16string_view name);

    CParameterBase* const m_variable;
};

// Tells what a response code means.
class CBuiltInDisplayResponseStatus final : public CBuiltInUIBase
{
public:
    CBuiltInDisplayResponseStatus(std::u16string_view titleKey, const CCommandAssembler& commands,
                                  std::uint32_t command, std::uint32_t responseCode);
};
