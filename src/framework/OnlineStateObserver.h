// Notifies the frame application and the open user interfaces when the DTM goes online or offline.
#pragma once

#include "framework/StateTracker.h"
#include "framework/frame/FrameEventQueue.h"

#include <vector>

class IContainerServices;
class IDTMStatus;
class IUIManager;

class COnlineStateObserver final : public IStateObserver
{
public:
    // Initialize() and Terminate() must be called on the DTM's thread.
    void Initialize(IUnknown& dtm, CStateTracker& tracker, IContainerServices& container, IDTMStatus& status,
                    IUIManager& userInterfaces);
    void Terminate();
    void WaitUntilFrameNotified(std::chrono::milliseconds timeout) { m_eventQueue.WaitUntilFrameNotified(timeout); }

private:
    void OnStateChanged(DTMState oldState, DTMState newState, const Text& reason) override;
    void NotifyFrame(DTMState oldState, DTMState newState, const Text& reason) const;
    void UseIDtmEvents(DTMState oldState, DTMState newState) const;
    void UseIDtmEvents2(DTMState oldState, DTMState newState, const Text& reason) const;
    Text MakeTransitionDocument(DTMState oldState, DTMState newState, const Text& reason) const;

    IContainerServices* m_container = nullptr;
    IDTMStatus* m_status = nullptr;
    IUIManager* m_userInterfaces = nullptr;

    // State changes have their own queue, because a message box in the frame application can block FrameNotifier's
    // queue.
    FrameEventQueue m_eventQueue;
    std::vector<CStateTracker::Registration> m_registrations;
};
