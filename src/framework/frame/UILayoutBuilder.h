// Builds the XML description of a user interface, such as a view with a text field:
//
//     CUILayoutBuilder layout(XmlDocument::CreateEmpty());
//     layout.AddGenericView(1, UILayoutManager::SingleColumn, false, 0);
//     layout.AddTextControl(7, u"tag", u"Label", 0);
//     layout.SetOverwriteSize(400, 0); // Sets the width of the text control.
#pragma once

#include "platform/Xml.h"

#include <cstdint>

enum class UILayoutManager : std::int32_t
{
    SingleColumn,
    KeepPositions // Leaves the controls at their positions.
};

enum class UIValidatorType : std::int32_t
{
    IntegerRange,
    DoubleRange
};

class CUILayoutBuilder
{
public:
    explicit CUILayoutBuilder(XmlDocument document);

    // Set `helpContext` to 0 for a view without help.
    XmlNode AddGenericView(std::uint32_t viewId, UILayoutManager layout, bool autoSizeLabels,
                           std::uint32_t helpContext);

    // These functions add a control to the view from the last AddGenericView() or SetCurrentView() call.
    XmlNode AddStaticTextControl(std::uint32_t controlId, std::u16string_view tag, std::u16string_view label);
    XmlNode AddTextControl(std::uint32_t controlId, std::u16string_view tag, std::u16string_view label,
                           std::int32_t maximumLength); // 0 means unlimited.
    XmlNode AddButtonControl(std::uint32_t controlId, std::u16string_view tag, std::u16string_view label);
    XmlNode AddCaptionControl(std::uint32_t controlId, std::u16string_view label);

    // Resizes the control that was last added or selected with SetCurrentControl(). 0 means the default size.
    void SetOverwriteSize(std::int32_t width, std::int32_t height);

    // By default, a single-column layout puts each control on its own row. Adjacent controls whose group types are not
    // 0 share a row, even if their group types differ.
    bool SetGroupType(std::int32_t groupType);

    Text GetXML() const { return m_document.ToXml(); }

    void SetCurrentView(XmlNode view) { m_currentView = std::move(view); }
    void SetCurrentControl(XmlNode control) { m_currentControl = std::move(control); }

    // Despite their names, AddChoiceCollection() and AddBitEnumeratorList() add a single choice or bit per call.
    static void AddValidator(const XmlNode& control, UIValidatorType type, std::u16string_view minimum,
                             std::u16string_view maximum);
    static void AddChoiceCollection(const XmlNode& control, std::u16string_view choiceCaption,
                                    std::u16string_view choiceTag);
    static void AddBitEnumeratorList(const XmlNode& control, std::u16string_view bitLabel, std::uint32_t bitValue,
                                     std::u16string_view bitTooltip, std::u16string_view bitStatus);

private:
    XmlNode AddControl(std::u16string_view element, std::uint32_t controlId, std::u16string_view label);

    XmlDocument m_document;
    XmlNode m_layoutDescription;
    XmlNode m_applicationArea;
    XmlNode m_currentView;
    XmlNode m_currentControl;
};
