// Creates parameter controls from the elements of a layout description. Each CUIController owns one factory.
#pragma once

#include "ui/framework/controls/BitCollection.h"
#include "ui/framework/controls/ChoiceCollection.h"
#include "ui/framework/views/ICustomFdtControlFactory.h"

#include <QPoint>
#include <QSize>

class CFdtControlFactory
{
public:
    // Sets the factory for the elements that this class does not know. Ignores null.
    void SetCustomFactory(ICustomFdtControlFactory* factory);

    // Returns null if neither this class nor the custom factory knows the element, or if an image cannot be loaded.
    // Throws an exception if the element contains an invalid number.
    std::unique_ptr<CFdtControlBase> CreateControl(const XmlNode& element, IApplicationView& view,
                                                   CUIController& controller);

    // These functions read the attributes of an element. If an attribute is missing, they return its default value.
    static int ReadControlId(const XmlNode& element); // Returns NextControlId() if the id is missing or 0.
    static int NextControlId();                       // Starts at 20000. Never returns the same id twice.
    static bool ReadEnabled(const XmlNode& element);
    static Text ReadLabel(const XmlNode& element);
    static Text ReadUnit(const XmlNode& element);
    static Text ReadTag(const XmlNode& element);
    static QPoint ReadLocation(const XmlNode& element);
    static int ReadControlWidth(const XmlNode& element);  // -1 means the default width for this type of control.
    static int ReadControlHeight(const XmlNode& element); // -1 means the default height.
    static int ReadLabelLines(const XmlNode& element);
    static int ReadStringLength(const XmlNode& element); // -1 if the length is not limited.
    static int ReadGroupType(const XmlNode& element);
    static CChoiceCollection ReadChoices(const XmlNode& element);
    static CBitCollection ReadBits(const XmlNode& element);
    static CBitEnumeratorCollection ReadBitEnumerators(const XmlNode& element);
    static Text ReadImagePath(const XmlNode& element);
    static int ReadResourceId(const XmlNode& element);
    static QSize ReadImageSize(const XmlNode& element);
    static int ReadActionId(const XmlNode& element);
    static bool IsIconTooltipEnabled(const XmlNode& element); // The layout has one setting for all controls.

private:
    ICustomFdtControlFactory* m_customFactory = nullptr;
};
