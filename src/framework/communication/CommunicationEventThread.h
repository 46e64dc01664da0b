// Receives the parent's notifications about a connection on a separate event thread, because the thread that sends a
// request does not serve calls while it waits for the response. The event thread uses no file descriptor, so a process
// can have hundreds of these objects.
#pragma once

#include "fdt/IFdtCommunicationEvents.h"
#include "platform/ComPtr.h"

#include <memory>

// The notifications from the parent. Implementations must handle all errors themselves, because the parent cannot react
// to them. All functions except OnTransactionResponse are called on the event thread.
class ICommunicationEvents
{
public:
    virtual void OnAbort(const Text& communicationReference) noexcept = 0;

    // `parentVersion` is an XML document, or empty if the parent has not sent its version.
    virtual void OnConnectResponse(const Text& invokeId, const Text& parentVersion, const Text& response) noexcept = 0;
    virtual void OnDisconnectResponse(const Text& invokeId, const Text& response) noexcept = 0;

    // Called on the parent's thread, possibly while one of the other functions is running. Must neither wait nor call
    // objects of other threads.
    virtual void OnTransactionResponse(const Text& invokeId, const Text& response) noexcept = 0;

protected:
    ~ICommunicationEvents() = default;
};

struct CommunicationEventState;

class CCommunicationEventThread
{
public:
    CCommunicationEventThread() = default;
    CCommunicationEventThread(const CCommunicationEventThread&) = delete;
    CCommunicationEventThread& operator=(const CCommunicationEventThread&) = delete;
    ~CCommunicationEventThread() { Stop(); }

    // Starts the event thread, unless it is already running, and waits until it is ready. Throws CBaseException
    // (ThreadNotCreated).
    void Start(ICommunicationEvents& target);

    // Stops the event thread. The target then receives no more notifications, even if the parent keeps the callback
    // object. If another thread is currently calling the target, waits until that call has returned, and serves calls
    // and messages in the meantime.
    void Stop();

    // Returns the callback object that must be passed to the parent with a connect request. Returns null if the event
    // thread is not running.
    ComPtr<IFdtCommunicationEvents> GetCallback() const;

    // Returns true if the calling thread is serving a call from the event thread.
    bool IsWaitingForThisThread() const;

private:
    std::shared_ptr<CommunicationEventState> m_state;
};
