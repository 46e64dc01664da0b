#include "ui/framework/views/FdtControlFactory.h"

#include "common/Conversions.h"
#include "ui/framework/UIController.h"
#include "ui/framework/controls/FdtBitEnumControl.h"
#include "ui/framework/controls/FdtButtonControl.h"
#include "ui/framework/controls/FdtCaptionControl.h"
#include "ui/framework/controls/FdtComboBoxControl.h"
#include "ui/framework/controls/FdtIPAddressControl.h"
#include "ui/framework/controls/FdtImageControl.h"
#include "ui/framework/controls/FdtOptionControl.h"
#include "ui/framework/controls/FdtPackedAsciiControl.h"
#include "ui/framework/controls/FdtStaticTextControl.h"
#include "ui/framework/controls/ValidatorFactory.h"
#include "ui/framework/views/GlobalUtilities.h"

namespace {

using Element = const XmlNode&;

int ReadNumberLeniently(Element element, std::u16string_view path, std::u16string_view defaultValue)
{
    return static_cast<int>(CGlobalUtilities::ToULong(CGlobalUtilities::GetNodeValue(element, path, defaultValue)));
}
Text ReadText(Element element, std::u16string_view path) { return CGlobalUtilities::GetNodeValue(element, path, u""); }
int ReadNumberStrictly(Element element, std::u16string_view path, std::u16string_view defaultValue)
{
    return CConversions::to_long(CGlobalUtilities::GetNodeValue(element, path, defaultValue));
}

using Factory = CFdtControlFactory;
using Control = std::unique_ptr<CFdtControlBase>;

// Call SetSize() and SetLabelLines() before CFdtControlBase::CreateControl(), and SetLabelAndPosition() after it.

// Sets the control's size from the layout description. Ignores a width or height below `minimum`.
void SetSize(CFdtControlBase& control, Element element, int minimum)
{
    const int width = Factory::ReadControlWidth(element);
    const int height = Factory::ReadControlHeight(element);
    if (width >= minimum) control.SetControlWidth(width);
    if (height >= minimum) control.SetControlHeight(height);
}
void SetLabelLines(CFdtControlBase& control, Element element)
{
    if (const int lines = Factory::ReadLabelLines(element); lines > 1) control.SetLabelLines(lines);
}
void SetLabelAndPosition(CFdtControlBase& control, Element element)
{
    control.SetLabel(Factory::ReadLabel(element));
    control.SetTag(Factory::ReadTag(element));
    if (const QPoint position = Factory::ReadLocation(element); !position.isNull())
        control.MoveTo(position.x(), position.y());
}

// Creates a control with a value and a state icon.
template <typename ControlClass>
std::unique_ptr<ControlClass> MakeValueControl(Element element, IApplicationView& view, CUIController& controller)
{
    return std::make_unique<ControlClass>(Factory::ReadControlId(element), view, &controller,
                                          Factory::IsIconTooltipEnabled(element));
}
// Creates a control without a state icon, for example a button.
template <typename ControlClass>
std::unique_ptr<ControlClass> MakeSimpleControl(Element element, IApplicationView& view, CUIController& controller)
{
    return std::make_unique<ControlClass>(Factory::ReadControlId(element), view, &controller);
}

template <typename TextControl>
Control CreateTextControl(Element element, IApplicationView& view, CUIController& controller)
{
    auto control = MakeValueControl<TextControl>(element, view, controller);
    SetSize(*control, element, 0);
    SetLabelLines(*control, element);
    control->CreateControl();
    control->SetEditStateFixed(!Factory::ReadEnabled(element));
    SetLabelAndPosition(*control, element);
    control->SetUnit(Factory::ReadUnit(element));
    if (const int length = Factory::ReadStringLength(element); length > 0) control->SetMaxLength(length);
    control->SetGroupType(Factory::ReadGroupType(element));
    control->SetValidator(controller.GetValidatorFactory().CreateValidator(element));
    return control;
}

Control CreateButton(Element element, IApplicationView& view, CUIController& controller)
{
    auto control = MakeSimpleControl<CFdtButtonControl>(element, view, controller);
    control->CreateControl();
    SetLabelAndPosition(*control, element);
    control->UpdateFromXml(element);
    control->SetGroupType(Factory::ReadGroupType(element));
    return control;
}

Control CreateCaption(Element element, IApplicationView& view, CUIController& controller)
{
    auto control = MakeSimpleControl<CFdtCaptionControl>(element, view, controller);
    SetSize(*control, element, 1);
    control->CreateControl();
    SetLabelAndPosition(*control, element);
    return control;
}

Control CreateStaticText(Element element, IApplicationView& view, CUIController& controller)
{
    auto control = MakeSimpleControl<CFdtStaticTextControl>(element, view, controller);
    SetSize(*control, element, 1);
    SetLabelLines(*control, element);
    control->CreateControl();
    SetLabelAndPosition(*control, element);
    control->SetGroupType(Factory::ReadGroupType(element));
    return control;
}

Control CreateImage(Element element, IApplicationView& view, CUIController& controller)
{
    auto control = MakeSimpleControl<CFdtImageControl>(element, view, controller);
    control->SetImagePath(Factory::ReadImagePath(element));
    control->SetResourceId(Factory::ReadResourceId(element));
    control->SetImageSize(Factory::ReadImageSize(element));
    control->SetActionId(Factory::ReadActionId(element));
    control->CreateControl();
    if (!control->HasImage()) return nullptr;
    if (const QPoint position = Factory::ReadLocation(element); !position.isNull())
        control->MoveTo(position.x(), position.y());
    control->SetGroupType(Factory::ReadGroupType(element));
    return control;
}

Control CreateDropDownList(Element element, IApplicationView& view, CUIController& controller)
{
    auto control = MakeValueControl<CFdtComboBoxControl>(element, view, controller);
    SetSize(*control, element, 1);
    SetLabelLines(*control, element);
    control->CreateControl();
    control->SetEditStateFixed(!Factory::ReadEnabled(element));
    SetLabelAndPosition(*control, element);
    control->SetUnit(Factory::ReadUnit(element));
    control->SetChoices(Factory::ReadChoices(element));
    control->SetGroupType(Factory::ReadGroupType(element));
    return control;
}

template <typename BitControl, auto ReadBits>
Control CreateCheckBoxes(Element element, IApplicationView& view, CUIController& controller)
{
    auto control = MakeValueControl<BitControl>(element, view, controller);
    SetLabelLines(*control, element);
    control->SetBits(ReadBits(element));
    control->CreateControl();
    control->SetEditStateFixed(!Factory::ReadEnabled(element));
    SetLabelAndPosition(*control, element);
    control->SetValidator(controller.GetValidatorFactory().CreateValidator(element));
    control->SetGroupType(Factory::ReadGroupType(element));
    return control;
}

Control CreateRadioButtons(Element element, IApplicationView& view, CUIController& controller)
{
    auto control = MakeValueControl<CFdtOptionControl>(element, view, controller);
    SetLabelLines(*control, element);
    control->SetChoices(Factory::ReadChoices(element));
    control->CreateControl();
    SetLabelAndPosition(*control, element);
    control->SetEditStateFixed(!Factory::ReadEnabled(element));
    control->SetGroupType(Factory::ReadGroupType(element));
    return control;
}

Control CreateAddressControl(Element element, IApplicationView& view, CUIController& controller)
{
    auto control = MakeValueControl<CFdtIPAddressControl>(element, view, controller);
    control->CreateControl();
    SetLabelAndPosition(*control, element);
    control->SetEditStateFixed(!Factory::ReadEnabled(element));
    control->SetGroupType(Factory::ReadGroupType(element));
    control->UpdateFromXml(element); // Sets the initial value.
    return control;
}

struct ControlType
{
    const char16_t* element;
    Control (*create)(Element element, IApplicationView& view, CUIController& controller);

    // True if this control is supported only when LayoutOptions::supportsTabsAndRadioButtons is set.
    bool needsRadioButtonSupport = false;
};
constexpr ControlType c_controlTypes[] = {
    {u"FdtTextControl", CreateTextControl<CFdtTextControl>},
    {u"FdtPackedAsciiControl", CreateTextControl<CFdtPackedAsciiControl>},
    {u"FdtButtonControl", CreateButton},
    {u"FdtComboBoxControl", CreateDropDownList},
    {u"FdtImageControl", CreateImage},
    {u"FdtBitEnumControl", CreateCheckBoxes<CFdtBitEnumControl, Factory::ReadBits>},
    {u"FdtBitEnumeratedControl", CreateCheckBoxes<CFdtBitEnumeratedControl, Factory::ReadBitEnumerators>},
    {u"FdtCaptionControl", CreateCaption},
    {u"FdtStaticTextControl", CreateStaticText},
    {u"FdtOptionControl", CreateRadioButtons, true},
    {u"FdtIPAddressControl", CreateAddressControl, true},
};

} // namespace

void CFdtControlFactory::SetCustomFactory(ICustomFdtControlFactory* factory)
{
    if (factory) m_customFactory = factory;
}

std::unique_ptr<CFdtControlBase> CFdtControlFactory::CreateControl(const XmlNode& element, IApplicationView& view,
                                                                   CUIController& controller)
{
    if (!element || element.Kind() != XmlNode::Type::Element) return nullptr;
    for (const ControlType& type : c_controlTypes)
        if (element.Name() == type.element &&
            (!type.needsRadioButtonSupport || controller.GetLayoutOptions().supportsTabsAndRadioButtons))
            return type.create(element, view, controller);
    return m_customFactory ? m_customFactory->CreateControl(element, view, controller) : nullptr;
}

int CFdtControlFactory::ReadControlId(Element element)
{
    const int id = ReadNumberLeniently(element, u"./@controlId", u"0");
    return id != 0 ? id : NextControlId();
}

int CFdtControlFactory::NextControlId()
{
    static int s_next = 20000;
    return s_next++;
}

bool CFdtControlFactory::ReadEnabled(Element element)
{
    return CGlobalUtilities::GetNodeValue(element, u"./@enabled", u"1") == u"1";
}
Text CFdtControlFactory::ReadLabel(Element element) { return ReadText(element, u"./@label"); }
Text CFdtControlFactory::ReadUnit(Element element) { return ReadText(element, u"./@unit"); }
Text CFdtControlFactory::ReadTag(Element element) { return ReadText(element, u"./@tag"); }
QPoint CFdtControlFactory::ReadLocation(Element element)
{
    return {ReadNumberLeniently(element, u".//Location/@x", u"0"),
            ReadNumberLeniently(element, u".//Location/@y", u"0")};
}
int CFdtControlFactory::ReadControlWidth(Element element)
{
    return ReadNumberStrictly(element, u"./OverwriteSize/@controlWidth", u"-1");
}
int CFdtControlFactory::ReadControlHeight(Element element)
{
    return ReadNumberStrictly(element, u"./OverwriteSize/@controlHeight", u"-1");
}
int CFdtControlFactory::ReadLabelLines(Element element)
{
    return ReadNumberStrictly(element, u"./OverwriteLabelLines/@labelLines", u"1");
}
int CFdtControlFactory::ReadStringLength(Element element)
{
    return ReadNumberStrictly(element, u"./@stringLength", u"-1");
}
int CFdtControlFactory::ReadGroupType(Element element) { return ReadNumberStrictly(element, u"./@groupType", u"0"); }

CChoiceCollection CFdtControlFactory::ReadChoices(Element element)
{
    CChoiceCollection choices;
    for (const XmlNode& choice : element.Select(u".//Choice"))
        choices.AddChoice(CChoice(ReadText(choice, u"./@caption"), ReadText(choice, u"./@tag")));
    return choices;
}
CBitCollection CFdtControlFactory::ReadBits(Element element)
{
    CBitCollection bits;
    for (const XmlNode& bit : element.Select(u".//Bit"))
        bits.Add({ReadLabel(bit), ReadNumberLeniently(bit, u"./@value", u"0")});
    return bits;
}
CBitEnumeratorCollection CFdtControlFactory::ReadBitEnumerators(Element element)
{
    CBitEnumeratorCollection enumerators;
    for (const XmlNode& each : element.Select(u".//BitEnumerator"))
        enumerators.Add({ReadLabel(each), ReadText(each, u"./@tooltip"),
                         static_cast<std::uint32_t>(ReadNumberLeniently(each, u"./@value", u"0"))});
    return enumerators;
}

Text CFdtControlFactory::ReadImagePath(Element element) { return ReadText(element, u"./@imagePath"); }
int CFdtControlFactory::ReadResourceId(Element element) { return ReadNumberLeniently(element, u"./@resourceId", u"0"); }
QSize CFdtControlFactory::ReadImageSize(Element element)
{
    return {ReadNumberLeniently(element, u"./@width", u"0"), ReadNumberLeniently(element, u"./@height", u"0")};
}
int CFdtControlFactory::ReadActionId(Element element) { return ReadNumberLeniently(element, u"./@actionId", u"-1"); }

bool CFdtControlFactory::IsIconTooltipEnabled(Element element)
{
    return CGlobalUtilities::GetNodeValue(element, u"//ApplicationArea/@enableIconTooltip", u"0") == u"1";
}
