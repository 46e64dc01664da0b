/*
 * Runs the given function at each timeout, in the timer's thread.
 */
#include "ui/online/TimerView.h"

CTimerView::CTimerView(std::function<void()> onTick)
{
    QObject::connect(&m_timer, &QTimer::timeout, &m_timer, std::move(onTick));
}
