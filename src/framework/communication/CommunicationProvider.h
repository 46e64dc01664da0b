// The DTM's connection to the multiplexer. Updates the state of the DTM when the connection changes.
#pragma once

#include "framework/communication/ParentConnection.h"
#include "platform/ConnectionLock.h"

#include <deque>

class IJobHandlerBase;

class CCommunicationProvider final : public CParentConnection
{
public:
    ~CCommunicationProvider() { StopEventThread(); }

    // If the parent DTM aborts the connection, the event thread calls observer.CloseAllConnections(). `observer` must
    // outlive this object.
    void SetConnectionObserver(IJobHandlerBase& observer) { m_connectionObserver = &observer; }

    bool IsOnline() const;

    // Reserves the connection for this thread. Call ReleaseOwnership() once for each successful call.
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
    std::mutex m_stateChangesMutex; // Guards the members below. Never hold it while calling an observer.
    std::deque<StateChange> m_unreportedStateChanges;
    bool m_isReportingStateChanges = false;
};
