// Receives what the parent tells of a connection, on a thread of its own: the one that asked waits and serves nothing.
// It costs no descriptor, so hundreds may stand side by side.
#pragma once

#include "fdt/IFdtCommunicationEvents.h"
#include "platform/ComPtr.h"

#include <memory>

// The parent's answers. A failure is ours, not the parent's, so it ends here. All but the last come on the event
// thread.
class ICommunicationEvents
{
public:
    virtual void OnAbort(const Text& communicationReference) noexcept = 0;
    // `parentVersion` is a document, empty if the parent told none.
    virtual void OnConnectResponse(const Text& invokeId, const Text& parentVersion, const Text& response) noexcept = 0;
    virtual void OnDisconnectResponse(const Text& invokeId, const Text& response) noexcept = 0;

    // On the parent's thread, possibly beside one of the others: must neither wait nor call anybody.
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

    // Returns when the thread is ready. Does nothing the second time. Throws CBaseException ThreadNotCreated.
    void Start(ICommunicationEvents& target);

    // The target hears nothing afterwards; this thread serves calls if it has to wait for that. The event thread ends,
    // too, also if the parent keeps the callback.
    void Stop();

    // What a connect request hands to the parent, for the calling thread. Null if there is none.
    ComPtr<IFdtCommunicationEvents> GetCallback() const;

    // Whether it is waiting for a call that the calling thread is serving.
    bool IsWaitingForThisThread() const;

private:
    std::shared_ptr<CommunicationEventState> m_state;
};
