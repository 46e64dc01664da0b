// Applications implement this interface to add their own types of controls to those of CFdtControlFactory.
#pragma once

#include "platform/Xml.h"

#include <memory>

class CFdtControlBase;
class CUIController;
class IApplicationView;

class ICustomFdtControlFactory
{
public:
    // Called for elements that CFdtControlFactory does not know. Returns null if this factory does not know the
    // element, either.
    virtual std::unique_ptr<CFdtControlBase> CreateControl(const XmlNode& element, IApplicationView& view,
                                                           CUIController& controller) = 0;

protected:
    ~ICustomFdtControlFactory() = default;
};
