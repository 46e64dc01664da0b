// The DTM's connection to the multiplexer. Whenever the state of this connection changes, the DTM's state changes with
// it.
#pragma once

#include "framework/communication/ParentConnection.h"
#include "platform/ConnectionLock.h"

#include <deque>

class IJobHandlerBase;

class CCommunicationProvider final : public CParentConnection
{
public:
    ~CCommunicationProvider() { StopEventThread(); }

    // Sets the observer whose CloseAllConnections() is called if the parent DTM aborts the connection. The observer
    // must outlive this object.
    void SetConnectionObserver(IJobHandlerBase& observer) { m_connectionObserver = &observer; }

    bool IsOnline() const; // Always false before Initialize() and after Shutdown().

    // Reserves the connection for the calling thread until ReleaseOwnership() is called. Returns false if another
    // thread still owns the connection after `timeout`.
    bool WaitForOwnership(std::chrono::milliseconds timeout) { return m_ownershipLock.Acquire(timeout); }
    void ReleaseOwnership() { m_ownershipLock.Release(); }

private:
    void VerifyCondition(DTMCondition condition) const override;
    void OnStateChanging(ProviderState state) override;
    void ReportStateChanges() noexcept override;
    void OnConnectionAborted() override;

    ConnectionLock m_ownershipLock;
    std::atomic<IJobHandlerBase*> m_connectionObserver = nullptr;

    struct StateChange
    {
        DTMState from, to;
        bool isCausedByAbort;
    };
    std::mutex m_stateChangesMutex; // Guards the members below. Unlock it before notifying observers.
    std::deque<StateChange> m_unreportedStateChanges;
    bool m_isReportingStateChanges = false;
};
