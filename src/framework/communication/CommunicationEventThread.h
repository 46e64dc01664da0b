// Receives the parent DTM's notifications about a connection on a separate event thread. The thread that sent a request
// is blocked until the response arrives.
#pragma once

#include "fdt/IFdtCommunicationEvents.h"
#include "platform/ComPtr.h"

#include <memory>

// The receiver of the parent's notifications. All functions except OnTransactionResponse() run on the event thread.
class ICommunicationEvents
{
public:
    virtual void OnAbort(const Text& communicationReference) noexcept = 0;

    // `parentVersion` is an XML document, or empty if the parent did not send its version.
    virtual void OnConnectResponse(const Text& invokeId, const Text& parentVersion, const Text& response) noexcept = 0;
    virtual void OnDisconnectResponse(const Text& invokeId, const Text& response) noexcept = 0;

    // Runs on the parent's thread, even in parallel with the functions above. Must not block the parent, for example by
    // a COM call to another thread.
    virtual void OnTransactionResponse(const Text& invokeId, const Text& response) noexcept = 0;

protected:
    ~ICommunicationEvents() = default;
};

struct EventThreadData;

// Does not use file descriptors, because hundreds of these objects in one process could exceed the limit.
class CCommunicationEventThread
{
public:
    CCommunicationEventThread() = default;
    CCommunicationEventThread(const CCommunicationEventThread&) = delete;
    CCommunicationEventThread& operator=(const CCommunicationEventThread&) = delete;
    ~CCommunicationEventThread() { Stop(); }

    // Has no effect if the event thread is already running. Throws CBaseException (ThreadNotCreated) on failure.
    void Start(ICommunicationEvents& target);

    // Stops the notifications, and waits until the target has handled the current one. Keeps handling incoming COM
    // calls in the meantime.
    void Stop();

    // Returns the callback to pass to the parent with a connect request, or null if the event thread is not running.
    ComPtr<IFdtCommunicationEvents> GetCallback() const;

    // Returns true if the event thread is waiting for a COM call to this thread. Waiting for the event thread would
    // then cause a deadlock.
    bool IsWaitingForThisThread() const;

private:
    std::shared_ptr<EventThreadData> m_sharedData;
};
