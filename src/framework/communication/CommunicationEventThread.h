// Receives the parent DTM's notifications about a connection, such as responses and aborts. Most notifications are
// handled on a separate event thread, because the thread that sent a request is blocked until the response arrives.
//
// The event thread uses no file descriptor, so a process can have hundreds of these objects.
#pragma once

#include "fdt/IFdtCommunicationEvents.h"
#include "platform/ComPtr.h"

#include <memory>

// Handles the parent's notifications. All functions except OnTransactionResponse() are called on the event thread.
// Implementations must handle their own errors, because errors are not reported to the parent.
class ICommunicationEvents
{
public:
    virtual void OnAbort(const Text& communicationReference) noexcept = 0;

    // `parentVersion` is an XML document, or empty if the parent did not send its version.
    virtual void OnConnectResponse(const Text& invokeId, const Text& parentVersion, const Text& response) noexcept = 0;
    virtual void OnDisconnectResponse(const Text& invokeId, const Text& response) noexcept = 0;

    // Called on the parent's thread, possibly while another of these functions is running. Must not block, and must not
    // call objects that belong to other threads.
    virtual void OnTransactionResponse(const Text& invokeId, const Text& response) noexcept = 0;

protected:
    ~ICommunicationEvents() = default;
};

struct EventThreadData;

class CCommunicationEventThread
{
public:
    CCommunicationEventThread() = default;
    CCommunicationEventThread(const CCommunicationEventThread&) = delete;
    CCommunicationEventThread& operator=(const CCommunicationEventThread&) = delete;
    ~CCommunicationEventThread() { Stop(); }

    // Starts the event thread and waits until it is ready. Has no effect if the thread is already running. Throws
    // CBaseException (ThreadNotCreated) on failure.
    void Start(ICommunicationEvents& target);

    // Stops the event thread. The target receives no notifications after this function returns. If the target is still
    // handling a notification, waits for it to finish, and keeps handling incoming calls and messages while waiting.
    void Stop();

    // Returns the callback to pass to the parent with a connect request, or null if the event thread is not running.
    ComPtr<IFdtCommunicationEvents> GetCallback() const;

    // Returns true if the event thread is blocked by a call to an object on the current thread.
    bool IsWaitingForThisThread() const;

private:
    std::shared_ptr<EventThreadData> m_sharedData;
};
