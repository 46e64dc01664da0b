// A button that can be pressed with Enter when it has the focus, but never becomes the default button of a dialog.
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
        // The user may hold down Enter while a page opens. Don't press a button on the new page because of that.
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

    // While a key is held down, X11 repeatedly sends a release and a press event with the same timestamp. Check this
    // too, because Qt doesn't always report these events as auto-repeat.
    bool IsAutoRepeat(const QKeyEvent& event) const
    {
        return event.isAutoRepeat() || (m_lastEnterReleaseTime > 0 && event.timestamp() == m_lastEnterReleaseTime);
    }

    quint64 m_lastEnterReleaseTime = 0; // When the Enter key was last released, or 0 if it has not been released yet.
};
