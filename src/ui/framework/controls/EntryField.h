// What the user types in, in a row. It says editingFinished when Enter goes down, and when the focus has left the
// row for another place in its window. Qt says so, too, when another window or a menu takes the focus for a while: then
// the user goes on typing afterwards.
#pragma once

#include "ui/framework/controls/FdtControlBase.h"

#include <QLineEdit>
#include <QSignalBlocker>

class EntryField : public QLineEdit
{
public:
    explicit EntryField(CFdtControlBase& row) : QLineEdit(&row), m_row(row)
    {
        row.KeepKeysFor(*this);
        connect(this, &QLineEdit::textEdited, this, [this] { DropLineEnd(); });
    }

protected:
    void focusOutEvent(QFocusEvent* event) override
    {
        {
            const QSignalBlocker quiet(this);
            QLineEdit::focusOutEvent(event);
        }
        if (!m_row.HoldsFocus()) Q_EMIT editingFinished();
    }

private:
    // Who copies a cell of a table gets one, too.
    void DropLineEnd()
    {
        QString typed = text();
        while (typed.endsWith('\n') || typed.endsWith('\r'))
            typed.chop(1);
        if (typed == text()) return;
        setText(typed);
        setModified(true);
    }

    CFdtControlBase& m_row;
};
