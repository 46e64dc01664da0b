/*
 * Builds a control from a layout element, chosen by the element's name. CreateControl() passes the
 * element to one of three builders, which reads the attributes, sets up the control and hands its
 * ownership to the caller. Anything else gives null.
 */
#include "ui/online/CustomControlFactory.h"

#include "ui/framework/UIController.h"
#include "ui/framework/controls/ValidatorFactory.h"
#include "ui/framework/views/FdtControlFactory.h"
#include "ui/online/FdtDatePickerControl.h"
#include "ui/online/FdtNumericControl.h"
#include "ui/online/FdtStaticControl.h"

using Factory = CFdtControlFactory;
using Control = std::unique_ptr<CFdtControlBase>;

static void SetPosition(CFdtControlBase& control, const XmlNode& element)
{
    // QPoint::isNull() is true only if both coordinates are 0, so (0, 15) moves the control but
    // (0, 0) does not.
    if (const QPoint place = Factory::ReadLocation(element); !place.isNull()) control.MoveTo(place.x(), place.y());
}

static Control CreateHeading(const XmlNode& element, IApplicationView& view, CUIController& controller)
{
    auto control = std::make_unique<CFdtStaticControl>(Factory::ReadControlId(element), view, &controller);
    control->CreateControl();
    control->SetLabel(Factory::ReadLabel(element));
    // A heading uses its label as its tag too, while the other builders read a separate tag from
    // the element.
    control->SetTag(Factory::ReadLabel(element));
    SetPosition(*control, element);
    return control;
}

static Control CreateDate(const XmlNode& element, IApplicationView& view, CUIController& controller)
{
    auto control = std::make_unique<CFdtDatePickerControl>(Factory::ReadControlId(element), view, &controller,
                                                           Factory::IsIconTooltipEnabled(element));
    // The size is set before CreateControl() builds the row. A width or height of 0 or less keeps
    // the default from the constructor, which is 150 by 28.
    if (const int width = Factory::ReadControlWidth(element); width > 0) control->SetControlWidth(width);
    if (const int height = Factory::ReadControlHeight(element); height > 0) control->SetControlHeight(height);
    // This creates the field that SetInputEnabled() dereferences, so it must come before anything
    // that locks or unlocks the control.
    control->CreateControl();
    control->SetLabel(Factory::ReadLabel(element));
    control->SetTag(Factory::ReadTag(element));
    control->SetEditStateFixed(!Factory::ReadEnabled(element));
    SetPosition(*control, element);
    return control;
}

// The view arranges numeric controls itself, so the position and size in the layout are not used.
static Control CreateNumber(const XmlNode& element, IApplicationView& view, CUIController& controller)
{
    auto control = std::make_unique<CFdtNumericControl>(Factory::ReadControlId(element), view, &controller,
                                                        Factory::IsIconTooltipEnabled(element));
    control->CreateControl();
    control->SetLabel(Factory::ReadLabel(element));
    control->SetTag(Factory::ReadTag(element));
    control->SetEditFormat(element.AttributeValue(u"editFormat").value_or(Text()));
    control->SetEditStateFixed(!Factory::ReadEnabled(element));
    // Numeric controls get their validator here, from the layout element. The date control instead
    // creates its own in UpdateFromXml().
    control->SetValidator(controller.GetValidatorFactory().CreateValidator(element));
    return control;
}

std::unique_ptr<CFdtControlBase> CCustomControlFactory::CreateControl(const XmlNode& element, IApplicationView& view,
                                                                      CUIController& controller)
{
    // The null test comes first because Kind() needs a node. Nodes that are not elements give null
    // as well.
    if (!element || element.Kind() != XmlNode::Type::Element) return nullptr;
    if (element.Name() == u"FdtStaticControl") return CreateHeading(element, view, controller);
    if (element.Name() == u"FdtDatePickerControl") return CreateDate(element, view, controller);
    if (element.Name() == u"FdtNumericControl") return CreateNumber(element, view, controller);
    return nullptr;
}
