#include "framework/DTMStateMachine.h"

#include "framework/base/BaseException.h"

void CDTMStateMachine::SetState(DTMState state, bool force, const Text& reason)
{
    DTMState oldState;
    {
        const std::scoped_lock lock(m_mutex);
        if (!force && !IsTransitionAllowed(state)) {
            throw CBaseException(u"CDTMBase::SetState", BaseErrorCode::InvalidStateTransition,
                                 StateToText(m_state) + u" -> " + StateToText(state));
        }
        if (m_state == state) return;
        oldState = m_state.exchange(state);
    }
    m_tracker.TellObservers(oldState, state, reason);
}
