// Lets a thread that runs Qt's event loop be an apartment: calls and messages for it are served in Qt's loop, also
// under a dialog, and waits that pump run Qt, too. Lives inside an ApartmentScope and ends before the QApplication.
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
