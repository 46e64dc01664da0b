// The text field of a control. It emits editingFinished when the user presses Enter, and when the focus moves to
// another control in the same window.
//
// A plain QLineEdit also emits editingFinished when another window or a menu temporarily takes the focus, and when the
// frame disables the window. EntryField does not emit the signal in these cases, because the user will continue to
// type.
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
    explicit EntryField(CFdtControlBase& row) : QLineEdit(&row), m_row(row)
    {
        setAcceptDrops(false); // Text that is dropped into a field without the focus would never be sent.
        connect(this, &QLineEdit::textEdited, this, [this] { ReplaceControlCharacters(); });
    }

    // Returns true if the control has the focus, or if this field will receive the focus again when the frame enables
    // the window.
    bool HasOrAwaitsFocus() const { return m_awaitsFocus || m_row.ContainsFocusWidget(); }

    // Returns true if the user has changed the text but not finished the entry. A new value from the device must not
    // replace an unfinished entry.
    bool IsBeingEdited() const { return isModified() && !isReadOnly() && HasOrAwaitsFocus(); }

    // A locked field is read-only and shows the background of the page.
    void SetLocked(bool locked)
    {
        setReadOnly(locked);
        QPalette colours;
        if (locked) colours.setColor(QPalette::Base, Qt::transparent);
        setPalette(colours);
    }

protected:
    // Restores the cursor position that the field had when it lost the focus. If the whole text was selected at that
    // time, selects it again. The Tab key and the mouse override this: Tab selects the whole text, and a click moves
    // the cursor.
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
        QFocusEvent leaving(event->type(), m_awaitsFocus ? Qt::ActiveWindowFocusReason : event->reason());
        {
            const QSignalBlocker quiet(this);
            QLineEdit::focusOutEvent(&leaving); // ActiveWindowFocusReason keeps the selection.
        }
        if (!m_awaitsFocus) FinishIfFocusLeft();
    }
    // Restores the focus when the field is enabled again. Qt removes the focus from a disabled widget, but does not
    // restore it.
    void changeEvent(QEvent* event) override
    {
        QLineEdit::changeEvent(event);
        // If another window is active, Qt removes the focus without calling focusOutEvent.
        if (!isEnabled() && !isActiveWindow() && isModified() && !window()->focusWidget()) m_awaitsFocus = true;
        if (!isEnabled() || !std::exchange(m_awaitsFocus, false)) return;
        if (!window()->focusWidget() && isVisibleTo(window())) return setFocus(Qt::ActiveWindowFocusReason);
        // Check the focus later, because the frame may be about to return it to this field.
        QTimer::singleShot(0, this, [this] { FinishIfFocusLeft(); });
    }

private:
    void FinishIfFocusLeft()
    {
        if (m_row.ContainsFocusWidget()) return;
        m_charactersAfterCursor = static_cast<int>(text().size()) - cursorPosition();
        setCursorPosition(0); // Shows the beginning of a text that is too long for the field.
        Q_EMIT editingFinished();
    }
    // Replaces control characters with spaces, and removes them at the end of the pasted text, which is where the
    // cursor is. For example, cells that are copied from a table contain tabs and line breaks.
    void ReplaceControlCharacters()
    {
        static const QRegularExpression s_atEnd("[[:cntrl:]]+$"), s_anywhere("[[:cntrl:]]+");
        const QString typed = text().left(cursorPosition()).remove(s_atEnd).replace(s_anywhere, " ");
        const QString whole = typed + text().mid(cursorPosition());
        if (whole == text()) return;
        setText(whole);
        setCursorPosition(static_cast<int>(typed.size()));
        setModified(true);
    }

    CFdtControlBase& m_row;
    bool m_awaitsFocus = false;    // True if the field lost the focus because its window was disabled.
    bool m_wasAllSelected = false; // True if the whole text was selected when the field lost the focus.

    // The number of characters after the cursor when the field lost the focus. The position is counted from the end,
    // because a new value may replace the text in the meantime.
    std::optional<int> m_charactersAfterCursor;
};
