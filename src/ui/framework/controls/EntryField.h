// The text field of a control. Emits editingFinished when the user presses Enter or leaves the control.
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
        // Do not accept dropped text. The field sends its text when it loses focus, but dropping text does not focus
        // the field, so the text might never be sent.
        setAcceptDrops(false);
        connect(this, &QLineEdit::textEdited, this, [this] { ReplaceControlCharacters(); });
    }

    // Returns true if the control has focus, or if this field lost focus only because its window was disabled.
    bool HasOrAwaitsFocus() const { return m_awaitsFocus || m_control.ContainsFocusWidget(); }

    // If true, new values from the device must not replace the text.
    bool IsBeingEdited() const { return isModified() && !isReadOnly() && HasOrAwaitsFocus(); }

    void SetLocked(bool locked)
    {
        setReadOnly(locked);
        QPalette colors;
        if (locked) colors.setColor(QPalette::Base, Qt::transparent);
        setPalette(colors);
    }

protected:
    // Restores the cursor position. If all the text was selected before, selects all of it again.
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
        // If the field will regain focus, pass ActiveWindowFocusReason, so that Qt keeps the selection.
        QFocusEvent focusEvent(event->type(), m_awaitsFocus ? Qt::ActiveWindowFocusReason : event->reason());
        {
            const QSignalBlocker blocker(this);
            QLineEdit::focusOutEvent(&focusEvent);
        }
        if (!m_awaitsFocus) FinishEditingIfFocusLeft();
    }

    // A field loses focus when its window is disabled. Qt does not restore the focus when the window is enabled again,
    // so this function does.
    void changeEvent(QEvent* event) override
    {
        QLineEdit::changeEvent(event);
        // Qt does not call focusOutEvent() while another window is active, so set m_awaitsFocus here too.
        if (!isEnabled() && !isActiveWindow() && isModified() && !window()->focusWidget()) m_awaitsFocus = true;
        if (!isEnabled() || !std::exchange(m_awaitsFocus, false)) return;
        if (!window()->focusWidget() && isVisibleTo(window())) return setFocus(Qt::ActiveWindowFocusReason);
        // The frame application may restore focus after enabling the window, so check the focus later.
        QTimer::singleShot(0, this, [this] { FinishEditingIfFocusLeft(); });
    }

private:
    // Emits editingFinished if the user has moved to another control in the same window.
    void FinishEditingIfFocusLeft()
    {
        if (m_control.ContainsFocusWidget()) return;
        m_charactersAfterCursor = static_cast<int>(text().size()) - cursorPosition();
        setCursorPosition(0); // Show the start of the text if it is too long to fit.
        Q_EMIT editingFinished();
    }

    // Removes control characters, such as line breaks, from the end of pasted text, and replaces any other control
    // characters with spaces.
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
    bool m_awaitsFocus = false; // True if the field lost focus because its window was disabled.

    // True if all the text was selected when the field lost focus.
    bool m_selectsAllOnFocus = false;

    // The cursor position when the field lost focus, counted from the end because the text may change.
    std::optional<int> m_charactersAfterCursor;
};
