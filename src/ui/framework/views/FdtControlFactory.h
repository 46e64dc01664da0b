// Creates the controls of a view from the XML elements of a layout description.
#pragma once

#include "ui/framework/controls/BitCollection.h"
#include "ui/framework/controls/ChoiceCollection.h"
#include "ui/framework/views/ICustomFdtControlFactory.h"

#include <QPoint>
#include <QSize>

class CFdtControlFactory
{
public:
    // Sets the factory for elements that this class does not support. Passing null keeps the current factory.
    void SetCustomFactory(ICustomFdtControlFactory* factory);

    // Returns null for an unsupported element, or for an image that cannot be loaded. Throws an exception if the
    // element contains an invalid number.
    std::unique_ptr<CFdtControlBase> CreateControl(const XmlNode& element, IApplicationView& view,
                                                   CUIController& controller);

    // These functions read the properties of a control, and return a default value if a property is missing.
    static int ReadControlId(const XmlNode& element); // If the id is missing or 0, returns NextControlId().
    // Returns a new id for a control that has none in the layout description. The ids start at 20000, above those used
    // in layout descriptions.
    static int NextControlId();
    static bool ReadEnabled(const XmlNode& element);
    static Text ReadLabel(const XmlNode& element);
    static Text ReadUnit(const XmlNode& element);
    static Text ReadTag(const XmlNode& element);
    static QPoint ReadLocation(const XmlNode& element);
    // These two functions return -1 if the size is missing. The control then uses the default size of its type.
    static int ReadControlWidth(const XmlNode& element);
    static int ReadControlHeight(const XmlNode& element);
    static int ReadLabelLines(const XmlNode& element);
    static int ReadStringLength(const XmlNode& element); // -1 means no limit.
    static int ReadGroupType(const XmlNode& element);
    static CChoiceCollection ReadChoices(const XmlNode& element);
    static CBitCollection ReadBits(const XmlNode& element);
    static CBitEnumeratorCollection ReadBitEnumerators(const XmlNode& element);
    static Text ReadImagePath(const XmlNode& element);
    static int ReadResourceId(const XmlNode& element);
    static QSize ReadImageSize(const XmlNode& element);
    static int ReadActionId(const XmlNode& element);
    // Returns true if the layout description asks for tooltips on state icons.
    static bool IsIconTooltipEnabled(const XmlNode& element);

private:
    ICustomFdtControlFactory* m_customFactory = nullptr;
};
