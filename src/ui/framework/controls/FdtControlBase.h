// The base class of all controls, such as text fields, check boxes and buttons.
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
    // Sorted from best to worst, because a view shows the worst state of all its controls.
    enum State : int
    {
        Normal,
        Modified,
        SemanticError, // The DTM or the user interface rejected the value.
        ReadPeriodically,
        NotAvailable
    };

    // Returns the width in pixels that `label` needs on one line.
    static int MeasureLabelWidth(const QWidget& view, std::u16string_view label);

    // CreateControl() uses these sizes, so set them first.
    void SetControlWidth(int pixels) { m_controlWidth = pixels; } // The width of the input widget, not of the row.
    void SetControlHeight(int pixels) { m_controlHeight = pixels; }
    void SetLabelLines(int lineCount);

    // Creates the widgets. Must be called before SetLabel(), SetUnit() and SetEditStateFixed().
    virtual void CreateControl() = 0;
    virtual void SetLabel(std::u16string_view text);
    void SetUnit(std::u16string_view text);
    void SetTag(std::u16string_view tag) { m_tag = tag; }

    // A permanently locked control is read-only, even if IsEditable() returns true.
    void SetEditStateFixed(bool lockPermanently);

    virtual Text GetTypeName() const = 0; // The name of the XML element that defines this type of control.
    int GetControlId() const { return m_controlId; }
    const Text& GetTag() const { return m_tag; }
    void SetViewId(int id) { m_viewId = id; }
    int GetState() const { return m_state; }

    // Applies a ControlData element, which contains the current value and state of the parameter.
    virtual void UpdateFromXml(const XmlNode&) {}

    // Call this when the result of IsEditable() may have changed.
    void UpdateEditState();
    virtual bool IsEditable() const;

    // Returns true if this control has focus, or will get it when the user returns to this window.
    bool ContainsFocusWidget() const;

    static bool IsPrintableKey(const QKeyEvent& event); // Returns false for shortcuts such as Ctrl+C.

    QSize GetSize() const override { return size(); }
    QPoint GetPosition() const override { return pos(); }
    void MoveTo(int x, int y) override { move(x, y); }

protected:
    // If `controller` is null, the control is read-only.
    CFdtControlBase(int controlId, IApplicationView& view, CUIController* controller, bool hasStateToolTips);

    // Arranges `input` in a row with a label, a state icon and a unit. Takes ownership of `input`.
    void CreateRow(QWidget* input);
    void ResizeInput(QSize size);
    virtual void SetInputEnabled(bool) {}

    // Each of these functions sets one property of the control from an attribute of `element`. If that attribute is
    // missing, the property is reset to its default, except for the tooltip, unit and label, which stay the same.
    void UpdateAvailableFromXml(const XmlNode& element);
    void UpdateSemanticErrorFromXml(const XmlNode& element, std::u16string_view attributeName = u"semanticError");
    void UpdateTooltipFromXml(const XmlNode& element, QWidget* child);
    void UpdateUnitFromXml(const XmlNode& element);
    void UpdateLabelFromXml(const XmlNode& element);
    void UpdateRefreshingFromXml(const XmlNode& element);
    void UpdateModifiedFromXml(const XmlNode& element);
    void UpdateEnabledFromXml(const XmlNode& element); // Throws an exception if the attribute is not a boolean.
    void UpdateVisibleFromXml(const XmlNode& element); // Throws an exception if the attribute is not a boolean.

    void SetSemanticError(std::u16string_view errorText);
    bool HasSemanticError() const { return m_hasSemanticError; }
    const Text& GetSemanticErrorText() const { return m_semanticErrorText; }
    void ClearSemanticError();
    void SetModified(bool modified) { m_isModified = modified; }
    void SetAvailable(bool isValueAvailable) { m_isValueAvailable = isValueAvailable; }
    bool IsAvailable() const { return m_isValueAvailable; }
    void SetRefreshing(bool isReadPeriodically) { m_isReadPeriodically = isReadPeriodically; }

    // Updates the state icon and the view's state. Call this after changing the control's state.
    void UpdateState();
    virtual bool Validate() { return true; }
    virtual Text GetValidationMessage() const { return {}; } // The error message from the last Validate() call.
    virtual bool IsModified() const { return m_isModified; }
    Text GetStateToolTip(int state) const;

    // Sends the user's input to the edit model. If the edit model rejects the input, shows an error.
    void SendValueEvent(CUIEventBase& event);

    IApplicationView& GetView() const { return m_view; }
    CUIController* GetUIController() const { return m_controller; }
    int GetViewId() const { return m_viewId; }
    QLabel* GetLabelWidget() const { return m_label; } // Null before CreateRow.

    int GetTextHeight(std::u16string_view text) const;
    int GetTextWidth(std::u16string_view text) const;

    // True while UpdateFromXml() changes the input widget, so that the changes are not sent as user input.
    bool m_areEventsBlocked = false;

    // The layout of the row, in pixels.
    int m_labelWidth;
    int m_labelHeight = 32;
    int m_gapBeforeIcon = 0;
    int m_gapBeforeInput = 10;
    int m_controlWidth = 200;
    int m_controlHeight = 24;
    int m_gapBeforeUnit = 10;
    int m_unitWidth = 50; // 0 if the control has no unit.
    int m_unitHeight = 24;

private:
    // Qt calls this function if the input widget does not handle a key, for example because the widget is locked.
    void keyPressEvent(QKeyEvent* event) override;
    void UpdateRowGeometry();
    void UpdateAccessibleName(); // Sets the name of the input for screen readers.
    void SetStateIcon(int iconId, std::u16string_view toolTip);

    IApplicationView& m_view;
    CUIController* const m_controller;
    const int m_controlId;
    int m_viewId = 0;
    Text m_tag;
    bool m_hasSemanticError = false;
    Text m_semanticErrorText;
    bool m_isModified = false;
    bool m_isValueAvailable = true;
    bool m_isReadPeriodically = false;
    bool m_isEnabled = true;
    bool m_isPermanentlyLocked = false;
    int m_labelLines = 1;
    int m_state = Normal;
    const bool m_hasStateToolTips; // If false, the state icon has a tooltip only for errors.

    // If the user presses keys in a locked field, this timer keeps the field locked until the user stops typing.
    // Otherwise, the field could be unlocked in the middle of a word, and would receive only the rest of the word.
    QTimer m_keepLockedTimer;

    QLabel* m_label = nullptr;
    QLabel* m_stateIcon = nullptr;

    // Null for controls that accept no value, such as buttons.
    QWidget* m_input = nullptr;
    QLabel* m_unitLabel = nullptr;
};
