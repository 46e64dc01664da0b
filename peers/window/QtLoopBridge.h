// Lets a thread run Qt's event loop together with the message loop of an apartment. Qt's event loop, including that of
// a modal dialog, also handles calls and messages for the apartment. A thread that waits for a call also handles Qt's
// events. Create this object within an ApartmentScope, and delete it before the QApplication.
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
