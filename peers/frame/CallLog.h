// Records the calls to all simulated objects (peers) of a test or program, in order of arrival. Thread-safe.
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
    Text peer; // The name of the peer. Empty for the frame application.
    Text method;
    std::vector<Text> arguments;
    unsigned long threadId = 0; // The id of the thread that handled the call.

    // Returns the call as one line, such as "OnParameterChanged(T1, )" for a call to the frame application, or
    // "u1.UpdateUI(700, <e/>)" for a call to the control u1.
    Text ToLogLine() const;
};

class CallLog
{
public:
    void Add(PeerCall call);

    // Returns the logged calls, one per line, and clears the log.
    Text TakeLines();

    // Waits until the log contains a line that starts with `linePrefix`, and returns the call on this line. The calling
    // thread handles incoming calls and messages while it waits. Throws std::runtime_error after one minute.
    PeerCall WaitForCall(std::u16string_view linePrefix);

    // Called when a wait times out. The tests use this function to report a failure, because a peer may catch the
    // exception that the wait throws. Set this function before the first wait.
    static inline std::function<void(const std::string& reason)> onWaitTimeout;

private:
    friend class ExpectedCall;

    std::mutex m_mutex; // Guards the members below.
    std::vector<PeerCall> m_calls;
    std::vector<ExpectedCall*> m_expectedCalls;
};

// Waits for a future call. Create this object before the action that causes the call.
class ExpectedCall
{
public:
    ExpectedCall(CallLog& log, std::u16string_view linePrefix);
    ExpectedCall(const ExpectedCall&) = delete;
    ExpectedCall& operator=(const ExpectedCall&) = delete;
    ~ExpectedCall();

    // Waits for the call and returns it. The calling thread handles other incoming calls and messages while it waits.
    // Throws std::runtime_error after one minute.
    PeerCall Wait();

private:
    friend class CallLog;

    CallLog& m_log;
    const Text m_linePrefix;
    PeerCall m_call; // Guarded by the log's mutex until m_hasArrived is set.
    Event m_hasArrived{Event::Reset::Manual};
};
