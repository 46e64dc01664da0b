// A button that can be pressed with Enter when it has the focus. It never becomes the default button of a dialog.
// While the user holds down Enter, the button ignores the repeated key events. Otherwise, opening a page with Enter
// could also press a button on the new page.
#pragma once

#include <QKeyEvent>
#include <QPushButton>

class PushButton : public QPushButton
{
public:
    explicit PushButton(QWidget* parent) : QPushButton(parent) { setAutoDefault(false); }

protected:
    void keyPressEvent(QKeyEvent* event) override
    {
        if (!IsEnterKey(*event)) return QPushButton::keyPressEvent(event);
        if (!IsAutoRepeat(*event)) click();
    }
    void keyReleaseEvent(QKeyEvent* event) override
    {
        if (IsEnterKey(*event)) m_lastEnterReleaseTime = event->timestamp();
        QPushButton::keyReleaseEvent(event);
    }

private:
    static bool IsEnterKey(const QKeyEvent& event)
    {
        return event.key() == Qt::Key_Return || event.key() == Qt::Key_Enter;
    }

    // While a key is held down, X11 repeatedly sends a release and a press event with the same timestamp. Qt does not
    // always recognize this as auto-repeat, so compare the timestamps, too.
    bool IsAutoRepeat(const QKeyEvent& event) const
    {
        return event.isAutoRepeat() || (m_lastEnterReleaseTime > 0 && event.timestamp() == m_lastEnterReleaseTime);
    }

    quint64 m_lastEnterReleaseTime = 0; // When the Enter key was last released. 0 if never.
};
