// One parameter in a view: a row with its label, the icon of its state, the field, list or whatever it is entered in,
// and a unit. The row is one widget, and these are its children.
//
// A kind of control makes its row in CreateControl, applies the data that it knows in UpdateFromXml, with events
// blocked, and ends that with UpdateState. What the user enters it sends with FireSetEvent.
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
    // The higher number is the worse state.
    enum State : int
    {
        Normal,
        Modified,
        SemanticError,
        ReadPeriodically,
        NotAvailable
    };

    // What a column needs to show this label in one line.
    static int GetLabelWidth(const QWidget& view, std::u16string_view label);

    // For the factory, in this order: sizes and label lines, CreateControl, and then the rest.
    void SetControlWidth(int pixels) { m_controlWidth = pixels; } // Of the field, not of the row.
    void SetControlHeight(int pixels) { m_controlHeight = pixels; }
    void SetLabelLines(int lines);
    virtual void CreateControl() = 0;
    virtual void SetLabel(std::u16string_view text);
    void SetUnit(std::u16string_view text);
    void SetTag(std::u16string_view tag) { m_tag = tag; }
    void SetEditStateFixed(bool fixed); // Locked by the layout, whatever the data say.

    virtual Text GetTypeName() const = 0; // That of its element in a layout.
    int GetControlId() const { return m_controlId; }
    const Text& GetTag() const { return m_tag; }
    void SetViewId(int id) { m_viewId = id; }
    int GetState() const { return m_state; }

    virtual void UpdateFromXml(const XmlNode&) {} // Its ControlData element.
    void UpdateEditState();                       // Whether it can be edited may have changed.
    virtual bool IsEditable() const;
    bool HoldsFocus() const; // In its window, also while another window or a menu has it.

    static bool IsCharacter(const QKeyEvent& event); // And no shortcut.

    QSize GetSize() const override { return size(); }
    QPoint GetPosition() const override { return pos(); }
    void MoveTo(int x, int y) override { move(x, y); }

protected:
    // Without a controller it raises no event. With `hasStateToolTips` the icon also explains the states that are no
    // error.
    CFdtControlBase(int controlId, IApplicationView& view, CUIController* controller, bool hasStateToolTips);

    // The row with this input in it, as the sizes below say.
    void CreateRow(QWidget* input);
    void ResizeInput(QSize size); // Where what it shows needs more room.
    virtual void SetInputEnabled(bool) {}

    // What the kinds take from their data. An attribute that is missing has the default of its kind of value.
    void UpdateAvailableFromXml(const XmlNode& element);
    void UpdateSemanticErrorFromXml(const XmlNode& element, std::u16string_view attribute = u"semanticError");
    void UpdateTooltipFromXml(const XmlNode& element, QWidget* part); // Missing: it stays, as unit and label do.
    void UpdateUnitFromXml(const XmlNode& element);
    void UpdateLabelFromXml(const XmlNode& element);
    void UpdateRefreshingFromXml(const XmlNode& element);
    void UpdateModifiedFromXml(const XmlNode& element);
    void UpdateEnabledFromXml(const XmlNode& element); // Throws for what is no truth value. The same for the next.
    void UpdateVisibleFromXml(const XmlNode& element);

    void SetSemanticError(std::u16string_view text);
    bool HasSemanticError() const { return m_hasSemanticError; }
    const Text& GetSemanticErrorText() const { return m_semanticErrorText; }
    void ClearSemanticError();
    void SetModified(bool modified) { m_isModified = modified; }
    void SetAvailable(bool available) { m_isAvailable = available; }
    bool IsAvailable() const { return m_isAvailable; }
    void SetRefreshing(bool refreshing) { m_isRefreshing = refreshing; }

    // The icon with its tool tip, and the view hears if the state has changed. Own checks and rules are the kind's.
    void UpdateState();
    virtual bool Validate() { return true; }
    virtual Text GetValidationMessage() const { return {}; } // Of the last check.
    virtual bool IsModified() const { return m_isModified; }
    Text GetStateToolTip(int state) const;

    // An error that comes back is shown. The view may be gone afterwards, but this control lives until the event that
    // is at work has ended.
    void FireSetEvent(CUIEventBase& event);

    IApplicationView& GetView() const { return m_view; }
    CUIController* GetUIController() const { return m_controller; }
    int GetViewId() const { return m_viewId; }
    QLabel* GetLabelPart() const { return m_label; } // Null before CreateRow.

    int GetTextHeight(std::u16string_view text) const;
    int GetTextWidth(std::u16string_view text) const;

    bool m_areEventsBlocked = false; // While data are applied: what changes then is not the user's doing.

    // In pixels.
    int m_labelWidth;
    int m_labelHeight = 32;
    int m_labelGap = 0;
    int m_iconGap = 10;
    int m_controlWidth = 200;
    int m_controlHeight = 24;
    int m_unitGap = 10;
    int m_unitWidth = 50; // 0: it has none.
    int m_unitHeight = 24;

private:
    void keyPressEvent(QKeyEvent* event) override; // What the input has not taken.
    void FitRow();                                 // Into which all its texts fit.
    void NameInput();                              // For screen readers.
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
    QTimer m_lostWord; // Runs while he types into the locked input.

    QLabel* m_label = nullptr;
    QLabel* m_icon = nullptr;
    QWidget* m_input = nullptr; // Buttons and pictures have none.
    QLabel* m_unit = nullptr;
};
