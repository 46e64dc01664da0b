// Tests calls between threads, including calls to a thread that is shutting down.
#include "Task.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>

#include <poll.h>
#include <sys/resource.h>

using namespace std::chrono_literals;

namespace {

HRESULT DoNothing(ITask*) { return S_OK; }

// Waits until a call or a message is in this thread's queue, and leaves it there.
void WaitForWork()
{
    pollfd work{MessageLoop::GetPendingWorkDescriptor(), POLLIN, 0};
    // poll() returns 1 when the descriptor is readable and 0 after the 60 seconds, so a call that
    // never arrives fails the test instead of blocking it forever.
    ASSERT_EQ(poll(&work, 1, 60000), 1);
}

TEST(Apartment, RunsNestedCallsOnTheThreadOfTheCalledObject)
{
    TaskThread frame;
    TaskThread events;
    std::vector<std::pair<std::string, std::thread::id>> log;
    // The log needs no lock although two threads write to it: each step runs while the thread that
    // caused it waits for the call to return.
    const auto logStep = [&](const char* what) { log.emplace_back(what, std::this_thread::get_id()); };

    const std::uint32_t sink = events.RegisterTask([&](ITask* caller) {
        logStep("sink is called");
        const HRESULT result = caller->Do(nullptr);
        logStep("sink returns");
        return result;
    });
    ComPtr<ITask> keptSink;
    const std::uint32_t object = frame.RegisterTask([&](ITask* newSink) {
        logStep("object is called");
        // The nested call from the sink passes null, which must not replace the sink that is in
        // use at that moment.
        if (newSink) keptSink = newSink;
        return S_OK;
    });

    // This thread only passes `sink` to `object`. After that, the two must call each other directly, because this
    // thread cannot handle calls while it waits in Run().
    const ApartmentScope scope;
    EXPECT_EQ(InterfaceTable::Get<ITask>(object)->Do(InterfaceTable::Get<ITask>(sink).Get()), S_OK);
    std::thread::id frameId;
    frame.Run([&] {
        frameId = std::this_thread::get_id();
        // This call blocks the frame thread until the sink returns, yet the sink calls back an
        // object on that same thread. The frame thread must serve that call while it waits, or
        // both threads would hang.
        EXPECT_EQ(keptSink->Do(InterfaceTable::Get<ITask>(object).Get()), S_OK);
        // Released here, on the thread that received the pointer, rather than by the test thread
        // at the end of the test.
        keptSink = nullptr;
    });
    std::thread::id eventsId;
    events.Run([&] { eventsId = std::this_thread::get_id(); });

    const std::vector<std::pair<std::string, std::thread::id>> expected = {{"object is called", frameId},
                                                                           {"sink is called", eventsId},
                                                                           {"object is called", frameId},
                                                                           {"sink returns", eventsId}};
    EXPECT_EQ(log, expected);
}

TEST(Apartment, ReportsWhetherItsThreadWaitsForACallToReturn)
{
    TaskThread frame;
    const ApartmentScope scope;
    const std::shared_ptr<Apartment> caller = Apartment::Current();
    std::vector<bool> isWaiting;
    const auto recordState = [&](ITask*) {
        // This runs on the frame thread and asks whether the test thread's apartment is waiting
        // for it: true during the COM call, false during Run().
        isWaiting.push_back(caller->IsWaitingForCurrentThread());
        return S_OK;
    };
    const std::uint32_t object = frame.RegisterTask(recordState);
    EXPECT_EQ(InterfaceTable::Get<ITask>(object)->Do(nullptr), S_OK);
    // Run() also blocks this thread, but is not a COM call, so recordState() must record false.
    frame.Run([&] { recordState(nullptr); });
    EXPECT_EQ(isWaiting, (std::vector<bool>{true, false}));
}

// Deliver() has one argument of each type that needs special treatment when a proxy passes it to another thread.
struct ICourier : IDispatch
{
    static constexpr GUID iid = u"7C2B6C1E-2C0B-4B8C-8B3B-0B8E5F0A1C02"_guid;
    virtual HRESULT Deliver(BSTR text, VARIANT value, const VARIANT* key, ITask* task, VARIANT* returnedValue,
                            ITask** returnedTask, BSTR* returnedText) = 0;

protected:
    ~ICourier() = default;
};

// Stands in for an ICourier that lives on another thread. Call() takes the method and its
// arguments and has the method run on the object's own thread. A new method in ICourier needs an
// override here too.
class CourierProxy final : public Proxy<ICourier>
{
    using Proxy::Proxy;
    HRESULT Deliver(BSTR text, VARIANT value, const VARIANT* key, ITask* task, VARIANT* returnedValue,
                    ITask** returnedTask, BSTR* returnedText) override
    {
        return Call(&ICourier::Deliver, text, value, key, task, returnedValue, returnedTask, returnedText);
    }
};
const ProxyRegistration<CourierProxy> c_courierProxy;

struct IWithoutProxyClass : IUnknown
{
    static constexpr GUID iid = u"7C2B6C1E-2C0B-4B8C-8B3B-0B8E5F0A1C03"_guid;

protected:
    ~IWithoutProxyClass() = default;
};

class Courier final : public ComObject<ICourier, ITask, IWithoutProxyClass>
{
public:
    HRESULT Deliver(BSTR text, VARIANT value, const VARIANT* key, ITask* task, VARIANT* returnedValue,
                    ITask** returnedTask, BSTR* returnedText) override
    {
        // The caller sends a null key and an object as the value, so S_OK proves that both arrived
        // as such. Detach() hands each result to the caller, who must release it.
        if (key || value.vt != VT_DISPATCH) return E_INVALIDARG;
        *returnedValue = Variant(value).Detach();
        *returnedTask = ComPtr<ITask>(task).Detach();
        *returnedText = text ? Bstr(View(text)).Detach() : nullptr;
        return S_OK;
    }
    HRESULT Do(ITask*) override
    {
        // The error details are set on the object's thread. A test below checks that they reach
        // the calling thread together with the E_FAIL.
        SetErrorInfo(ErrorInfo{ITask::iid, u"Courier.1", u"closed today"});
        return E_FAIL;
    }
};

TEST(Apartment, AnObjectPassedBackToItsOwnThreadIsNotAProxy)
{
    TaskThread other;
    std::uint32_t cookie = 0;
    // Registering inside Run() makes the other thread the owner of the object. Only the cookie, a
    // plain number, is carried over to this thread.
    other.Run([&] { cookie = InterfaceTable::Register<ICourier>(MakeObject<Courier>().Get()); });

    const ApartmentScope scope;
    const ComPtr<ICourier> courier = InterfaceTable::Get<ICourier>(cookie);
    const ComPtr<Task> mine = MakeObject<Task>(DoNothing);
    Variant value;
    ComPtr<ITask> task;
    Bstr text(u"old");
    // The object travels to the other thread and back, both inside a VARIANT and as an interface
    // pointer. Both results must be the original pointer, because a proxy here would send calls to
    // this thread through its own queue.
    EXPECT_EQ(courier->Deliver(nullptr, Variant(static_cast<IDispatch*>(mine.Get())), nullptr, mine.Get(), value.Out(),
                               task.Out(), text.Out()),
              S_OK);
    EXPECT_EQ(value.Type(), VT_DISPATCH);
    EXPECT_EQ(value.Get().dispatch, mine.Get());
    EXPECT_EQ(task.Get(), mine.Get());
    // The null text must stay null on the way there and back, and must replace the old content.
    EXPECT_TRUE(text.IsNull());
}

TEST(Apartment, AProxySupportsAllInterfacesThatHaveAProxyClass)
{
    TaskThread other;
    std::uint32_t cookie = 0;
    other.Run([&] { cookie = InterfaceTable::Register<ICourier>(MakeObject<Courier>().Get()); });

    // The calls below must work even though this thread has no apartment.
    const ComPtr<ICourier> courier = InterfaceTable::Get<ICourier>(cookie);
    EXPECT_FALSE(courier.As<IClassFactory>());      // Not implemented by the object.
    EXPECT_FALSE(courier.As<IWithoutProxyClass>()); // Implemented by the object, but without a proxy class.
    const ComPtr<ITask> task = courier.As<ITask>();
    ASSERT_TRUE(task);
    try {
        // The proxy returns only an HRESULT; ThrowIfFailed() turns it into a ComError that carries
        // the source and description set by Courier::Do().
        ThrowIfFailed(task->Do(nullptr));
        FAIL();
    } catch (const ComError& error) {
        EXPECT_EQ(error.Result(), E_FAIL);
        EXPECT_EQ(error.Source(), u"Courier.1");
        EXPECT_EQ(error.Description(), u"closed today");
    }
}

TEST(Apartment, TheLastReleaseDestroysTheObjectOnItsOwnThread)
{
    struct Tracked
    {
        std::mutex& mutex;
        std::thread::id& destructionThread;
        ~Tracked()
        {
            const std::lock_guard lock(mutex);
            destructionThread = std::this_thread::get_id();
        }
    };

    TaskThread objectThread;
    std::mutex mutex;
    std::thread::id destructionThread;
    // Copies of the lambda share one Tracked through the shared_ptr, so its destructor runs once,
    // with the last copy. Captured by value, each copy would record a thread of its own.
    const std::uint32_t cookie = objectThread.RegisterTask(
        [tracked = std::shared_ptr<Tracked>(new Tracked{mutex, destructionThread})](ITask*) { return S_OK; });
    ComPtr<ITask> task = InterfaceTable::Get<ITask>(cookie);
    {
        // The destructor of Tracked locks this mutex, so the test would hang if the destructor ran on this thread.
        const std::lock_guard lock(mutex);
        InterfaceTable::Revoke(cookie);
        // Revoke() has dropped the reference of the table, so this is the last one. The destructor
        // cannot finish before the mutex is free, so releasing a proxy must not wait for it.
        task = nullptr;
    }
    EXPECT_FALSE(InterfaceTable::Get<ITask>(cookie));
    // A default-constructed thread id equals that of no running thread, so this also fails if the
    // object has not been destroyed by now.
    objectThread.Run([&] { EXPECT_EQ(destructionThread, std::this_thread::get_id()); });
}

TEST(Apartment, FailsQueuedCallsAndReleasesItsObjectsWhenItEnds)
{
    TaskThread peer;
    bool wasNotified = false;
    const std::uint32_t observer = peer.RegisterTask([&](ITask* endingObject) {
        wasNotified = true;
        // While its apartment ends, the object can still make calls, but calls to it are refused.
        // Without this error, the two threads would wait for each other.
        EXPECT_EQ(endingObject->Do(nullptr), RPC_E_DISCONNECTED);
        return S_OK;
    });

    class NotifyingObject final : public ComObject<ITask>
    {
    public:
        explicit NotifyingObject(std::uint32_t watcher) : m_observer(watcher) {}
        HRESULT Do(ITask*) override { return S_OK; }

    private:
        // Calls out to another thread in the middle of destruction and passes the dying object
        // along, so the apartment must still be able to wait for a reply at this point.
        void PrepareDestruction() override { EXPECT_EQ(InterfaceTable::Get<ITask>(m_observer)->Do(this), S_OK); }
        const std::uint32_t m_observer;
    };

    std::uint32_t cookie = 0;
    Event ready(Event::Reset::Automatic);
    Thread objectThread([&] {
        const ApartmentScope scope;
        // The temporary pointer is gone after this line, so the table holds the only reference,
        // and the ending apartment has to release the object.
        cookie = InterfaceTable::Register<ITask>(MakeObject<NotifyingObject>(observer).Get());
        ready.Set();
        // Returns as soon as the call from the test thread is queued, without running it. Leaving
        // the scope then ends the apartment with that call still pending.
        WaitForWork();
    });
    // Also makes it correct to read `cookie` without a lock, because it was written before Set().
    ready.Wait();
    const ComPtr<ITask> task = InterfaceTable::Get<ITask>(cookie);
    EXPECT_EQ(task->Do(nullptr), RPC_E_DISCONNECTED); // The call was still queued when the apartment ended.
    objectThread.Join();
    EXPECT_TRUE(wasNotified);
    EXPECT_EQ(task->Do(nullptr), RPC_E_DISCONNECTED); // The apartment has already ended.
    EXPECT_FALSE(InterfaceTable::Get<ICourier>(cookie));
}

TEST(Apartment, CallsFailInsteadOfHangingWhenTheApartmentEnds)
{
    for (int round = 0; round < 100; ++round) {
        Event called(Event::Reset::Automatic);
        std::vector<Thread> callers;
        // The order of declaration matters. Locals are destroyed in reverse, so the object's
        // thread ends first, while the callers are still calling; `called` comes first because the
        // callers use it to their end.
        TaskThread objectThread;
        const std::uint32_t cookie = objectThread.RegisterTask(DoNothing);
        for (int i = 0; i < 3; ++i) {
            // `cookie` is captured by value because it is destroyed before the callers have ended.
            callers.emplace_back([&, cookie] {
                const ComPtr<ITask> task = InterfaceTable::Get<ITask>(cookie);
                HRESULT result = S_OK;
                while (result == S_OK) {
                    result = task->Do(nullptr);
                    called.Set();
                }
                EXPECT_EQ(result, RPC_E_DISCONNECTED);
            });
        }
        called.Wait();
    }
}

TEST(Apartment, UsesNoFileDescriptorByDefault)
{
    rlimit descriptors{};
    getrlimit(RLIMIT_NOFILE, &descriptors);
    descriptors.rlim_cur = 100;
    ASSERT_EQ(setrlimit(RLIMIT_NOFILE, &descriptors), 0);

    // All 600 threads exist at the same time. With a limit of 100 descriptors, even one descriptor
    // per thread would make this fail.
    std::vector<std::unique_ptr<TaskThread>> threads(600);
    std::vector<std::uint32_t> cookies;
    for (auto& thread : threads) {
        thread = std::make_unique<TaskThread>();
        cookies.push_back(thread->RegisterTask(DoNothing));
    }
    for (const std::uint32_t cookie : cookies)
        EXPECT_EQ(InterfaceTable::Get<ITask>(cookie)->Do(nullptr), S_OK);
}

// All threads call each other at the same time, and each called thread calls its caller back.
TEST(Apartment, ServesCallsWhileItsThreadWaitsForACallToReturn)
{
    constexpr std::size_t c_threads = 8;
    constexpr int c_rounds = 100;
    std::vector<std::uint32_t> cookies(c_threads);
    std::atomic<int> served = 0;
    // Declared after `cookies` and `served`, so the threads are gone before the data that their
    // tasks refer to.
    std::vector<std::unique_ptr<TaskThread>> threads(c_threads);
    for (std::size_t i = 0; i < c_threads; ++i) {
        threads[i] = std::make_unique<TaskThread>();
        // Half of the threads use GetPendingWorkDescriptor(), which makes them wait with epoll instead of a condition
        // variable.
        if (i % 2) threads[i]->Run([] { MessageLoop::GetPendingWorkDescriptor(); });
        cookies[i] = threads[i]->RegisterTask([&](ITask* caller) {
            ++served;
            return caller ? caller->Do(nullptr) : S_OK;
        });
    }

    std::vector<Thread> callers;
    for (std::size_t i = 0; i < c_threads; ++i) {
        // Run() blocks its caller, so each thread needs a helper of its own for all eight to call
        // at the same time.
        callers.emplace_back([&, i] {
            threads[i]->Run([&, i] {
                // Fixed seeds repeat the same choices in each run. The + 1 matters because
                // minstd_rand treats the seeds 0 and 1 alike, so two threads would make the same
                // choices.
                std::minstd_rand random(static_cast<unsigned>(i + 1));
                const ComPtr<ITask> mine = InterfaceTable::Get<ITask>(cookies[i]);
                for (int round = 0; round < c_rounds; ++round) {
                    const ComPtr<ITask> other = InterfaceTable::Get<ITask>(cookies[random() % c_threads]);
                    EXPECT_EQ(other->Do(mine.Get()), S_OK);
                }
            });
        });
    }
    callers.clear();
    // Each round counts twice, once for the call and once for the call back: 2 * 100 * 8 = 1600.
    // The callers must have ended before this is read.
    EXPECT_EQ(served, 2 * c_rounds * static_cast<int>(c_threads));
}

} // namespace
