// What the peers of a test or program were called with, in the order of arrival. They share one log. Any thread.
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
    Text peer; // Empty for the frame.
    Text method;
    std::vector<Text> arguments;
    unsigned long thread = 0; // Served the call.

    Text Line() const; // "OnParameterChanged(T1, )" of the frame, "u1.UpdateUI(700, <e/>)" of a control.
};

class CallLog
{
public:
    void Add(PeerCall call);

    // What came since the last Take, a line each.
    Text Take();

    // The first call whose line begins so, of those that were not taken yet. Serves the thread's calls and messages
    // until it comes; throws std::runtime_error if it does not within a minute.
    PeerCall WaitFor(std::u16string_view beginning);

    // Hears of each wait that was in vain, also where a peer's answer swallows the exception. Set before anyone waits.
    static inline std::function<void(const std::string& reason)> onVainWait;

private:
    friend class ExpectedCall;

    std::mutex m_mutex; // Guards the members below.
    std::vector<PeerCall> m_calls;
    std::vector<ExpectedCall*> m_expected;
};

// A call that is to come from now on. Made before whatever causes the call, so that it is neither missed nor taken for
// an older one.
class ExpectedCall
{
public:
    ExpectedCall(CallLog& log, std::u16string_view beginning);
    ExpectedCall(const ExpectedCall&) = delete;
    ExpectedCall& operator=(const ExpectedCall&) = delete;
    ~ExpectedCall();

    PeerCall Wait(); // As CallLog::WaitFor does.

private:
    friend class CallLog;

    CallLog& m_log;
    const Text m_beginning;
    PeerCall m_call; // Guarded by the log until m_hasCome.
    Event m_hasCome{Event::Reset::Manual};
};
