// Calls a function periodically, for example to read values that change on their own.
#pragma once

#include <QTimer>

#include <chrono>
#include <functional>

class CTimerView
{
public:
    explicit CTimerView(std::function<void()> onTick);

    void StartTimer(std::chrono::milliseconds interval) { m_timer.start(interval); } // Restarts a running timer.
    void StopTimer() { m_timer.stop(); }

private:
    QTimer m_timer;
};
