// Receives the notifications that the parent DTM sends about a connection, such as responses and aborts. They arrive on
// a separate thread, the event thread, because the thread that sends a request does not accept incoming calls while it
// waits for the response.
//
// The event thread uses no file descriptor, so a process can have hundreds of these objects.
#pragma once

#include "fdt/IFdtCommunicationEvents.h"
#include "platform/ComPtr.h"

#include <memory>

// Handles the notifications from the parent. Implementations must handle all errors themselves, because the parent
// cannot react to them. All functions except OnTransactionResponse() are called on the event thread.
class ICommunicationEvents
{
public:
    virtual void OnAbort(const Text& communicationReference) noexcept = 0;

    // `parentVersion` is an XML document, or empty if the parent has not sent its version.
    virtual void OnConnectResponse(const Text& invokeId, const Text& parentVersion, const Text& response) noexcept = 0;
    virtual void OnDisconnectResponse(const Text& invokeId, const Text& response) noexcept = 0;

    // Called on the parent's thread, possibly while one of the other functions is running. Must not wait, and must not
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
    // CBaseException (ThreadNotCreated) if the thread cannot be started.
    void Start(ICommunicationEvents& target);

    // Stops the event thread. Afterwards, the target receives no more notifications, even if the parent keeps the
    // callback object. If another thread is currently calling the target, waits until that call has returned, and
    // serves incoming calls in the meantime.
    void Stop();

    // Returns the object to pass to the parent in a connect request. The parent sends its notifications to this object.
    // Returns null if the event thread is not running.
    ComPtr<IFdtCommunicationEvents> GetCallback() const;

    // Returns true if the calling thread is serving a call from the event thread. The event thread is then blocked
    // until that call returns.
    bool IsWaitingForThisThread() const;

private:
    std::shared_ptr<EventThreadData> m_state;
};
