// Stores the current state of a DTM, and rejects state transitions that DTMState.cpp does not allow.
#pragma once

#include "framework/StateTracker.h"

#include <atomic>
#include <mutex>

class CDTMStateMachine
{
public:
    DTMState GetState() const { return m_state; }

    // Throws CBaseException (InvalidStateTransition) if the DTM may not change to `state`, or is already in `state`.
    // `force` skips this check.
    void SetState(DTMState state, bool force = false, const Text& reason = {});

    // Like SetState(), but callable while holding a lock, because observers are not notified. Returns the old state.
    DTMState ChangeState(DTMState state, bool force = false);

    bool IsConditionAllowed(DTMCondition incomingCall) const { return IsAllowed(incomingCall, m_state); }
    bool IsTransitionAllowed(DTMState state) const { return ::IsTransitionAllowed(m_state, state); }
    bool IsCommunicationState() const { return ::IsCommunicationState(m_state); }

    CStateTracker& GetStateTracker() { return m_tracker; }

private:
    // Held during a state transition, but not while the observers are notified, because they may block.
    std::mutex m_mutex;
    std::atomic<DTMState> m_state = DTMState::Up;
    CStateTracker m_tracker;
};
