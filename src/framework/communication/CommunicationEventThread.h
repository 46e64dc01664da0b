// Handles the parent DTM's notifications on a separate thread. The thread that sent a request to the parent DTM cannot
// handle them, because it is blocked until the response arrives.
#pragma once

#include "fdt/IFdtCommunicationEvents.h"
#include "platform/ComPtr.h"

#include <memory>

// Receives the parent DTM's notifications on the event thread.
class ICommunicationEvents
{
public:
    virtual void OnAbort(const Text& communicationReference) noexcept = 0;

    // `parentVersion` is an XML document, or empty if the parent DTM did not send its version.
    virtual void OnConnectResponse(const Text& invokeId, const Text& parentVersion, const Text& response) noexcept = 0;
    virtual void OnDisconnectResponse(const Text& invokeId, const Text& response) noexcept = 0;

    // Unlike the functions above, this one is called on the parent DTM's thread. Return quickly, and make no COM calls
    // to other threads.
    virtual void OnTransactionResponse(const Text& invokeId, const Text& response) noexcept = 0;

protected:
    ~ICommunicationEvents() = default;
};

struct EventThreadData;

// The event thread must not keep file descriptors open, because a process may have hundreds of event threads.
class CCommunicationEventThread
{
public:
    CCommunicationEventThread() = default;
    CCommunicationEventThread(const CCommunicationEventThread&) = delete;
    CCommunicationEventThread& operator=(const CCommunicationEventThread&) = delete;
    ~CCommunicationEventThread() { Stop(); }

    // Throws CBaseException (ThreadNotCreated) on failure.
    void Start(ICommunicationEvents& target);

    // Stops the event thread. If an ICommunicationEvents function is still running, waits for it to return, and handles
    // incoming COM calls in the meantime.
    void Stop();

    // Returns the callback for connect requests, or null if the event thread is not running.
    ComPtr<IFdtCommunicationEvents> GetCallback() const;

    // Returns true if waiting for the event thread would cause a deadlock.
    bool IsWaitingForThisThread() const;

private:
    std::shared_ptr<EventThreadData> m_sharedData;
};
