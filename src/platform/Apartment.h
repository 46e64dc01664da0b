// An apartment is a thread's queue of COM calls and messages. A thread needs one if it runs a message loop or lets
// other threads use its COM objects.
#pragma once

#include <functional>
#include <memory>

// While a thread waits for its own COM call to return, it also handles calls from other threads. Do not hold a lock
// during a COM call, and expect your objects to have changed when it returns.
class Apartment
{
public:
    // Returns the apartment of the current thread, or null if the thread has none.
    static std::shared_ptr<Apartment> Current();

    // Queues `message` to run on the apartment's thread. Returns false if the apartment has ended.
    virtual bool Post(std::function<void()> message) = 0; // Thread-safe. `message` must not throw.

    // Makes MessageLoop::Run() return on the apartment's thread once everything queued so far has been handled. If
    // Run() is not active, the request applies to the next call of Run(). Returns false if the apartment has ended.
    virtual bool QuitMessageLoop() = 0; // Thread-safe.

    // Returns true if the apartment's thread is waiting for a COM call that the current thread is handling.
    virtual bool IsWaitingForCurrentThread() const = 0;

protected:
    ~Apartment() = default;
};

// Runs `work` once this thread has finished all the COM calls that it is handling. `work` can then join a thread that
// made one of these calls, without causing a deadlock.
void RunAfterIncomingCalls(std::function<void()> work); // `work` must not throw.

// Gives the current thread an apartment for as long as this object exists. Nested scopes share one apartment, which
// ends when the outermost scope does.
class ApartmentScope
{
public:
    ApartmentScope();
    ApartmentScope(const ApartmentScope&) = delete;
    ApartmentScope& operator=(const ApartmentScope&) = delete;
    // Ends the apartment if this is the outermost scope on the thread. Queued calls then fail, messages are discarded,
    // and objects that other threads still use are released.
    ~ApartmentScope();
};
