// Tells the frame and the open user interfaces when the DTM goes online or offline.
#pragma once

#include "framework/StateTracker.h"
#include "framework/frame/PostedEvents.h"

#include <vector>

class IContainerServices;
class IDTMStatus;
class IUIManager;

class COnlineStateObserver final : public IStateObserver
{
public:
    // Both on the DTM's thread.
    void Initialize(IUnknown& dtm, CStateTracker& tracker, IContainerServices& container, IDTMStatus& status,
                    IUIManager& userInterfaces);
    void Terminate();
    void WaitUntilTold(std::chrono::milliseconds longest) { m_posted.WaitUntilTold(longest); }

private:
    void OnStateChanged(DTMState oldState, DTMState newState, const Text& reason) override;
    void TellFrame(DTMState oldState, DTMState newState, const Text& reason) const;
    void UseIDtmEvents(DTMState oldState, DTMState newState) const;
    void UseIDtmEvents2(DTMState oldState, DTMState newState, const Text& reason) const;
    Text MakeTransitionDocument(DTMState oldState, DTMState newState, const Text& reason) const;

    IContainerServices* m_container = nullptr;
    IDTMStatus* m_status = nullptr;
    IUIManager* m_userInterfaces = nullptr;
    PostedEvents m_posted; // Not those of the messages: an open one would hide the state.
    std::vector<CStateTracker::Registration> m_registrations;
};
