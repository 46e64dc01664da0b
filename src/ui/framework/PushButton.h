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
        // If the user is still holding down Enter when a new page opens, do not press a button on that page.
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

    // While a key is held down, X11 keeps sending release and press events with the same timestamp. Compare the
    // timestamps too, because Qt does not always mark these events as auto-repeat.
    bool IsAutoRepeat(const QKeyEvent& event) const
    {
        return event.isAutoRepeat() || (m_lastEnterReleaseTime > 0 && event.timestamp() == m_lastEnterReleaseTime);
    }

    quint64 m_lastEnterReleaseTime = 0; // When the Enter key was last released, or 0 if it has not been released yet.
};
