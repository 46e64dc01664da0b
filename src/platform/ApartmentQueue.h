// The implementation of an apartment. Internal to the platform library.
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

// A call to an object of another thread. It is stored on the stack of the caller, which waits until the call has been
// answered.
struct PendingCall
{
    std::uint64_t objectId; // The id that ExportObject returned.
    HRESULT (*work)(void* context, IUnknown* object);
    void* context;
    std::shared_ptr<ApartmentQueue> caller;

    // Guarded by the mutex of `caller`.
    bool isAnswered = false;
    HRESULT result = S_OK;
    std::optional<ErrorInfo> errorInfo = {};
};

class ApartmentQueue final : public Apartment, public Waiter
{
public:
    // Returns the apartment of the calling thread. If the thread has none, Current returns null and Required throws
    // ComError.
    static std::shared_ptr<ApartmentQueue> Current();
    static std::shared_ptr<ApartmentQueue> Required();

    // The following functions are thread-safe.

    bool Post(std::function<void()> message) override;
    bool Quit() override;
    bool IsWaitingForThisThread() const override;
    void Wake() override;

    // If the apartment has ended, the call is answered immediately with RPC_E_DISCONNECTED.
    void Submit(PendingCall& call);

    void PostRelease(std::uint64_t objectId);

    // The following functions must be called on the apartment's own thread.

    // ExportObject adds a reference to an object on behalf of other threads, and returns an id for the object. The
    // reference is held until PostRelease is called or the apartment ends. From then on, FindExportedObject returns
    // null for the id.
    std::uint64_t ExportObject(IUnknown* object);
    IUnknown* FindExportedObject(std::uint64_t objectId);

    // Must be called when the object is destroyed while it is still exported.
    void ForgetExportedObject(IUnknown* object);

    // Serves calls while it waits. Messages stay queued.
    void WaitForAnswer(PendingCall& call);

    void Run();
    void DispatchPending();
    void Pump();

    // Waits until there is work or `deadline` has passed, then serves at most one call or message. If a foreign loop is
    // set, that loop waits and serves instead.
    void Sleep(const Deadline& deadline) override;

    void RunAfterServedCalls(std::function<void()> work);

    DescriptorSet& Descriptors();
    void SetForeignLoop(MessageLoop::ForeignLoop loop);

    void End();

private:
    struct Item
    {
        // Calls and messages share one sequence of numbers, so that they can be served in order of arrival.
        std::uint64_t number;
        std::function<void()> run;
    };
    using Queue = std::deque<Item>;
    static constexpr std::uint64_t c_all = ~std::uint64_t{0};

    bool Push(Queue& queue, std::function<void()> run);
    static std::function<void()> Pop(Queue& queue);

    // Serves the oldest call or message whose number is lower than `end`. Returns false if there is none.
    bool ServeNext(std::uint64_t end = c_all);

    bool TakeQuitRequest();
    void PostReadableDescriptors(std::chrono::milliseconds timeout);
    void ServeOrSleep(const Deadline& deadline);
    bool HasWork() const { return m_isAwake || !m_calls.empty() || !m_messages.empty(); }

    // Makes the descriptor readable if there is work. Taking an item from a queue does not update the descriptor, so
    // the descriptor may stay readable until the thread next dispatches or sleeps.
    void UpdateDescriptor();

    void Serve(PendingCall& call) noexcept;
    void ReleaseExportedObject(std::uint64_t objectId) noexcept;
    static void Answer(PendingCall& call, HRESULT result, std::optional<ErrorInfo> errorInfo);

    std::mutex m_mutex; // Guards the members up to the next blank line.
    std::condition_variable m_signal;
    Queue m_calls; // Calls by other threads, and releases of exported objects.
    Queue m_messages;
    std::uint64_t m_nextNumber = 0;
    // The numbers of the quit requests, from the same sequence as Item::number.
    std::deque<std::uint64_t> m_quitRequests;
    // Set by Wake: the thread must check its quit requests and the events that it waits for.
    bool m_isAwake = false;
    bool m_hasEnded = false;
    std::map<std::uint64_t, IUnknown*> m_exportedObjects;
    std::uint64_t m_nextObjectId = 0;
    std::unique_ptr<DescriptorSet> m_descriptors; // Created by the apartment's own thread on first use.

    MessageLoop::ForeignLoop m_foreignLoop;
    // The callers whose calls this thread is serving, outermost first.
    std::vector<const ApartmentQueue*> m_servedCallers;
    std::vector<std::function<void()>> m_afterServedCalls;
};
