#include "ui/online/TimerView.h"

#include "ui/online/OnlineEditModel.h"

CTimerView::CTimerView(COnlineEditModel& model)
{
    QObject::connect(&m_timer, &QTimer::timeout, &m_timer, [&model] { model.RefreshCyclicParameters(); });
}
