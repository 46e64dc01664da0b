// Records the calls that the simulated objects (peers) of a test or program receive, in order of arrival. All peers
// share one log. Thread-safe.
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

    // Returns the call as one line of text, such as "OnParameterChanged(T1, )" for the frame, or
    // "u1.UpdateUI(700, <e/>)" for a control.
    Text ToLogLine() const;
};

class CallLog
{
public:
    void Add(PeerCall call);

    // Removes all calls from the log and returns them, one per line.
    Text TakeLines();

    // Returns the first call in the log whose line starts with `beginning`. If there is none yet, waits for it. While
    // waiting, the thread serves incoming calls and messages. Throws std::runtime_error after one minute.
    PeerCall WaitForCall(std::u16string_view beginning);

    // Called when a wait has timed out. The exception alone is not enough: if a peer waits while it serves a call, the
    // exception is converted into an error code and may go unnoticed. Must be set before the first wait.
    static inline std::function<void(const std::string& reason)> onWaitTimeout;

private:
    friend class ExpectedCall;

    std::mutex m_mutex; // Guards the members below.
    std::vector<PeerCall> m_calls;
    std::vector<ExpectedCall*> m_expected;
};

// Waits for a call that has not arrived yet. Create this object before the action that causes the call. Calls that are
// already in the log are ignored.
class ExpectedCall
{
public:
    ExpectedCall(CallLog& log, std::u16string_view beginning);
    ExpectedCall(const ExpectedCall&) = delete;
    ExpectedCall& operator=(const ExpectedCall&) = delete;
    ~ExpectedCall();

    PeerCall Wait(); // Serves calls and times out like CallLog::WaitForCall.

private:
    friend class CallLog;

    CallLog& m_log;
    const Text m_beginning;
    PeerCall m_call; // Guarded by the mutex of the log until m_hasArrived is set.
    Event m_hasArrived{Event::Reset::Manual};
};
