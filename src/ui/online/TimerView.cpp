#include "ui/online/TimerView.h"

#include "ui/online/EditModel.h"

CTimerView::CTimerView(CEditModel& model)
{
    QObject::connect(&m_timer, &QTimer::timeout, &m_timer, [&model] { model.RefreshCyclicParameters(); });
}
