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
        if (event->key() != Qt::Key_Return && event->key() != Qt::Key_Enter) return QPushButton::keyPressEvent(event);
        if (!event->isAutoRepeat()) click();
    }
};
