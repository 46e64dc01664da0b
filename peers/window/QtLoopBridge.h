// Combines Qt's event loop with the message loop of the thread's apartment.
#pragma once

#include <QSocketNotifier>

// Create this object within an ApartmentScope, and delete it before the QApplication.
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
