/*
 * Keeps the call log and wakes the threads that wait for a call. Add() compares the new call's log
 * line with the prefixes of the registered ExpectedCall objects, gives matching ones a copy, sets
 * their events and then stores the call. An ExpectedCall stays registered for its whole lifetime,
 * and the log's mutex guards both lists.
 */
#include "peers/frame/CallLog.h"

#include <algorithm>
#include <chrono>
#include <stdexcept>

Text PeerCall::ToLogLine() const
{
    Text line = peer.empty() ? method : peer + u"." + method;
    line += u"(";
    for (std::size_t i = 0; i < arguments.size(); ++i)
        line += (i > 0 ? u", " : u"") + arguments[i];
    return line + u")";
}

void CallLog::Add(PeerCall call)
{
    const Text line = call.ToLogLine();
    const std::lock_guard lock(m_mutex);
    for (ExpectedCall* expected : m_expectedCalls) {
        // A filled method name marks a wait that already has its call, so later matches do not
        // overwrite what Wait() reads without the lock.
        if (!line.starts_with(expected->m_linePrefix) || !expected->m_call.method.empty()) continue;
        expected->m_call = call;
        expected->m_hasArrived.Set();
    }
    m_calls.push_back(std::move(call));
}

Text CallLog::TakeLines()
{
    const std::lock_guard lock(m_mutex);
    Text lines;
    for (const PeerCall& call : m_calls)
        lines += call.ToLogLine() + u"\n";
    m_calls.clear();
    return lines;
}

PeerCall CallLog::WaitForCall(std::u16string_view linePrefix)
{
    // Registered before the search, so that a call arriving between the search and the wait is not
    // missed. The lock must end before Wait(), because Add() needs it.
    ExpectedCall next(*this, linePrefix);
    {
        const std::lock_guard lock(m_mutex);
        const auto found = std::ranges::find_if(
            m_calls, [&](const PeerCall& call) { return call.ToLogLine().starts_with(linePrefix); });
        if (found != m_calls.end()) return *found;
    }
    return next.Wait();
}

ExpectedCall::ExpectedCall(CallLog& log, std::u16string_view linePrefix) : m_log(log), m_linePrefix(linePrefix)
{
    const std::lock_guard lock(m_log.m_mutex);
    m_log.m_expectedCalls.push_back(this);
}

ExpectedCall::~ExpectedCall()
{
    const std::lock_guard lock(m_log.m_mutex);
    std::erase(m_log.m_expectedCalls, this);
}

PeerCall ExpectedCall::Wait()
{
    if (WaitForObjectPumpingMessages(m_hasArrived, std::chrono::minutes(1))) return m_call;
    // Building the message also empties the log, because TakeLines() clears it.
    const std::string reason =
        "The call " + ToUtf8(m_linePrefix) + " has not arrived. The log contains:\n" + ToUtf8(m_log.TakeLines());
    if (CallLog::onWaitTimeout) CallLog::onWaitTimeout(reason);
    throw std::runtime_error(reason);
}
