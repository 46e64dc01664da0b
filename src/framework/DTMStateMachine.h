// Stores the current state of a DTM, and rejects state transitions that DTMState.cpp does not allow.
#pragma once

#include "framework/StateTracker.h"

#include <atomic>
#include <mutex>

class CDTMStateMachine
{
public:
    DTMState GetState() const { return m_state; }

    // Changes the state and notifies the observers. Throws CBaseException if the transition is not allowed or the DTM
    // is already in `state`, unless `force` is true.
    void SetState(DTMState state, bool force = false, const Text& reason = {});

    // Changes the state without notifying the observers, so you can call this function while holding a lock. Returns
    // the old state. Throws CBaseException in the same cases as SetState().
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
