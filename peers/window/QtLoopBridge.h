// Connects Qt's event loop with the message loop of an apartment, for a thread that needs both. Qt's event loop,
// including the one of a modal dialog, then also serves calls and messages for the apartment. In return, a thread that
// waits for a call also processes Qt's events. Create this object within an ApartmentScope, and delete it before the
// QApplication.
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
