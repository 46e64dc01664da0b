/*
 * Observes the DTM's state changes and passes them on along two paths. OnStateChanged() queues a
 * call of NotifyFrame() for the frame application and then updates the open user interfaces
 * itself. When the queue runs that call, the frame's FDT version decides between a plain
 * online/offline flag and an XML document with both states. Initialize() has to come first,
 * because it sets the pointers that the other methods use without a null check. Failures towards
 * the frame are logged and have no effect on the DTM's state.
 */
#include "framework/OnlineStateObserver.h"

#include "common/Conversions.h"
#include "fdt/IDtmEvents.h"
#include "fdt/IDtmEvents2.h"
#include "framework/DTMStatus.h"
#include "framework/base/BaseException.h"
#include "framework/base/Logger.h"
#include "framework/base/XMLLoader.h"
#include "framework/base/XMLUtilities.h"
#include "framework/frame/IContainerServices.h"

#include <optional>

namespace {

// These are target states, so a transition into a state that is not listed here never reaches
// OnStateChanged(). Configured is listed for the user interfaces, although the frame application
// is not told about it.
constexpr DTMState c_observedStates[] = {DTMState::Online, DTMState::CommunicationSet, DTMState::GoingOffline,
                                         DTMState::GoingOnline, DTMState::Configured};

// Both `fdt:dtmStateMachine` attributes must exist here, even though they are empty, because
// MakeTransitionDocument() selects them by XPath and fills them in.
constexpr std::u16string_view c_transitionTemplate =
    u"<FDT xmlns='x-schema:DTMStateSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml' >\t<DtmStateTransition>"
    u"\t\t<PreviousState fdt:dtmStateMachine='' />\t\t<CurrentState fdt:dtmStateMachine='' />"
    u"</DtmStateTransition></FDT>";

Text GetFdtStateText(DTMState state)
{
    switch (state) {
    case DTMState::Online:
        return u"online";
    case DTMState::GoingOnline:
        return u"goingOnline";
    case DTMState::GoingOffline:
        return u"goingOffline";
    case DTMState::CommunicationSet:
        return u"communicationSet";
    default:
        return {}; // Changes to or from Configured are not reported.
    }
}

// Returns true if the DTM has gone online, false if offline, and nullopt for other transitions.
std::optional<bool> GetOnlineStateToReport(DTMState oldState, DTMState newState)
{
    // Going from GoingOnline to Online gives true. Online or GoingOffline to CommunicationSet
    // gives false, so a connection that breaks without passing GoingOffline is reported too.
    // GoingOnline to CommunicationSet gives nullopt: the attempt failed, and the DTM was never
    // online.
    if (oldState == DTMState::GoingOnline && newState == DTMState::Online) return true;
    const bool wasOnline = oldState == DTMState::Online || oldState == DTMState::GoingOffline;
    if (wasOnline && newState == DTMState::CommunicationSet) return false;
    return {};
}

void LogFailure(const IDTMStatus& status, const SourceLocation& here, HRESULT result)
{
    if (Succeeded(result)) return;
    GetLogger().Log(LogLevel::Error, status.GetTag(), here, u"Failed!", CConversions::long_to_string(result));
}

} // namespace

void COnlineStateObserver::Initialize(IUnknown& dtm, CStateTracker& tracker, IContainerServices& container,
                                      IDTMStatus& status, IUIManager& userInterfaces)
{
    // The queue and the pointers must be ready before the first registration, since a state change
    // on another thread can call OnStateChanged() as soon as an observer is registered.
    m_eventQueue.Open(dtm);
    m_container = &container;
    m_status = &status;
    m_userInterfaces = &userInterfaces;
    for (const DTMState state : c_observedStates)
        m_registrations.push_back(tracker.RegisterStateObserver(state, *this));
}

void COnlineStateObserver::Terminate()
{
    // Clearing the registrations waits for calls of OnStateChanged() on other threads. Closing the
    // queue first would let such a call add an event to a closed queue.
    m_registrations.clear();
    m_eventQueue.Close();
}

// The queued event holds copies of the states and of `reason`, because it can run after this call
// has returned. The frame application is also told of transitions that are already outdated, so it
// sees the whole sequence, while the user interfaces skip them.
void COnlineStateObserver::OnStateChanged(DTMState oldState, DTMState newState, const Text& reason)
{
    // The frame application may block while it shows a message box, so notify it through a queue.
    if (oldState != DTMState::Configured && newState != DTMState::Configured)
        m_eventQueue.AddEvent([this, oldState, newState, reason] { NotifyFrame(oldState, newState, reason); });
    // Do not show an outdated state.
    if (m_status->GetState() != newState) return;
    // Falling back to CommunicationSet with a reason means that the connection was lost or could
    // not be made. Without a reason, the same state is shown under its normal name.
    const bool isAborted = newState == DTMState::CommunicationSet && !reason.empty();
    SendDTMInfoToUserInterfaces(*m_userInterfaces, u"state", isAborted ? u"Aborted" : StateToText(newState));
}

void COnlineStateObserver::NotifyFrame(DTMState oldState, DTMState newState, const Text& reason) const
{
    // The interface for FDT 1.2 has no parameter for the reason, so it is dropped there.
    if (m_status->GetFdtVersion() == FdtVersion::V1_2)
        UseIDtmEvents(oldState, newState);
    else
        UseIDtmEvents2(oldState, newState, reason);
}

void COnlineStateObserver::UseIDtmEvents(DTMState oldState, DTMState newState) const
try {
    const std::optional<bool> isOnline = GetOnlineStateToReport(oldState, newState);
    if (!isOnline) return;
    const auto events = m_container->GetContainer().As<IDtmEvents>();
    const Bstr systemTag(m_status->GetSystemTag());
    // A container without IDtmEvents counts as a failed call, so that the missing notification
    // shows up in the log.
    LogFailure(*m_status, u"COnlineStateObserver::UseIDtmEvents",
               events ? events->OnOnlineStateChanged(systemTag.Get(), ToVariantBool(*isOnline)) : E_FAIL);
} catch (...) {
    LogException(m_status->GetTag());
}

void COnlineStateObserver::UseIDtmEvents2(DTMState oldState, DTMState newState, const Text& reason) const
try {
    const auto events = m_container->GetContainer().As<IDtmEvents2>();
    // Stays E_FAIL if the container does not offer IDtmEvents2, which is then logged like a
    // rejected call.
    HRESULT result = E_FAIL;
    if (events) {
        const Bstr document(MakeTransitionDocument(oldState, newState, reason));
        result = events->OnStateTransition(Bstr(m_status->GetSystemTag()).Get(), document.Get());
    }
    LogFailure(*m_status, u"COnlineStateObserver::UseIDtmEvents2", result);
} catch (...) {
    LogException(m_status->GetTag());
}

Text COnlineStateObserver::MakeTransitionDocument(DTMState oldState, DTMState newState, const Text& reason) const
{
    // A reason that cannot be parsed is logged, and `error` stays empty. The transition is still
    // reported, just without the communication error.
    XmlNode error;
    try {
        if (!reason.empty())
            error = GetXMLLoader().LoadFromString(reason, false).SelectOne(u"//fdt:CommunicationError");
    } catch (...) {
        LogException(m_status->GetTag());
    }

    const XmlDocument document = GetXMLLoader().LoadFromString(c_transitionTemplate, false);
    // The node belongs to the document parsed from `reason`, so a copy goes into this one.
    if (error) CXMLUtilities::InsertNode(document, u"//DtmStateTransition", error.Clone());
    CXMLUtilities::SetNodeValue(document, u"//PreviousState/@fdt:dtmStateMachine", GetFdtStateText(oldState));
    CXMLUtilities::SetNodeValue(document, u"//CurrentState/@fdt:dtmStateMachine", GetFdtStateText(newState));
    const Text xml = document.ToXml();
    GetLogger().Log(LogLevel::LibraryTrace, m_status->GetTag(), u"COnlineStateObserver::MakeTransitionDocument", xml);
    return xml;
}
