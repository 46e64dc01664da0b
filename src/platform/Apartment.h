// An apartment is a thread's queue of COM calls and messages. Threads need an apartment to share COM objects.
#pragma once

#include <functional>
#include <memory>

// While a thread waits for its COM call to return, it handles calls from other threads. These calls may change your
// objects or need a lock that you hold, so never hold a lock during a COM call.
class Apartment
{
public:
    // Returns the apartment of the current thread, or null if the thread has none.
    static std::shared_ptr<Apartment> Current();

    // Queues `message` to run on the apartment's thread. Returns false if the apartment has ended.
    virtual bool Post(std::function<void()> message) = 0; // Thread-safe. `message` must not throw.

    // Makes MessageLoop::Run() return after handling everything that is already queued. Returns false if the apartment
    // has ended.
    virtual bool QuitMessageLoop() = 0; // Thread-safe. May be called before Run().

    // Returns true if the current thread is handling a COM call from the apartment's thread.
    virtual bool IsWaitingForCurrentThread() const = 0;

protected:
    ~Apartment() = default;
};

// Runs `work` once the current thread is no longer handling COM calls from other threads. `work` can then join these
// threads without a deadlock, because they are no longer waiting for the current thread. `work` must not throw.
void RunAfterIncomingCalls(std::function<void()> work);

// Gives the current thread an apartment while this object exists. Nested scopes share the same apartment.
class ApartmentScope
{
public:
    ApartmentScope();
    ApartmentScope(const ApartmentScope&) = delete;
    ApartmentScope& operator=(const ApartmentScope&) = delete;
    // Ends the apartment if this is the outermost scope. Queued calls fail, and queued messages are discarded.
    ~ApartmentScope();
};
