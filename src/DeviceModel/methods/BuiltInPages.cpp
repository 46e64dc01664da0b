#include "DeviceModel/methods/BuiltInPages.h"

#include "DeviceModel/commands/CommandAssembler.h"
#include "DeviceModel/commands/HARTCommand.h"
#include "DeviceModel/descriptions/ParameterDescriptionBuilder.h"
#include "DeviceModel/methods/MethodVariableVM.h"
#include "DeviceModel/parameters/ParameterBase.h"
#include "DeviceModel/parameters/ValueWrapper.h"
#include "common/StringUtilities.h"
#include "framework/base/LanguageSupport.h"
#include "platform/Format.h"
#include "platform/Numbers.h"

#include <algorithm>

namespace {
constexpr std::u16string_view c_emptyPage = u"<MethodPage><UILayoutDescription/><ControlData/><Response/></MethodPage>";
constexpr std::u16string_view c_staticText = u"static_control";

Text RemoveLeadingLineFeed(Text text)
{
    if (text.starts_with(u'\n')) text.erase(0, 1);
    return text;
}
} // namespace

CBuiltInUIBase::CBuiltInUIBase(std::u16string_view titleKey)
    : m_page(LoadXml(c_emptyPage).document),
      m_layoutBuilder(m_page),
      m_viewElement(m_layoutBuilder.AddGenericView(1, UILayoutManager::SingleColumn, false, 0))
{
    m_layoutBuilder.AddCaptionControl(1, CStringUtilities::Trim(GetLanguageText(titleKey)));
}

PressedButton CBuiltInUIBase::ReadPressedButton(const XmlNode& response)
{
    constexpr std::u16string_view answers[] = {u"cancel", u"ok", u"yes", u"No"};
    const XmlNode clicked = response.SelectOne(u"//@clicked");
    if (!clicked) return PressedButton::OtherOrNone;
    return static_cast<PressedButton>(std::ranges::find(answers, clicked.InnerText()) - std::begin(answers));
}

// Stores the text outside the layout, so that the text can change without rebuilding the page.
void CBuiltInUIBase::AddText(std::u16string_view text, std::int32_t height)
{
    m_layoutBuilder.AddStaticTextControl(2, c_staticText, {});
    m_layoutBuilder.SetOverwriteSize(400, height);
    GetPageElement(u"ControlData").SetAttribute(u"tag", c_staticText);
    GetPageElement(u"ControlData").SetAttribute(u"label", text);
}

void CBuiltInUIBase::AddButton(std::uint32_t controlId, std::u16string_view labelKey, std::u16string_view tag)
{
    m_layoutBuilder.AddButtonControl(controlId, tag, GetLanguageText(labelKey));
    m_layoutBuilder.SetGroupType(1);
}

CBuiltInAcknowledge::CBuiltInAcknowledge(std::u16string_view titleKey, std::u16string_view prompt,
                                         const MessageVariables& variables)
    : CBuiltInUIBase(titleKey)
{
    AddText(RemoveLeadingLineFeed(ExpandMessage(prompt, variables)), 100);
    AddButton(3, u"METHOD_LABEL_OK", u"ok");
    AddButton(4, u"METHOD_LABEL_CANCEL", u"cancel");
    GetPageElement(u"Response").SetAttribute(u"clicked", u"ok");
}

CBuiltInDelay::CBuiltInDelay(std::u16string_view titleKey, std::u16string_view prompt,
                             const MessageVariables& variables, std::uint32_t seconds)
    : CBuiltInUIBase(titleKey),
      m_prompt(ExpandMessage(prompt, variables))
{
    const Text text = CreateCountdownText(seconds);
    AddText(text, static_cast<std::int32_t>(20 * (1 + std::ranges::count(text, u'\n'))));
    AddButton(5, u"METHOD_LABEL_CANCEL", u"cancel");
    GetPageElement(u"Response").Append(XmlNode::CreateElement(u"Value"));
    GetPageElement(u"Response").SetAttribute(u"clicked", u"cancel");
}

Text CBuiltInDelay::CreateCountdownText(std::uint32_t seconds) const
{
    return RemoveLeadingLineFeed(m_prompt + Format(u"\nDelay for %u s", seconds));
}

void CBuiltInDelay::SetRemainingSeconds(std::uint32_t seconds) const
{
    GetPageElement(u"ControlData").SetAttribute(u"label", CreateCountdownText(seconds));
}

CBuiltInGetLocalVarValue::CBuiltInGetLocalVarValue(std::u16string_view titleKey, std::u16string_view prompt,
                                                   const MessageVariables& variables, std::u16string_view variableName)
    : CBuiltInUIBase(titleKey),
      m_variable(variables.locals.GetLocalVariable(variableName))
{
    m_layoutBuilder.AddStaticTextControl(2, c_staticText, RemoveLeadingLineFeed(ExpandMessage(prompt, variables)));
    if (m_variable) AddInputControl(variableName);
    AddButton(4, u"METHOD_LABEL_OK", u"ok");
    AddButton(5, u"METHOD_LABEL_CANCEL", u"cancel");

    const XmlNode value = GetPageElement(u"Response").Append(XmlNode::CreateElement(u"Value"));
    value.SetAttribute(u"tag", NumberToText(m_variable ? m_variable->GetID() : 0));
    value.SetAttribute(u"value", m_variable ? m_variable->GetEngineeringValue() : Text());
    GetPageElement(u"Response").SetAttribute(u"clicked", u"ok");
}

void CBuiltInGetLocalVarValue::AddInputControl(std::u16string_view variableName)
{
    const bool isNumeric = m_variable->GetValueWrapper().IsNumeric();
    const XmlNode input =
        m_viewElement.Append(XmlNode::CreateElement(isNumeric ? u"FdtNumericControl" : u"FdtTextControl"));
    input.SetAttribute(u"controlId", u"3");
    input.SetAttribute(u"label", variableName);
    input.SetAttribute(u"tag", NumberToText(m_variable->GetID()));

    const XmlNode data = GetPageElement(u"ControlData");
    CParameterDescriptionBuilder().FillControlData(data, *m_variable);
    data.SetAttribute(u"modified", u"0");
    data.SetAttribute(u"label", {});
}

bool CBuiltInGetLocalVarValue::StoreValue() const
{
    Text error;
    return m_variable && m_variable->SetFromEngineeringValue(GetResponseValue(m_response), error);
}

static Text DescribeResponseCode(const CCommandAssembler& commands, std::uint32_t command, std::uint32_t code)
{
    const auto* const defined = dynamic_cast<const CHARTCommand*>(commands.GetCommand(command));
    const CHARTResponseCode* const found = defined ? defined->FindResponseCode(code) : nullptr;
    return found ? GetLanguageText(found->GetTextKey()) : NumberToText(code);
}

CBuiltInDisplayResponseStatus::CBuiltInDisplayResponseStatus(std::u16string_view titleKey,
                                                             const CCommandAssembler& commands, std::uint32_t command,
                                                             std::uint32_t responseCode)
    : CBuiltInUIBase(titleKey)
{
    AddText(GetLanguageText(u"DISPLAY_RESPONSE_STATUS") + u": " + DescribeResponseCode(commands, command, responseCode),
            100);
    AddButton(3, u"METHOD_LABEL_OK", u"ok");
    GetPageElement(u"Response").SetAttribute(u"clicked", u"ok");
}
