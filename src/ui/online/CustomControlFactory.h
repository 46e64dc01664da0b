// Creates the number fields, date fields and colored headings of the online user interface.
#pragma once

#include "ui/framework/views/ICustomFdtControlFactory.h"

class CCustomControlFactory final : public ICustomFdtControlFactory
{
public:
    std::unique_ptr<CFdtControlBase> CreateControl(const XmlNode& element, IApplicationView& view,
                                                   CUIController& controller) override;
};
