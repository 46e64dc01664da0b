// Makes the parameter control that an element of a layout description describes. Each controller has one of its own.
#pragma once

#include "ui/framework/controls/BitCollection.h"
#include "ui/framework/controls/ChoiceCollection.h"
#include "ui/framework/views/ICustomFdtControlFactory.h"

#include <QPoint>
#include <QSize>

class CFdtControlFactory
{
public:
    void SetCustomFactory(ICustomFdtControlFactory* factory); // Null leaves the old one.

    // Null for an element that nobody knows. A number that cannot be read throws what the conversions throw.
    std::unique_ptr<CFdtControlBase> CreateControl(const XmlNode& element, IApplicationView& view,
                                                   CUIController& controller);

    // What the elements have in common, with the default of whatever is missing.
    static int ReadControlId(const XmlNode& element); // The next automatic one if it is missing or 0.
    static int NextControlId();                       // From 20000 on, through all layouts of the process.
    static bool ReadEnabled(const XmlNode& element);
    static Text ReadLabel(const XmlNode& element);
    static Text ReadUnit(const XmlNode& element);
    static Text ReadTag(const XmlNode& element);
    static QPoint ReadLocation(const XmlNode& element);
    static int ReadControlWidth(const XmlNode& element); // -1: as its kind has it. The same for the height.
    static int ReadControlHeight(const XmlNode& element);
    static int ReadLabelLines(const XmlNode& element);
    static int ReadStringLength(const XmlNode& element); // -1: any.
    static int ReadGroupType(const XmlNode& element);
    static CChoiceCollection ReadChoices(const XmlNode& element);
    static CBitCollection ReadBits(const XmlNode& element);
    static CBitEnumeratorCollection ReadBitEnumerators(const XmlNode& element);
    static Text ReadImagePath(const XmlNode& element);
    static int ReadResourceId(const XmlNode& element);
    static QSize ReadImageSize(const XmlNode& element);
    static int ReadActionId(const XmlNode& element);
    static bool IsIconTooltipEnabled(const XmlNode& element); // One setting for the whole layout.

private:
    ICustomFdtControlFactory* m_customFactory = nullptr;
};
