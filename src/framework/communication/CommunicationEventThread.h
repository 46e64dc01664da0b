// Runs a separate thread that handles the parent DTM's notifications. The thread that sent a request cannot handle
// them, because it is blocked until the response arrives.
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

    // Runs on the parent DTM's thread, maybe at the same time as the functions above. The parent DTM is waiting, so
    // return quickly, and make no COM calls to other threads.
    virtual void OnTransactionResponse(const Text& invokeId, const Text& response) noexcept = 0;

protected:
    ~ICommunicationEvents() = default;
};

struct EventThreadData;

// Starts and stops the event thread. The event thread must not keep file descriptors open, because a process with
// hundreds of these objects could run out of descriptors.
class CCommunicationEventThread
{
public:
    CCommunicationEventThread() = default;
    CCommunicationEventThread(const CCommunicationEventThread&) = delete;
    CCommunicationEventThread& operator=(const CCommunicationEventThread&) = delete;
    ~CCommunicationEventThread() { Stop(); }

    // Has no effect if the event thread is already running. Throws CBaseException (ThreadNotCreated) on failure.
    void Start(ICommunicationEvents& target);

    // Stops notifying the target. If the target is handling a notification, waits for it to finish, and handles
    // incoming COM calls in the meantime.
    void Stop();

    // Returns the callback to pass to the parent DTM with a connect request, or null if the event thread is not
    // running.
    ComPtr<IFdtCommunicationEvents> GetCallback() const;

    // Returns true if the event thread is waiting for the current thread to finish a COM call. In that case, the
    // current thread must not wait for the event thread, because both threads would hang.
    bool IsWaitingForThisThread() const;

private:
    std::shared_ptr<EventThreadData> m_sharedData;
};
