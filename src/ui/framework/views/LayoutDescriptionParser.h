// Makes the entries of the navigation and the views of a layout description. What it makes belongs to the navigation
// and to the controller.
#pragma once

#include "platform/Xml.h"

class CApplicationViewBase;
class CNavigationArea;
class CTextProvider;
class CUIController;
class IApplicationView;
struct NavigationEntry;

class CLayoutDescriptionParser
{
public:
    CLayoutDescriptionParser(CUIController& controller, CNavigationArea& navigation, const CTextProvider* texts)
        : m_controller(controller),
          m_navigation(navigation),
          m_texts(texts)
    {
    }

    // A text that cannot be read changes nothing. Throws what the conversions throw for a wrong number in it.
    void Parse(std::u16string_view layout);

private:
    bool ParseNavigationArea(const XmlDocument& layout); // False if it has no entries: the old ones stay.
    void AddNavigationEntry(NavigationEntry* parent, const XmlNode& element);
    void ParseApplicationArea(const XmlDocument& layout);
    IApplicationView* CreateGenericView(const XmlNode& element);
    IApplicationView* CreateTabbedContainer(const XmlNode& element);
    void BuildView(CApplicationViewBase& view, const XmlNode& element, int labelWidth);

    CUIController& m_controller;
    CNavigationArea& m_navigation;
    const CTextProvider* const m_texts;
};
