// For the platform's own files: the inside of an apartment.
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

// A call on its way. It lives on the stack of its caller, who waits for the answer.
struct PendingCall
{
    std::uint64_t object; // As Keep numbered it.
    HRESULT (*work)(void* context, IUnknown* object);
    void* context;
    std::shared_ptr<ApartmentQueue> caller;

    // Guarded by the caller's mutex.
    bool isAnswered = false;
    HRESULT result = S_OK;
    std::optional<ErrorInfo> errorInfo = {};
};

class ApartmentQueue final : public Apartment, public Waiter
{
public:
    // That of the calling thread. Current is null and Required throws ComError if it has entered none.
    static std::shared_ptr<ApartmentQueue> Current();
    static std::shared_ptr<ApartmentQueue> Required();

    // Any thread.

    bool Post(std::function<void()> message) override;
    bool Quit() override;
    bool IsWaitingForThisThread() const override;
    void Wake() override;
    void Submit(PendingCall& call); // Answered at once if the apartment has ended.
    void LetGo(std::uint64_t object);

    // The apartment's own thread.

    // Holds an object for other threads, until they let go or the apartment ends. Find is null afterwards.
    std::uint64_t Keep(IUnknown* object);
    IUnknown* Find(std::uint64_t object);
    void Forget(IUnknown* object); // It is ending.

    void WaitForAnswer(PendingCall& call); // Serves calls meanwhile. Messages stay queued.

    void Run();
    void DispatchPending();
    void Pump();
    void Sleep(const Deadline& deadline) override; // Serves what there is, one call or message at a time.

    void AfterServedCalls(std::function<void()> work);

    DescriptorSet& Descriptors();
    void Lend(MessageLoop::ForeignLoop loop);

    void End();

private:
    struct Item
    {
        std::uint64_t number; // Calls and messages keep one order of arrival.
        std::function<void()> run;
    };
    using Queue = std::deque<Item>;
    static constexpr std::uint64_t c_all = ~std::uint64_t{0};

    bool Push(Queue& queue, std::function<void()> run);
    static std::function<void()> Pop(Queue& queue);
    bool ServeNext(std::uint64_t end = c_all); // Only what has a lower number.
    bool TakeQuit();
    void QueueReadable(std::chrono::milliseconds longest);
    void ServeOrSleep(const Deadline& deadline);
    bool HasWork() const { return m_isAwake || !m_calls.empty() || !m_messages.empty(); }
    void ShowWork(); // The descriptor may stay readable for longer, until the thread next dispatches or sleeps.

    void Serve(PendingCall& call) noexcept;
    void ReleaseKept(std::uint64_t object) noexcept;
    static void Answer(PendingCall& call, HRESULT result, std::optional<ErrorInfo> errorInfo);

    std::mutex m_mutex; // Guards the members down to the gap.
    std::condition_variable m_signal;
    Queue m_calls; // And releases of kept objects.
    Queue m_messages;
    std::uint64_t m_nextNumber = 0;
    std::deque<std::uint64_t> m_quits; // Quit requests, numbered like the items.
    bool m_isAwake = false;            // Something besides the queues wants to be looked at.
    bool m_hasEnded = false;
    std::map<std::uint64_t, IUnknown*> m_kept;
    std::uint64_t m_nextKept = 0;
    std::unique_ptr<DescriptorSet> m_descriptors; // Made by the own thread, when first needed.

    MessageLoop::ForeignLoop m_foreignLoop;
    std::vector<const ApartmentQueue*> m_servedCallers; // Of calls that have not returned, one inside the other.
    std::vector<std::function<void()>> m_afterServedCalls;
};
