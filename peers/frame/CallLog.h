// Records the calls that the peers of a test or program receive, in the order in which they arrive. All peers share one
// log. Thread-safe.
#pragma once

#include "platform/Event.h"
#include "platform/Text.h"

#include <functional>
#include <mutex>
#include <string>
#include <vector>

class ExpectedCall;

struct PeerCall
{
    Text peer; // The name of the peer. Empty for the frame.
    Text method;
    std::vector<Text> arguments;
    unsigned long thread = 0; // The id of the thread that has served the call.

    // Returns the call as text, such as "OnParameterChanged(T1, )" for the frame, or "u1.UpdateUI(700, <e/>)" for a
    // control.
    Text Line() const;
};

class CallLog
{
public:
    void Add(PeerCall call);

    // Removes all calls from the log and returns them, one per line.
    Text Take();

    // Returns the first call in the log whose line starts with `beginning`. If there is none, waits for it, and serves
    // the calls and messages of the thread in the meantime. Throws std::runtime_error after one minute.
    PeerCall WaitFor(std::u16string_view beginning);

    // Called when a wait has timed out, because the exception may be lost: a peer that waits within a call converts it
    // into an error code. Must be set before the first wait.
    static inline std::function<void(const std::string& reason)> onWaitTimeout;

private:
    friend class ExpectedCall;

    std::mutex m_mutex; // Guards the members below.
    std::vector<PeerCall> m_calls;
    std::vector<ExpectedCall*> m_expected;
};

// Waits for a call that has not arrived yet. Create this object before you trigger the call. It ignores all calls that
// have arrived earlier.
class ExpectedCall
{
public:
    ExpectedCall(CallLog& log, std::u16string_view beginning);
    ExpectedCall(const ExpectedCall&) = delete;
    ExpectedCall& operator=(const ExpectedCall&) = delete;
    ~ExpectedCall();

    PeerCall Wait(); // Waits like CallLog::WaitFor.

private:
    friend class CallLog;

    CallLog& m_log;
    const Text m_beginning;
    PeerCall m_call; // Guarded by the mutex of the log until m_hasArrived is set.
    Event m_hasArrived{Event::Reset::Manual};
};
