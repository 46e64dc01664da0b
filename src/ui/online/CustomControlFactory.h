// Creates the controls that exist only in the online user interface: number fields, date fields and headings on a
// colored bar.
#pragma once

#include "ui/framework/views/ICustomFdtControlFactory.h"

class CCustomControlFactory final : public ICustomFdtControlFactory
{
public:
    std::unique_ptr<CFdtControlBase> CreateControl(const XmlNode& element, IApplicationView& view,
                                                   CUIController& controller) override;
};
