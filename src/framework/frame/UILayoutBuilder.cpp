#include "framework/frame/UILayoutBuilder.h"

#include "platform/Numbers.h"

static XmlNode FindOrAppend(XmlNode parent, std::u16string_view path, std::u16string_view name)
{
    if (XmlNode found = parent.SelectOne(path)) return found;
    return parent.Append(XmlNode::CreateElement(name));
}

CUILayoutBuilder::CUILayoutBuilder(XmlDocument document)
    : m_document(std::move(document)),
      m_layoutDescription(FindOrAppend(m_document, u"//UILayoutDescription", u"UILayoutDescription"))
{
}

XmlNode CUILayoutBuilder::AddGenericView(std::uint32_t viewId, UILayoutManager layout, bool autoSizeLabels,
                                         std::uint32_t helpContext)
{
    if (!m_applicationArea)
        m_applicationArea = FindOrAppend(m_layoutDescription, u"//ApplicationArea", u"ApplicationArea");
    m_currentView = m_applicationArea.Append(XmlNode::CreateElement(u"GenericView"));
    m_currentView.SetAttribute(u"layoutManager",
                               layout == UILayoutManager::KeepPositions ? u"DummyLayout" : u"SingleColumnLayout");
    if (autoSizeLabels)
        m_currentView.SetAttribute(u"autoSizeLables", u"1"); // Misspelled on purpose: the user interfaces expect this.
    if (helpContext != 0) m_currentView.SetAttribute(u"helpContextId", NumberToText(helpContext));
    m_currentView.SetAttribute(u"viewId", NumberToText(viewId));
    return m_currentView;
}

XmlNode CUILayoutBuilder::AddControl(std::u16string_view element, std::uint32_t controlId, std::u16string_view label)
{
    m_currentControl = m_currentView.Append(XmlNode::CreateElement(element));
    m_currentControl.SetAttribute(u"controlId", NumberToText(controlId));
    m_currentControl.SetAttribute(u"label", label);
    return m_currentControl;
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
    if (!m_currentControl) return;
    XmlNode size = m_currentControl.Append(XmlNode::CreateElement(u"OverwriteSize"));
    if (width > 0) size.SetAttribute(u"controlWidth", NumberToText(width));
    if (height > 0) size.SetAttribute(u"controlHeight", NumberToText(height));
}

bool CUILayoutBuilder::SetGroupType(std::int32_t groupType)
{
    if (!m_currentControl) return false;
    m_currentControl.SetAttribute(u"groupType", NumberToText(groupType));
    return true;
}

void CUILayoutBuilder::AddValidator(const XmlNode& control, UIValidatorType type, std::u16string_view minimum,
                                    std::u16string_view maximum)
{
    XmlNode validator = FindOrAppend(control, u"./Validator", u"Validator");
    validator.SetAttribute(u"type", type == UIValidatorType::DoubleRange ? u"numericRange_double" : u"numericRange");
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
