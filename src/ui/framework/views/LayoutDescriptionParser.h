// Creates the navigation entries and views that an XML layout description defines.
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

    // Ignores invalid XML, but throws an exception if a number is invalid.
    void Parse(std::u16string_view layout);

private:
    bool ParseNavigationArea(const XmlDocument& layout); // Returns false if `layout` has no navigation entries.
    void AddNavigationEntry(NavigationEntry* parent, const XmlNode& element);
    void ParseApplicationArea(const XmlDocument& layout);
    IApplicationView* CreateGenericView(const XmlNode& element);
    IApplicationView* CreateTabbedContainer(const XmlNode& element);
    void BuildView(CApplicationViewBase& view, const XmlNode& element, int defaultLabelWidth);

    CUIController& m_controller;
    CNavigationArea& m_navigation;
    const CTextProvider* const m_texts;
};
