// The text field of a control. Emits editingFinished when the user presses Enter or moves the focus to another control.
#pragma once

#include "ui/framework/controls/FdtControlBase.h"

#include <QFocusEvent>
#include <QLineEdit>
#include <QRegularExpression>
#include <QSignalBlocker>
#include <QTimer>

#include <optional>
#include <utility>

class EntryField : public QLineEdit
{
public:
    explicit EntryField(CFdtControlBase& control) : QLineEdit(&control), m_control(control)
    {
        // Do not accept dropped text, because it might never be sent. The field sends its text when it loses the focus,
        // but dropping text does not give it the focus.
        setAcceptDrops(false);
        connect(this, &QLineEdit::textEdited, this, [this] { ReplaceControlCharacters(); });
    }

    // Returns true if the control has the focus, or should get the focus back when its window is enabled again.
    bool HasOrAwaitsFocus() const { return m_awaitsFocus || m_control.ContainsFocusWidget(); }

    // Returns true while the user is typing. During this time, new values from the device must not replace the text.
    bool IsBeingEdited() const { return isModified() && !isReadOnly() && HasOrAwaitsFocus(); }

    // Locked fields are transparent, so that they do not look like fields that the user can edit.
    void SetLocked(bool locked)
    {
        setReadOnly(locked);
        QPalette colors;
        if (locked) colors.setColor(QPalette::Base, Qt::transparent);
        setPalette(colors);
    }

protected:
    // Restores the cursor position from before the field lost the focus. If all the text was selected at that time,
    // selects all the text again.
    void focusInEvent(QFocusEvent* event) override
    {
        if (const auto charactersAfterCursor = std::exchange(m_charactersAfterCursor, std::nullopt))
            setCursorPosition(static_cast<int>(text().size()) - *charactersAfterCursor);
        QLineEdit::focusInEvent(event);
        if (std::exchange(m_selectsAllOnFocus, false)) selectAll();
    }
    void focusOutEvent(QFocusEvent* event) override
    {
        m_selectsAllOnFocus = hasSelectedText() && selectedText() == text();
        m_awaitsFocus = !isEnabled();
        // When a field loses the focus, Qt clears the selection, but not if the reason is ActiveWindowFocusReason. Use
        // this reason if the field will get the focus back.
        QFocusEvent focusEvent(event->type(), m_awaitsFocus ? Qt::ActiveWindowFocusReason : event->reason());
        {
            const QSignalBlocker blocker(this);
            QLineEdit::focusOutEvent(&focusEvent);
        }
        if (!m_awaitsFocus) FinishEditingIfFocusLeft();
    }
    // Returns the focus to the field when its window has been disabled and is enabled again. Qt does not do this.
    void changeEvent(QEvent* event) override
    {
        QLineEdit::changeEvent(event);
        // If the field is disabled while another window is active, Qt does not call focusOutEvent(), so set
        // m_awaitsFocus here.
        if (!isEnabled() && !isActiveWindow() && isModified() && !window()->focusWidget()) m_awaitsFocus = true;
        if (!isEnabled() || !std::exchange(m_awaitsFocus, false)) return;
        if (!window()->focusWidget() && isVisibleTo(window())) return setFocus(Qt::ActiveWindowFocusReason);
        // The frame application may restore the focus itself after enabling the window. Let it do so before checking
        // whether the user has left the field.
        QTimer::singleShot(0, this, [this] { FinishEditingIfFocusLeft(); });
    }

private:
    // Emits editingFinished if the user has moved to another control. Switching to another window or opening a menu
    // does not count.
    void FinishEditingIfFocusLeft()
    {
        if (m_control.ContainsFocusWidget()) return;
        m_charactersAfterCursor = static_cast<int>(text().size()) - cursorPosition();
        setCursorPosition(0); // Shows the beginning of a long text.
        Q_EMIT editingFinished();
    }
    // Removes control characters at the end of pasted text, such as line breaks, and replaces all others with spaces.
    void ReplaceControlCharacters()
    {
        static const QRegularExpression s_atEnd("[[:cntrl:]]+$"), s_anywhere("[[:cntrl:]]+");
        const QString beforeCursor = text().left(cursorPosition()).remove(s_atEnd).replace(s_anywhere, " ");
        const QString newText = beforeCursor + text().mid(cursorPosition());
        if (newText == text()) return;
        setText(newText);
        setCursorPosition(static_cast<int>(beforeCursor.size()));
        setModified(true);
    }

    CFdtControlBase& m_control;
    bool m_awaitsFocus = false; // True if the field lost the focus because its window was disabled.
    // True if all the text was selected when the field lost the focus. It is then selected again when the focus
    // returns.
    bool m_selectsAllOnFocus = false;

    // Where the cursor was when the field lost the focus, counted from the end of the text. If the cursor was at the
    // end, it stays there when a longer value arrives from the device.
    std::optional<int> m_charactersAfterCursor;
};
