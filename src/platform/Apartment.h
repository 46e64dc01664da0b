// A thread's queue of COM calls and messages. Without it, a thread cannot run a message loop or pass its COM objects to
// other threads.
#pragma once

#include <functional>
#include <memory>

// Until a thread's COM call returns, the thread handles incoming calls. These may change its objects, or deadlock if it
// holds a lock.
class Apartment
{
public:
    // Returns the apartment of the current thread, or null if the thread has none.
    static std::shared_ptr<Apartment> Current();

    // Queues `message` to run on the apartment's thread. Returns false if the apartment has ended.
    virtual bool Post(std::function<void()> message) = 0; // Thread-safe. `message` must not throw.

    // Ends the thread's current or next MessageLoop::Run() once the queued calls and messages have been handled.
    // Returns false if the apartment has ended.
    virtual bool QuitMessageLoop() = 0; // Thread-safe.

    // Returns true if the apartment's thread is waiting for a COM call that the current thread is handling.
    virtual bool IsWaitingForCurrentThread() const = 0;

protected:
    ~Apartment() = default;
};

// Runs `work` immediately, or after the COM calls that this thread is handling. During such a call, joining the calling
// thread would deadlock.
void RunAfterIncomingCalls(std::function<void()> work); // `work` must not throw.

// Gives the current thread an apartment. Nested scopes share the apartment, which ends with the outermost scope.
class ApartmentScope
{
public:
    ApartmentScope();
    ApartmentScope(const ApartmentScope&) = delete;
    ApartmentScope& operator=(const ApartmentScope&) = delete;
    // The outermost scope ends the apartment: queued calls fail, messages are discarded, and references held by other
    // threads are released.
    ~ApartmentScope();
};
