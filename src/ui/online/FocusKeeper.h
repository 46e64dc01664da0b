// Qt passes the focus on when the widget that has it is locked, and the next key would reach another value. Here the
// focus waits beside that widget, where keys do nothing, and comes back when it is unlocked. If the user has gone
// elsewhere meanwhile, he stays there.
#pragma once

#include <QPointer>
#include <QWidget>

#include <functional>

class FocusKeeper
{
public:
    // `change` locks and unlocks widgets in the window of `page`.
    void During(QWidget& page, const std::function<void()>& change);

    void GiveTo(QWidget& widget); // As soon as it is unlocked.

private:
    void Settle();

    QPointer<QWidget> m_owner;   // Locked, and waits for the focus.
    QPointer<QWidget> m_waiting; // Has it meanwhile.
};
