// Creates layout descriptions, from which the user interfaces create their widgets. A description consists of views,
// and each view contains controls. This example creates a view with a text field:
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
    SingleColumn, // Also used for unknown values.
    Dummy         // Does not move the controls.
};

enum class UIValidatorType : std::int32_t
{
    NumericRange, // Also used for unknown values.
    NumericRangeDouble
};

class CUILayoutBuilder
{
public:
    explicit CUILayoutBuilder(XmlDocument document);

    // If `helpContext` is 0, the view has no help.
    XmlNode AddGenericView(std::uint32_t viewId, UILayoutManager layout, bool autoSizeLabels,
                           std::uint32_t helpContext);

    // These functions add a control to the current view, which is the view that was added last or set with
    // SetCurrentView. They throw ComError(E_POINTER) if there is no view.
    XmlNode AddStaticTextControl(std::uint32_t controlId, std::u16string_view tag, std::u16string_view label);
    XmlNode AddTextControl(std::uint32_t controlId, std::u16string_view tag, std::u16string_view label,
                           std::int32_t stringLength); // 0 means unlimited.
    XmlNode AddButtonControl(std::uint32_t controlId, std::u16string_view tag, std::u16string_view label);
    XmlNode AddCaptionControl(std::uint32_t controlId, std::u16string_view label);

    // SetOverwriteSize and SetGroupType change the current control, which is the control that was added last or set
    // with SetCurrentControl. The control does not have to be in the current view.
    void SetOverwriteSize(std::int32_t width, std::int32_t height); // 0 means the default width or height.

    // In a single-column layout, consecutive controls are placed side by side if their group types are not 0. Returns
    // false if there is no current control.
    bool SetGroupType(std::int32_t groupType);

    Text GetXML() const { return m_document.ToXml(); }

    void SetCurrentView(XmlNode view) { m_view = std::move(view); }
    void SetCurrentControl(XmlNode control) { m_control = std::move(control); }

    // These functions add details to any control element, even one that was not created by this class.
    static void AddValidator(const XmlNode& control, UIValidatorType type, std::u16string_view minimum,
                             std::u16string_view maximum);
    static void AddChoiceCollection(const XmlNode& control, std::u16string_view caption, std::u16string_view tag);
    static void AddBitEnumeratorList(const XmlNode& control, std::u16string_view label, std::uint32_t value,
                                     std::u16string_view tooltip, std::u16string_view status);

private:
    XmlNode AddControl(std::u16string_view element, std::uint32_t controlId, std::u16string_view label);

    XmlDocument m_document;
    XmlNode m_layout; // The <UILayoutDescription> element.
    XmlNode m_area;   // The <ApplicationArea> element.
    XmlNode m_view;
    XmlNode m_control;
};
