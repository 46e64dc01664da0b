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
    // Sets a factory for elements that this class does not support. Has no effect if `factory` is null.
    void SetCustomFactory(ICustomFdtControlFactory* factory);

    // Returns null if the element is not supported or an image cannot be loaded. Throws an exception if the element
    // contains an invalid number.
    std::unique_ptr<CFdtControlBase> CreateControl(const XmlNode& element, IApplicationView& view,
                                                   CUIController& controller);

    // These functions read the properties of a control, and return a default value if a property is missing.
    static int ReadControlId(const XmlNode& element); // If the id is missing or 0, returns NextControlId().
    // Returns an unused id for a control without an id. Starts at 20000, because layout descriptions use lower ids.
    static int NextControlId();
    static bool ReadEnabled(const XmlNode& element);
    static Text ReadLabel(const XmlNode& element);
    static Text ReadUnit(const XmlNode& element);
    static Text ReadTag(const XmlNode& element);
    static QPoint ReadLocation(const XmlNode& element);
    static int ReadControlWidth(const XmlNode& element);  // -1 means the default width of this type of control.
    static int ReadControlHeight(const XmlNode& element); // -1 means the default height.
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
    static bool IsIconTooltipEnabled(const XmlNode& element); // True if state icons in this layout have tooltips.

private:
    ICustomFdtControlFactory* m_customFactory = nullptr;
};
