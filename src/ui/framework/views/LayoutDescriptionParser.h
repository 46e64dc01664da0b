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

    // Creates the entries and views of `layout`. Ignores invalid XML, but throws an exception for invalid numbers.
    void Parse(std::u16string_view layout);

private:
    // Replaces the navigation entries. If `layout` has no entries, returns false and keeps the old entries.
    bool ParseNavigationArea(const XmlDocument& layout);
    void AddNavigationEntry(NavigationEntry* parent, const XmlNode& element);
    void ParseApplicationArea(const XmlDocument& layout);
    IApplicationView* CreateGenericView(const XmlNode& element);
    IApplicationView* CreateTabbedContainer(const XmlNode& element);
    void BuildView(CApplicationViewBase& view, const XmlNode& element, int defaultLabelWidth);

    CUIController& m_controller;
    CNavigationArea& m_navigation;
    const CTextProvider* const m_texts;
};
