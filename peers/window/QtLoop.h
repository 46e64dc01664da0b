// Connects Qt's event loop with the message loop of an apartment, for a thread that needs both. Qt's event loop,
// including that of a modal dialog, then also serves the calls and messages for the apartment. A wait that pumps
// messages also processes Qt's events. Create this object within an ApartmentScope, and delete it before the
// QApplication.
#pragma once

#include <QSocketNotifier>

class QtLoop
{
public:
    QtLoop();
    QtLoop(const QtLoop&) = delete;
    QtLoop& operator=(const QtLoop&) = delete;
    ~QtLoop();

private:
    QSocketNotifier m_notifier;
};
