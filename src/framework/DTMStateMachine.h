// The state of one DTM. It moves only where the tables of DTMState.h allow it.
#pragma once

#include "framework/StateTracker.h"

#include <atomic>
#include <mutex>

class CDTMStateMachine
{
public:
    DTMState GetState() const { return m_state; }

    // Throws CBaseException 518 for a change that is not allowed, also for one to the current state. With `force` any
    // change is allowed. The observers are told last; the new state is visible by then.
    void SetState(DTMState state, bool force = false, const Text& reason = {});

    // Only its first step: nobody is told, so it may be made under a lock. Answers the old state.
    DTMState Change(DTMState state, bool force = false);

    bool IsConditionAllowed(DTMCondition condition) const { return IsAllowed(condition, m_state); }
    bool IsTransitionAllowed(DTMState state) const { return ::IsTransitionAllowed(m_state, state); }
    bool IsCommunicationState() const { return ::IsCommunicationState(m_state); }

    CStateTracker& GetStateTracker() { return m_tracker; }

private:
    std::mutex m_mutex; // Makes check and change one step. Not held while observers are told.
    std::atomic<DTMState> m_state = DTMState::Up;
    CStateTracker m_tracker;
};
