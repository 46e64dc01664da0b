// The DTM's connection to its own device, through the parent. The DTM's state is always that of the connection:
// GoingOnline, Online, GoingOffline and back to CommunicationSet.
#pragma once

#include "framework/communication/ParentConnection.h"
#include "platform/ConnectionLock.h"

#include <deque>

class IJobHandlerBase;

class CCommunicationProvider final : public CParentConnection
{
public:
    ~CCommunicationProvider() { Stop(); }

    // Hears when the parent closes the connection, before anybody else, on the event thread. It must outlive the
    // provider: a Shutdown does not wait for a call that is under way.
    void SetConnectionObserver(IJobHandlerBase& observer) { m_observer = &observer; }

    bool IsOnline() const; // The DTM is, by this connection.

    // One at a time uses the connection. The ownership belongs to a thread, which may take it again.
    bool WaitForOwnership(std::chrono::milliseconds longest) { return m_ownership.Acquire(longest); }
    void ReleaseOwnership() { m_ownership.Release(); }

private:
    void VerifyCondition(DTMCondition condition) const override;
    void OnConnectionChanging(ProviderState state) override;
    void TellChanges() noexcept override;
    void OnConnectionAborted() override;

    ConnectionLock m_ownership;
    std::atomic<IJobHandlerBase*> m_observer = nullptr;

    struct Change
    {
        DTMState from, to;
        bool isAbort;
    };
    std::mutex m_tellingMutex; // Guards the members below. Never held while anybody is told.
    std::deque<Change> m_untold;
    bool m_isTelling = false;
};
