// A button that Enter presses while it has the focus, and only then: a dialog around the window never makes it the one
// that Enter presses from elsewhere. An Enter that is still held from before does not count.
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
        if (!IsEnter(*event)) return QPushButton::keyPressEvent(event);
        if (!IsHeld(*event)) click();
    }
    void keyReleaseEvent(QKeyEvent* event) override
    {
        if (IsEnter(*event)) m_released = event->timestamp();
        QPushButton::keyReleaseEvent(event);
    }

private:
    static bool IsEnter(const QKeyEvent& event)
    {
        return event.key() == Qt::Key_Return || event.key() == Qt::Key_Enter;
    }

    // X11 releases a key that is held and presses it again in the same moment. Qt does not always notice.
    bool IsHeld(const QKeyEvent& event) const
    {
        return event.isAutoRepeat() || (m_released > 0 && event.timestamp() == m_released);
    }

    quint64 m_released = 0; // When Enter was.
};
