// An apartment is a thread's queue of COM calls and messages. Threads need an apartment to share COM objects.
#pragma once

#include <functional>
#include <memory>

// While a thread waits for its COM call to return, it handles calls from other threads. These calls may change your
// objects or need a lock that you hold, so never hold a lock during a COM call.
class Apartment
{
public:
    static std::shared_ptr<Apartment> Current(); // Returns null if the current thread has no apartment.

    // Post() and QuitMessageLoop() are thread-safe, and return false if the apartment has ended.

    // Runs `message` later on the apartment's thread, but not while that thread waits for its COM call to return.
    // `message` must not throw.
    virtual bool Post(std::function<void()> message) = 0;

    // Makes MessageLoop::Run() return after handling everything that is already queued. May be called before Run().
    virtual bool QuitMessageLoop() = 0;

    // Returns true if this apartment's thread is waiting for a COM call that the current thread is handling.
    virtual bool IsWaitingForCurrentThread() const = 0;

protected:
    ~Apartment() = default;
};

// Runs `work` once the current thread is no longer handling COM calls from other threads, or immediately if it is not
// handling any. Use this function to join a worker thread: the worker may be waiting for a COM call that the current
// thread is handling, so joining it directly could cause a deadlock. `work` must not throw.
void RunAfterIncomingCalls(std::function<void()> work);

// Gives the current thread an apartment, so that the thread can use COM objects. Nested scopes share one apartment,
// which ends with the outermost scope.
class ApartmentScope
{
public:
    ApartmentScope();
    ApartmentScope(const ApartmentScope&) = delete;
    ApartmentScope& operator=(const ApartmentScope&) = delete;

    // Ending the apartment discards queued messages and releases the objects that other threads use. Other threads may
    // keep their proxies, but all calls through them fail, even calls that are already queued.
    ~ApartmentScope();
};
