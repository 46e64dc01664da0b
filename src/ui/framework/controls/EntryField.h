// The text field of a control. It emits editingFinished when the user presses Enter or moves the focus to another
// control in the same window.
//
// A plain QLineEdit also emits editingFinished when another window or a menu takes the focus, and when the frame
// disables the window. EntryField does not, because the user has not finished typing.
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
        // Disable drag and drop, because a field without the focus would never send the dropped text.
        setAcceptDrops(false);
        connect(this, &QLineEdit::textEdited, this, [this] { ReplaceControlCharacters(); });
    }

    // Returns true if the control has the focus, or will get it back when the frame enables the window again.
    bool HasOrAwaitsFocus() const { return m_awaitsFocus || m_control.ContainsFocusWidget(); }

    // Returns true while the user is changing the text. Until they finish, a new value from the device must not replace
    // the text.
    bool IsBeingEdited() const { return isModified() && !isReadOnly() && HasOrAwaitsFocus(); }

    // A locked field is read-only and has the background color of the page.
    void SetLocked(bool locked)
    {
        setReadOnly(locked);
        QPalette colors;
        if (locked) colors.setColor(QPalette::Base, Qt::transparent);
        setPalette(colors);
    }

protected:
    // Puts the cursor back where it was when the field lost the focus. If all the text was selected, selects it again.
    // The Tab key and the mouse take precedence: Tab always selects all the text, and a click moves the cursor.
    void focusInEvent(QFocusEvent* event) override
    {
        if (const auto charactersAfterCursor = std::exchange(m_charactersAfterCursor, std::nullopt))
            setCursorPosition(static_cast<int>(text().size()) - *charactersAfterCursor);
        QLineEdit::focusInEvent(event);
        if (std::exchange(m_wasAllSelected, false)) selectAll();
    }
    void focusOutEvent(QFocusEvent* event) override
    {
        m_wasAllSelected = hasSelectedText() && selectedText() == text();
        m_awaitsFocus = !isEnabled();
        QFocusEvent focusEvent(event->type(), m_awaitsFocus ? Qt::ActiveWindowFocusReason : event->reason());
        {
            const QSignalBlocker blocker(this);
            QLineEdit::focusOutEvent(&focusEvent); // With ActiveWindowFocusReason, Qt keeps the selection.
        }
        if (!m_awaitsFocus) FinishEditingIfFocusLeft();
    }
    // Takes the focus back when the frame enables the window again. Qt removes the focus from a disabled widget, but
    // does not return it.
    void changeEvent(QEvent* event) override
    {
        QLineEdit::changeEvent(event);
        // If another window is active, Qt removes the focus without calling focusOutEvent, so detect the loss here.
        if (!isEnabled() && !isActiveWindow() && isModified() && !window()->focusWidget()) m_awaitsFocus = true;
        if (!isEnabled() || !std::exchange(m_awaitsFocus, false)) return;
        if (!window()->focusWidget() && isVisibleTo(window())) return setFocus(Qt::ActiveWindowFocusReason);
        // Wait for the next event loop cycle, because the frame may be about to return the focus to this field.
        QTimer::singleShot(0, this, [this] { FinishEditingIfFocusLeft(); });
    }

private:
    void FinishEditingIfFocusLeft()
    {
        if (m_control.ContainsFocusWidget()) return;
        m_charactersAfterCursor = static_cast<int>(text().size()) - cursorPosition();
        setCursorPosition(0); // Shows the beginning of a long text.
        Q_EMIT editingFinished();
    }
    // Cleans up pasted text: removes control characters at its end, which is where the cursor is, and replaces all
    // others with spaces. For example, cells copied from a table contain tabs and line breaks.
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
    bool m_awaitsFocus = false;    // True if the field lost the focus because the frame disabled the window.
    bool m_wasAllSelected = false; // True if all the text was selected when the field lost the focus.

    // The number of characters after the cursor when the field lost the focus. Counting from the end works even if a
    // new value replaces the text in the meantime.
    std::optional<int> m_charactersAfterCursor;
};
