// A thread's queue for calls and messages. Required to run a message loop, and to let other threads call the thread's
// objects.
#pragma once

#include <functional>
#include <memory>

// An object can receive calls while it waits for another thread. Meanwhile, hold no lock, keep its state consistent,
// and expect it to change.
class Apartment
{
public:
    // Returns the apartment of the calling thread, or null if the thread has none.
    static std::shared_ptr<Apartment> Current();

    // Queues `message`, which must not throw, for the apartment's thread. Returns false if the apartment has ended.
    virtual bool Post(std::function<void()> message) = 0; // Thread-safe.

    // Ends the thread's current or next MessageLoop::Run() once the queued calls and messages have been handled.
    // Returns false if the apartment has ended.
    virtual bool QuitMessageLoop() = 0; // Thread-safe.

    // Returns true if the apartment's thread has called an object on the current thread and is waiting for the result.
    virtual bool IsWaitingForCurrentThread() const = 0;

protected:
    ~Apartment() = default;
};

// Runs `work` immediately, or after the current incoming calls have returned. Use this to join a thread that may be one
// of the callers.
void RunAfterIncomingCalls(std::function<void()> work); // `work` must not throw.

// Gives the current thread an apartment until the outermost scope ends. Then queued calls fail, queued messages are
// discarded, and other threads' references are released.
class ApartmentScope
{
public:
    ApartmentScope();
    ApartmentScope(const ApartmentScope&) = delete;
    ApartmentScope& operator=(const ApartmentScope&) = delete;
    ~ApartmentScope();
};
