// Through it an application adds kinds of controls of its own to those of CFdtControlFactory.
#pragma once

#include "platform/Xml.h"

#include <memory>

class CFdtControlBase;
class CUIController;
class IApplicationView;

class ICustomFdtControlFactory
{
public:
    // Null for an element that it does not know, either.
    virtual std::unique_ptr<CFdtControlBase> CreateControl(const XmlNode& element, IApplicationView& view,
                                                           CUIController& controller) = 0;

protected:
    ~ICustomFdtControlFactory() = default;
};
