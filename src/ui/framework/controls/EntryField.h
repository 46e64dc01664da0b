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
        // Don't accept dropped text: the field sends its text only when it loses the focus, and dropping text doesn't
        // give it the focus.
        setAcceptDrops(false);
        connect(this, &QLineEdit::textEdited, this, [this] { ReplaceControlCharacters(); });
    }

    // Returns true if the control has the focus, or will get it back when its window is enabled again.
    bool HasOrAwaitsFocus() const { return m_awaitsFocus || m_control.ContainsFocusWidget(); }

    // Returns true while the user is typing. During this time, new values from the device must not replace the text.
    bool IsBeingEdited() const { return isModified() && !isReadOnly() && HasOrAwaitsFocus(); }

    // A locked field has the background color of the page.
    void SetLocked(bool locked)
    {
        setReadOnly(locked);
        QPalette colors;
        if (locked) colors.setColor(QPalette::Base, Qt::transparent);
        setPalette(colors);
    }

protected:
    // Restores the cursor position or selection that the field had when it lost the focus.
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
        // Keep the selection if the field will get the focus back. Qt clears it unless the reason is
        // ActiveWindowFocusReason.
        QFocusEvent focusEvent(event->type(), m_awaitsFocus ? Qt::ActiveWindowFocusReason : event->reason());
        {
            const QSignalBlocker blocker(this);
            QLineEdit::focusOutEvent(&focusEvent);
        }
        if (!m_awaitsFocus) FinishEditingIfFocusLeft();
    }
    // When a window is disabled, Qt takes the focus from its fields and doesn't restore it. Set the focus again when
    // the window is enabled.
    void changeEvent(QEvent* event) override
    {
        QLineEdit::changeEvent(event);
        // Qt doesn't call focusOutEvent() if the field is disabled while another window is active, so set m_awaitsFocus
        // here.
        if (!isEnabled() && !isActiveWindow() && isModified() && !window()->focusWidget()) m_awaitsFocus = true;
        if (!isEnabled() || !std::exchange(m_awaitsFocus, false)) return;
        if (!window()->focusWidget() && isVisibleTo(window())) return setFocus(Qt::ActiveWindowFocusReason);
        // When the frame application enables the window again, it may also restore the focus. Wait until it has done so
        // before checking whether the user has left the field.
        QTimer::singleShot(0, this, [this] { FinishEditingIfFocusLeft(); });
    }

private:
    // Emits editingFinished if the focus has moved to another control. Does nothing if the user switched to another
    // window or opened a menu.
    void FinishEditingIfFocusLeft()
    {
        if (m_control.ContainsFocusWidget()) return;
        m_charactersAfterCursor = static_cast<int>(text().size()) - cursorPosition();
        setCursorPosition(0); // Shows the beginning of a long text.
        Q_EMIT editingFinished();
    }
    // Replaces control characters in pasted text, such as tabs, with spaces. Strips trailing control characters.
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
    bool m_awaitsFocus = false;       // True if the field lost the focus because its window was disabled.
    bool m_selectsAllOnFocus = false; // True if all the text was selected when the field lost the focus.

    // The number of characters after the cursor when the field lost the focus. Counting from the end keeps the cursor
    // at the end of the text, even if a longer value is read from the device.
    std::optional<int> m_charactersAfterCursor;
};
