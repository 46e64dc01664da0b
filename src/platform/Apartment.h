// Each thread that runs a message loop or passes its COM objects to other threads needs an apartment: a queue of the
// COM calls and messages that it must handle.
#pragma once

#include <functional>
#include <memory>

// While a thread waits for its own COM call to return, it also handles calls from other threads. Do not hold a lock
// during a COM call, and remember that those calls may have changed your objects when it returns.
class Apartment
{
public:
    // Returns the apartment of the current thread, or null if the thread has none.
    static std::shared_ptr<Apartment> Current();

    // Queues `message` to run on the apartment's thread. Returns false if the apartment has ended.
    virtual bool Post(std::function<void()> message) = 0; // Thread-safe. `message` must not throw.

    // Makes MessageLoop::Run() return on the apartment's thread after all calls and messages queued so far have been
    // handled. If Run() is not active, its next call returns instead. Returns false if the apartment has ended.
    virtual bool QuitMessageLoop() = 0; // Thread-safe.

    // Returns true if the apartment's thread is waiting for a COM call that the current thread is handling.
    virtual bool IsWaitingForCurrentThread() const = 0;

protected:
    ~Apartment() = default;
};

// Runs `work` as soon as this thread is not handling any COM calls. Use it to join a thread that may be waiting for one
// of those calls.
void RunAfterIncomingCalls(std::function<void()> work); // `work` must not throw.

// Gives the current thread an apartment. Nested scopes share the apartment, which ends with the outermost scope.
class ApartmentScope
{
public:
    ApartmentScope();
    ApartmentScope(const ApartmentScope&) = delete;
    ApartmentScope& operator=(const ApartmentScope&) = delete;
    // If this is the thread's outermost scope, ends the apartment: queued calls fail, messages are discarded, and
    // objects that other threads still use are released.
    ~ApartmentScope();
};
