// Receives the parent DTM's notifications about a connection on a separate event thread, because the thread that sent a
// request is blocked.
#pragma once

#include "fdt/IFdtCommunicationEvents.h"
#include "platform/ComPtr.h"

#include <memory>

// Handles the parent's notifications on the event thread, except OnTransactionResponse(). Errors are not reported to
// the parent.
class ICommunicationEvents
{
public:
    virtual void OnAbort(const Text& communicationReference) noexcept = 0;

    // `parentVersion` is an XML document, or empty if the parent did not send its version.
    virtual void OnConnectResponse(const Text& invokeId, const Text& parentVersion, const Text& response) noexcept = 0;
    virtual void OnDisconnectResponse(const Text& invokeId, const Text& response) noexcept = 0;

    // Called on the parent's thread, possibly while a function above is running. Must not block, and must not call
    // objects that belong to another thread.
    virtual void OnTransactionResponse(const Text& invokeId, const Text& response) noexcept = 0;

protected:
    ~ICommunicationEvents() = default;
};

struct EventThreadData;

// Must not use file descriptors, because a process can have hundreds of these objects.
class CCommunicationEventThread
{
public:
    CCommunicationEventThread() = default;
    CCommunicationEventThread(const CCommunicationEventThread&) = delete;
    CCommunicationEventThread& operator=(const CCommunicationEventThread&) = delete;
    ~CCommunicationEventThread() { Stop(); }

    // Has no effect if the event thread is already running. Throws CBaseException (ThreadNotCreated) on failure.
    void Start(ICommunicationEvents& target);

    // Waits until the current notification has been handled, and handles incoming calls while waiting. The target
    // receives no further notifications.
    void Stop();

    // Returns the callback to pass to the parent with a connect request, or null if the event thread is not running.
    ComPtr<IFdtCommunicationEvents> GetCallback() const;

    // If this returns true, do not wait for the event thread: it is blocked by a call to an object on this thread.
    bool IsWaitingForThisThread() const;

private:
    std::shared_ptr<EventThreadData> m_sharedData;
};
