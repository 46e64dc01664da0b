#include "framework/frame/UILayoutBuilder.h"

#include "platform/Numbers.h"

static XmlNode FindOrAppend(XmlNode parent, std::u16string_view path, std::u16string_view name)
{
    if (XmlNode found = parent.SelectOne(path)) return found;
    return parent.Append(XmlNode::CreateElement(name));
}

CUILayoutBuilder::CUILayoutBuilder(XmlDocument document)
    : m_document(std::move(document)),
      m_layout(FindOrAppend(m_document, u"//UILayoutDescription", u"UILayoutDescription"))
{
}

XmlNode CUILayoutBuilder::AddGenericView(std::uint32_t viewId, UILayoutManager layout, bool autoSizeLabels,
                                         std::uint32_t helpContext)
{
    if (!m_area) m_area = FindOrAppend(m_layout, u"//ApplicationArea", u"ApplicationArea");
    m_view = m_area.Append(XmlNode::CreateElement(u"GenericView"));
    m_view.SetAttribute(u"layoutManager", layout == UILayoutManager::Dummy ? u"DummyLayout" : u"SingleColumnLayout");
    if (autoSizeLabels) m_view.SetAttribute(u"autoSizeLables", u"1"); // The user interfaces expect this misspelling.
    if (helpContext != 0) m_view.SetAttribute(u"helpContextId", NumberToText(helpContext));
    m_view.SetAttribute(u"viewId", NumberToText(viewId));
    return m_view;
}

XmlNode CUILayoutBuilder::AddControl(std::u16string_view element, std::uint32_t controlId, std::u16string_view label)
{
    m_control = m_view.Append(XmlNode::CreateElement(element));
    m_control.SetAttribute(u"controlId", NumberToText(controlId));
    m_control.SetAttribute(u"label", label);
    return m_control;
}

XmlNode CUILayoutBuilder::AddStaticTextControl(std::uint32_t controlId, std::u16string_view tag,
                                               std::u16string_view label)
{
    XmlNode control = AddControl(u"FdtStaticTextControl", controlId, label);
    if (!tag.empty()) control.SetAttribute(u"tag", tag);
    return control;
}

XmlNode CUILayoutBuilder::AddTextControl(std::uint32_t controlId, std::u16string_view tag, std::u16string_view label,
                                         std::int32_t maximumLength)
{
    XmlNode control = AddControl(u"FdtTextControl", controlId, label);
    control.SetAttribute(u"tag", tag);
    if (maximumLength > 0) control.SetAttribute(u"stringLength", NumberToText(maximumLength));
    return control;
}

XmlNode CUILayoutBuilder::AddButtonControl(std::uint32_t controlId, std::u16string_view tag, std::u16string_view label)
{
    XmlNode control = AddControl(u"FdtButtonControl", controlId, label);
    control.SetAttribute(u"tag", tag);
    return control;
}

XmlNode CUILayoutBuilder::AddCaptionControl(std::uint32_t controlId, std::u16string_view label)
{
    return AddControl(u"FdtCaptionControl", controlId, label);
}

void CUILayoutBuilder::SetOverwriteSize(std::int32_t width, std::int32_t height)
{
    if (!m_control) return;
    XmlNode size = m_control.Append(XmlNode::CreateElement(u"OverwriteSize"));
    if (width > 0) size.SetAttribute(u"controlWidth", NumberToText(width));
    if (height > 0) size.SetAttribute(u"controlHeight", NumberToText(height));
}

bool CUILayoutBuilder::SetGroupType(std::int32_t groupType)
{
    if (!m_control) return false;
    m_control.SetAttribute(u"groupType", NumberToText(groupType));
    return true;
}

void CUILayoutBuilder::AddValidator(const XmlNode& control, UIValidatorType type, std::u16string_view minimum,
                                    std::u16string_view maximum)
{
    XmlNode validator = FindOrAppend(control, u"./Validator", u"Validator");
    validator.SetAttribute(u"type",
                           type == UIValidatorType::NumericRangeDouble ? u"numericRange_double" : u"numericRange");
    validator.SetAttribute(u"min", minimum);
    validator.SetAttribute(u"max", maximum);
}

void CUILayoutBuilder::AddChoiceCollection(const XmlNode& control, std::u16string_view choiceCaption,
                                           std::u16string_view choiceTag)
{
    XmlNode choices = FindOrAppend(control, u"./ChoiceCollection", u"ChoiceCollection");
    XmlNode choice = choices.Append(XmlNode::CreateElement(u"Choice"));
    choice.SetAttribute(u"caption", choiceCaption);
    choice.SetAttribute(u"tag", choiceTag);
}

void CUILayoutBuilder::AddBitEnumeratorList(const XmlNode& control, std::u16string_view bitLabel,
                                            std::uint32_t bitValue, std::u16string_view bitTooltip,
                                            std::u16string_view bitStatus)
{
    XmlNode list = FindOrAppend(control, u"./BitEnumeratorList", u"BitEnumeratorList");
    XmlNode bit = list.Append(XmlNode::CreateElement(u"BitEnumerator"));
    bit.SetAttribute(u"label", bitLabel);
    bit.SetAttribute(u"value", NumberToText(bitValue));
    bit.SetAttribute(u"tooltip", bitTooltip);
    bit.SetAttribute(u"status", bitStatus);
}
