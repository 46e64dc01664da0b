// Receives the parent DTM's notifications on a separate event thread, because the thread that sent the request is
// blocked until the response arrives.
#pragma once

#include "fdt/IFdtCommunicationEvents.h"
#include "platform/ComPtr.h"

#include <memory>

// The receiver of the parent DTM's notifications. All functions except OnTransactionResponse() run on the event thread.
class ICommunicationEvents
{
public:
    virtual void OnAbort(const Text& communicationReference) noexcept = 0;

    // `parentVersion` is an XML document, or empty if the parent DTM did not send its version.
    virtual void OnConnectResponse(const Text& invokeId, const Text& parentVersion, const Text& response) noexcept = 0;
    virtual void OnDisconnectResponse(const Text& invokeId, const Text& response) noexcept = 0;

    // Called on the parent DTM's thread, possibly while one of the functions above is running. Return quickly and do
    // not make COM calls to other threads, because the parent DTM is waiting for this call.
    virtual void OnTransactionResponse(const Text& invokeId, const Text& response) noexcept = 0;

protected:
    ~ICommunicationEvents() = default;
};

struct EventThreadData;

// Runs the thread that delivers communication events. It uses a condition variable to wake the thread, because a
// process with hundreds of these objects could run out of file descriptors.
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

    // Returns the callback to pass to the parent DTM with a connect request, or null if the event thread is not
    // running.
    ComPtr<IFdtCommunicationEvents> GetCallback() const;

    // Returns true if the event thread is blocked in a COM call that this thread is handling. Waiting for the event
    // thread would then deadlock.
    bool IsWaitingForThisThread() const;

private:
    std::shared_ptr<EventThreadData> m_sharedData;
};
