// The implementation of Apartment. Internal to the platform library.
#pragma once

#include "platform/Apartment.h"
#include "platform/ComError.h"
#include "platform/DescriptorSet.h"
#include "platform/MessageLoop.h"
#include "platform/Unknown.h"
#include "platform/Waiter.h"

#include <cstdint>
#include <deque>
#include <map>
#include <vector>

class ApartmentQueue;

// A COM call to another thread. The calling thread owns this struct and waits for the result.
struct PendingCall
{
    std::uint64_t objectId;                           // From ApartmentQueue::ExportObject().
    HRESULT (*work)(void* context, IUnknown* object); // Calls a method of `object`.
    void* workContext;
    std::shared_ptr<ApartmentQueue> caller;

    // The outcome of the call, guarded by `caller->m_mutex`.
    bool hasResult = false;
    HRESULT result = S_OK;
    std::optional<ErrorInfo> errorInfo = {};
};

class ApartmentQueue final : public Apartment, public Waiter
{
public:
    static std::shared_ptr<ApartmentQueue> Current();        // Returns null if the thread has no apartment.
    static std::shared_ptr<ApartmentQueue> CurrentOrThrow(); // Throws ComError if the thread has no apartment.

    // The following functions are thread-safe.

    bool Post(std::function<void()> message) override;
    bool QuitMessageLoop() override;
    bool IsWaitingForCurrentThread() const override;
    void Wake() override;

    // Queues a call for the apartment's thread. The call fails with RPC_E_DISCONNECTED if the apartment has ended.
    void Submit(PendingCall& call);

    void PostRelease(std::uint64_t objectId);

    // The following functions must be called on the apartment's own thread.

    // Lets other threads call `object`, and returns its id. Keeps `object` alive until PostRelease() is called or the
    // apartment ends.
    std::uint64_t ExportObject(IUnknown* object);

    IUnknown* FindExportedObject(std::uint64_t objectId);

    // Stops other threads from calling `object`: their calls fail from now on. Call this function at the very end of
    // the object's destructor, because earlier code in the destructor may still pass the object to other threads.
    void RemoveExportedObject(IUnknown* object);

    // While waiting, handles calls from other threads, but not messages from Post().
    void WaitForResult(PendingCall& call);

    void RunMessageLoop();
    void DispatchPendingMessages();

    // Handles pending COM calls and messages. If SetOtherEventLoop() has set another event loop, such as Qt's, also
    // handles the events of that loop.
    void PumpEventLoopsOnce();

    // Returns early after handling a call, message or event.
    void Sleep(const Deadline& deadline) override;

    void RunAfterIncomingCalls(std::function<void()> work);

    DescriptorSet& GetDescriptorSet();
    void SetOtherEventLoop(MessageLoop::OtherEventLoop loop);

    void EndApartment();

private:
    struct QueuedItem
    {
        // Calls and messages share one sequence of numbers, so that they can be handled in order of arrival.
        std::uint64_t sequenceNumber;
        std::function<void()> run;
    };
    using Queue = std::deque<QueuedItem>;
    static constexpr std::uint64_t c_maxSequenceNumber = ~std::uint64_t{0};

    bool Push(Queue& queue, std::function<void()> run);
    static std::function<void()> Pop(Queue& queue);

    // Handles the oldest call or message with a sequence number below `endNumber`. Returns false if there is none.
    bool HandleNextItem(std::uint64_t endNumber = c_maxSequenceNumber);

    bool TryTakeQuitRequest();
    void PostDescriptorCallbacks(std::chrono::milliseconds timeout);
    void WaitAndHandleItem(const Deadline& deadline);
    bool HasWork() const { return m_wasWoken || !m_incomingCalls.empty() || !m_messages.empty(); }

    // Makes the message loop's file descriptor readable if there is work to do, so that epoll_wait() returns. The
    // caller must hold m_mutex.
    void UpdateWorkDescriptor();

    void HandleIncomingCall(PendingCall& call) noexcept;
    void ReleaseExportedObject(std::uint64_t objectId) noexcept;
    static void SetResult(PendingCall& call, HRESULT result, std::optional<ErrorInfo> errorInfo);

    std::mutex m_mutex; // Guards the members below, up to m_descriptors.
    std::condition_variable m_wakeSignal;
    Queue m_incomingCalls; // Calls from other threads, and requests to release exported objects.
    Queue m_messages;
    std::uint64_t m_nextSequenceNumber = 0;

    // The sequence numbers of pending requests to quit the message loop.
    std::deque<std::uint64_t> m_quitSequenceNumbers;

    bool m_wasWoken = false; // Tells the thread to check for quit requests and signalled events.
    bool m_hasEnded = false;
    std::map<std::uint64_t, IUnknown*> m_exportedObjects;
    std::uint64_t m_nextObjectId = 0;
    std::unique_ptr<DescriptorSet> m_descriptors; // Created by the apartment's own thread on first use.

    MessageLoop::OtherEventLoop m_otherEventLoop;

    // The callers of the COM calls that this thread is handling. If calls are nested, the outermost caller is first.
    std::vector<const ApartmentQueue*> m_activeCallers;
    std::vector<std::function<void()>> m_workAfterIncomingCalls;
};
