// The base class of all controls in a view. Most controls show one parameter in a row, which consists of a label, a
// state icon, an input widget (such as a text field or a list) and a unit. The control itself is the row, and the parts
// are its child widgets.
//
// Derived classes create their row in CreateControl. In UpdateFromXml, they apply new data and then call UpdateState.
// They call FireSetEvent to send a value that the user has entered.
#pragma once

#include "platform/Xml.h"
#include "ui/framework/UIEvents.h"
#include "ui/framework/views/ILayoutItem.h"

#include <QTimer>
#include <QWidget>

class CUIController;
class IApplicationView;
class QLabel;

class CFdtControlBase : public QWidget, public ILayoutItem
{
public:
    // In order of increasing severity. The state of a view is the highest state of its controls.
    enum State : int
    {
        Normal,
        Modified,
        SemanticError,
        ReadPeriodically,
        NotAvailable
    };

    // Returns the width in pixels that the label column needs to show this label on one line.
    static int GetLabelWidth(const QWidget& view, std::u16string_view label);

    // The factory must set the sizes and the label lines first, then call CreateControl, and then the other functions.
    void SetControlWidth(int pixels) { m_controlWidth = pixels; } // The width of the input widget, not of the row.
    void SetControlHeight(int pixels) { m_controlHeight = pixels; }
    void SetLabelLines(int lines);
    virtual void CreateControl() = 0;
    virtual void SetLabel(std::u16string_view text);
    void SetUnit(std::u16string_view text);
    void SetTag(std::u16string_view tag) { m_tag = tag; }
    void SetEditStateFixed(bool fixed); // If true, the control is locked, and later data cannot unlock it.

    virtual Text GetTypeName() const = 0; // The name of the XML element for this type of control.
    int GetControlId() const { return m_controlId; }
    const Text& GetTag() const { return m_tag; }
    void SetViewId(int id) { m_viewId = id; }
    int GetState() const { return m_state; }

    virtual void UpdateFromXml(const XmlNode&) {} // Applies the ControlData element of this control.
    void UpdateEditState();                       // Must be called when the result of IsEditable may have changed.
    virtual bool IsEditable() const;

    // Returns true if the focus widget of the window is in this row, even while another window or a menu is active.
    bool ContainsFocusWidget() const;

    static bool IsPrintableKey(const QKeyEvent& event); // False for shortcuts such as Ctrl+C.

    QSize GetSize() const override { return size(); }
    QPoint GetPosition() const override { return pos(); }
    void MoveTo(int x, int y) override { move(x, y); }

protected:
    // If `controller` is null, the control is locked and fires no events. If the control has an error, the tooltip of
    // the icon describes it. If `hasStateToolTips` is true, the tooltip also explains the states Modified,
    // ReadPeriodically and NotAvailable.
    CFdtControlBase(int controlId, IApplicationView& view, CUIController* controller, bool hasStateToolTips);

    // Creates the label, the icon and the unit, and places them and `input` according to the sizes below. Takes
    // ownership of `input`.
    void CreateRow(QWidget* input);
    void ResizeInput(QSize size); // For an input whose content does not fit into the default size.
    virtual void SetInputEnabled(bool) {}

    // Derived classes call these functions in UpdateFromXml. Each function applies one attribute. If the attribute is
    // missing, the function applies the default: the control is available, enabled and visible, is neither modified nor
    // refreshing, and has no semantic error. If the tooltip, unit or label is missing, the current one is kept.
    void UpdateAvailableFromXml(const XmlNode& element);
    void UpdateSemanticErrorFromXml(const XmlNode& element, std::u16string_view attribute = u"semanticError");
    void UpdateTooltipFromXml(const XmlNode& element, QWidget* part);
    void UpdateUnitFromXml(const XmlNode& element);
    void UpdateLabelFromXml(const XmlNode& element);
    void UpdateRefreshingFromXml(const XmlNode& element);
    void UpdateModifiedFromXml(const XmlNode& element);
    void UpdateEnabledFromXml(const XmlNode& element); // Throws if the attribute is not a boolean.
    void UpdateVisibleFromXml(const XmlNode& element); // Throws if the attribute is not a boolean.

    void SetSemanticError(std::u16string_view text);
    bool HasSemanticError() const { return m_hasSemanticError; }
    const Text& GetSemanticErrorText() const { return m_semanticErrorText; }
    void ClearSemanticError();
    void SetModified(bool modified) { m_isModified = modified; }
    void SetAvailable(bool available) { m_isAvailable = available; }
    bool IsAvailable() const { return m_isAvailable; }
    void SetRefreshing(bool refreshing) { m_isRefreshing = refreshing; }

    // Determines the state, updates the icon and its tooltip, and notifies the view if the state has changed. Derived
    // classes can override Validate and IsModified to influence the state.
    void UpdateState();
    virtual bool Validate() { return true; }
    virtual Text GetValidationMessage() const { return {}; } // The error message from the last call to Validate.
    virtual bool IsModified() const { return m_isModified; }
    Text GetStateToolTip(int state) const;

    // Sends the event to the controller. If the edit model reports an error in the event, the control shows the error.
    // When this function returns, the view may have been removed, but the control is not deleted before Qt has handled
    // the current event.
    void FireSetEvent(CUIEventBase& event);

    IApplicationView& GetView() const { return m_view; }
    CUIController* GetUIController() const { return m_controller; }
    int GetViewId() const { return m_viewId; }
    QLabel* GetLabelPart() const { return m_label; } // Null before CreateRow.

    int GetTextHeight(std::u16string_view text) const;
    int GetTextWidth(std::u16string_view text) const;

    // Derived classes set this flag while they apply new data. Changes to the input widget are not sent during this
    // time, because they do not come from the user.
    bool m_areEventsBlocked = false;

    // The sizes of the parts of the row and the gaps between them, in pixels.
    int m_labelWidth;
    int m_labelHeight = 32;
    int m_labelGap = 0;
    int m_iconGap = 10;
    int m_controlWidth = 200;
    int m_controlHeight = 24;
    int m_unitGap = 10;
    int m_unitWidth = 50; // 0 if the control has no unit.
    int m_unitHeight = 24;

private:
    void keyPressEvent(QKeyEvent* event) override; // Receives the keys that the input widget has not handled.
    void UpdateRowGeometry();
    void UpdateAccessibleName(); // For screen readers.
    void SetStateIcon(int icon, std::u16string_view toolTip);

    IApplicationView& m_view;
    CUIController* const m_controller;
    const int m_controlId;
    int m_viewId = 0;
    Text m_tag;
    bool m_hasSemanticError = false;
    Text m_semanticErrorText;
    bool m_isModified = false;
    bool m_isAvailable = true;
    bool m_isRefreshing = false;
    bool m_isEnabled = true;
    bool m_isEditStateFixed = false;
    int m_labelLines = 1;
    int m_state = Normal;
    const bool m_hasStateToolTips;

    // Restarted by each key that the user types while the input is locked. The input stays locked until the timer has
    // expired.
    QTimer m_lockedTypingTimer;

    QLabel* m_label = nullptr;
    QLabel* m_icon = nullptr;
    QWidget* m_input = nullptr; // Null for controls that do not call CreateRow, such as buttons and pictures.
    QLabel* m_unit = nullptr;
};
