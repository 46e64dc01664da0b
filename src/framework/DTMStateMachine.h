// Stores the current state of a DTM, and rejects state transitions that DTMState.cpp does not allow.
#pragma once

#include "framework/StateTracker.h"

#include <atomic>
#include <mutex>

class CDTMStateMachine
{
public:
    DTMState GetState() const { return m_state; }

    // Throws CBaseException (InvalidStateTransition) if the transition is not allowed or the DTM is already in `state`.
    // `force` allows any transition.
    void SetState(DTMState state, bool force = false, const Text& reason = {});

    // Like SetState(), but safe to call while holding a lock, because it does not notify the observers. Returns the old
    // state.
    DTMState ChangeState(DTMState state, bool force = false);

    bool IsConditionAllowed(DTMCondition incomingCall) const { return IsAllowed(incomingCall, m_state); }
    bool IsTransitionAllowed(DTMState state) const { return ::IsTransitionAllowed(m_state, state); }
    bool IsCommunicationState() const { return ::IsCommunicationState(m_state); }

    CStateTracker& GetStateTracker() { return m_tracker; }

private:
    // Held while the state is checked and changed, but not while the observers are notified.
    std::mutex m_mutex;
    std::atomic<DTMState> m_state = DTMState::Up;
    CStateTracker m_tracker;
};
