// Has the values that change by themselves read again and again.
#pragma once

#include <QTimer>

#include <chrono>

class COnlineEditModel;

class CTimerView
{
public:
    explicit CTimerView(COnlineEditModel& model);

    void StartTimer(std::chrono::milliseconds interval) { m_timer.start(interval); } // Begins anew if it runs already.
    void StopTimer() { m_timer.stop(); }

private:
    QTimer m_timer;
};
