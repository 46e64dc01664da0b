// A thread's queue for calls and messages. Required to run a message loop, and to let other threads call the thread's
// objects.
#pragma once

#include <functional>
#include <memory>

// During a call to another thread, the calling thread keeps handling incoming calls. So hold no lock, keep your object
// consistent, and expect it to change.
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

// Runs `work` immediately, or defers it while this thread is handling calls. Use this to join a thread, because joining
// a caller would deadlock.
void RunAfterIncomingCalls(std::function<void()> work); // `work` must not throw.

// Gives this thread an apartment, shared by nested scopes. When the outermost ends, queued calls fail, messages are
// discarded, and other threads' references are released.
class ApartmentScope
{
public:
    ApartmentScope();
    ApartmentScope(const ApartmentScope&) = delete;
    ApartmentScope& operator=(const ApartmentScope&) = delete;
    ~ApartmentScope();
};
