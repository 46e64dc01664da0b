// Applications implement this interface to support additional types of controls in their layout descriptions.
#pragma once

#include "platform/Xml.h"

#include <memory>

class CFdtControlBase;
class CUIController;
class IApplicationView;

class ICustomFdtControlFactory
{
public:
    // Creates a control that CFdtControlFactory does not support. Returns null if the element is unknown.
    virtual std::unique_ptr<CFdtControlBase> CreateControl(const XmlNode& element, IApplicationView& view,
                                                           CUIController& controller) = 0;

protected:
    ~ICustomFdtControlFactory() = default;
};
