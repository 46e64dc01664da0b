// Does the same again and again, for values that have to be read more than once.
#pragma once

#include <QTimer>

#include <chrono>
#include <functional>

class CTimerView
{
public:
    explicit CTimerView(std::function<void()> onTick);

    void StartTimer(std::chrono::milliseconds interval) { m_timer.start(interval); } // Begins anew if it runs already.
    void StopTimer() { m_timer.stop(); }

private:
    QTimer m_timer;
};
