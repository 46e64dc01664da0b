// What the user types in, in a row. It says editingFinished when Enter goes down, and when the focus has left the
// row for another place in its window. Qt says so, too, when another window or a menu takes the focus for a while, or
// when the frame disables its window: then the user goes on typing afterwards.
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
        setAcceptDrops(false); // Without the focus nothing would be entered.
        connect(this, &QLineEdit::textEdited, this, [this] { DropLineEnds(); });
    }

    // The user is here, or will be when the frame no longer disables its window.
    bool HasUser() const { return m_waits || m_row.HoldsFocus(); }

    // The user has changed it and not entered it yet. Until then no value of the device takes its place.
    bool IsInUse() const { return isModified() && !isReadOnly() && HasUser(); }

    // What cannot be changed looks like the page below it.
    void SetLocked(bool locked)
    {
        setReadOnly(locked);
        QPalette colours;
        if (locked) colours.setColor(QPalette::Base, Qt::transparent);
        setPalette(colours);
    }

protected:
    // Back to where the user was. Tab and the mouse choose a place themselves.
    void focusInEvent(QFocusEvent* event) override
    {
        if (const auto rest = std::exchange(m_rest, std::nullopt))
            setCursorPosition(static_cast<int>(text().size()) - *rest);
        QLineEdit::focusInEvent(event);
    }
    void focusOutEvent(QFocusEvent* event) override
    {
        m_waits = !isEnabled();
        QFocusEvent leaving(event->type(), m_waits ? Qt::ActiveWindowFocusReason : event->reason());
        {
            const QSignalBlocker quiet(this);
            QLineEdit::focusOutEvent(&leaving); // What is selected stays so for one who comes back.
        }
        if (!m_waits) FinishIfLeft();
    }
    // Qt takes the focus from what is disabled, and does not bring it back.
    void changeEvent(QEvent* event) override
    {
        QLineEdit::changeEvent(event);
        // While another window is active, the focus goes without a focusOutEvent.
        if (!isEnabled() && !isActiveWindow() && isModified() && !window()->focusWidget()) m_waits = true;
        if (!isEnabled() || !std::exchange(m_waits, false)) return;
        if (!window()->focusWidget() && isVisibleTo(window())) return setFocus(Qt::ActiveWindowFocusReason);
        QTimer::singleShot(0, this, [this] { FinishIfLeft(); }); // The frame may be about to bring the user back.
    }

private:
    void FinishIfLeft()
    {
        if (m_row.HoldsFocus()) return;
        m_rest = static_cast<int>(text().size()) - cursorPosition();
        setCursorPosition(0); // A text that is too long for the field shows its beginning.
        Q_EMIT editingFinished();
    }
    // Who copies cells of a table gets their tabs and line ends, too. The cursor stands behind what was pasted.
    void DropLineEnds()
    {
        static const QRegularExpression s_last("[[:cntrl:]]+$"), s_others("[[:cntrl:]]+");
        const QString typed = text().left(cursorPosition()).remove(s_last).replace(s_others, " ");
        const QString whole = typed + text().mid(cursorPosition());
        if (whole == text()) return;
        setText(whole);
        setCursorPosition(static_cast<int>(typed.size()));
        setModified(true);
    }

    CFdtControlBase& m_row;
    bool m_waits = false;      // For its window, which is disabled.
    std::optional<int> m_rest; // So much stood behind the cursor when the user went elsewhere. The text may change.
};
