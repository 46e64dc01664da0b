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

    // Returns null for an unsupported element or an unreadable image. Throws an exception if a number is invalid.
    std::unique_ptr<CFdtControlBase> CreateControl(const XmlNode& element, IApplicationView& view,
                                                   CUIController& controller);

    // These functions return a default value if the property is missing.
    static int ReadControlId(const XmlNode& element); // The default is a new id from NextControlId().
    static int NextControlId();                       // Starts at 20000. Layout descriptions use lower ids.
    static bool ReadEnabled(const XmlNode& element);
    static Text ReadLabel(const XmlNode& element);
    static Text ReadUnit(const XmlNode& element);
    static Text ReadTag(const XmlNode& element);
    static QPoint ReadLocation(const XmlNode& element);

    // The next two functions return -1 if the size is missing.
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
