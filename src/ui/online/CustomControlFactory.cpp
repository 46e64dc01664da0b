#include "ui/online/CustomControlFactory.h"

#include "ui/framework/UIController.h"
#include "ui/framework/controls/ValidatorFactory.h"
#include "ui/framework/views/FdtControlFactory.h"
#include "ui/online/FdtNumericControl.h"

using Factory = CFdtControlFactory;

// Its place and size are a matter of the view alone.
static std::unique_ptr<CFdtControlBase> CreateNumber(const XmlNode& element, IApplicationView& view,
                                                     CUIController& controller)
{
    auto control = std::make_unique<CFdtNumericControl>(Factory::ReadControlId(element), view, &controller,
                                                        Factory::IsIconTooltipEnabled(element));
    control->CreateControl();
    control->SetLabel(Factory::ReadLabel(element));
    control->SetTag(Factory::ReadTag(element));
    control->SetEditFormat(element.AttributeValue(u"editFormat").value_or(Text()));
    control->SetEditStateFixed(!Factory::ReadEnabled(element));
    control->SetValidator(controller.GetValidatorFactory().CreateValidator(element));
    return control;
}

std::unique_ptr<CFdtControlBase> CCustomControlFactory::CreateControl(const XmlNode& element, IApplicationView& view,
                                                                      CUIController& controller)
{
    if (!element || element.Kind() != XmlNode::Type::Element) return nullptr;
    if (element.Name() == u"FdtNumericControl") return CreateNumber(element, view, controller);
    return nullptr;
}
