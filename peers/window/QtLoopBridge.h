// Combines Qt's event loop with the message loop of the thread's apartment: whichever loop is running also handles the
// events of the other one. Create this object within an ApartmentScope, and delete it before the QApplication.
#pragma once

#include <QSocketNotifier>

class QtLoopBridge
{
public:
    QtLoopBridge();
    QtLoopBridge(const QtLoopBridge&) = delete;
    QtLoopBridge& operator=(const QtLoopBridge&) = delete;
    ~QtLoopBridge();

private:
    QSocketNotifier m_notifier;
};
