// A button that responds to the Enter key only while it has the focus.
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
        // The user may still be holding down Enter from the previous page, so ignore repeated key presses.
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

    // On X11, Qt does not always detect auto-repeat. Repeated presses have the same timestamp as the preceding release.
    bool IsAutoRepeat(const QKeyEvent& event) const
    {
        return event.isAutoRepeat() || (m_lastEnterReleaseTime > 0 && event.timestamp() == m_lastEnterReleaseTime);
    }

    quint64 m_lastEnterReleaseTime = 0;
};
