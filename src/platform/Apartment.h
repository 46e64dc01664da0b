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

    // Runs `message` later on the apartment's thread. `message` must not throw.
    virtual bool Post(std::function<void()> message) = 0;

    // Makes MessageLoop::Run() return after handling everything that is already queued. May be called before Run().
    virtual bool QuitMessageLoop() = 0;

    // Returns true if the apartment's thread is waiting for a COM call that the current thread is handling.
    virtual bool IsWaitingForCurrentThread() const = 0;

protected:
    ~Apartment() = default;
};

// Runs `work` immediately, unless the current thread is handling COM calls from other threads. In that case, runs
// `work` after these calls have returned, because joining one of the calling threads earlier would cause a deadlock.
// `work` must not throw.
void RunAfterIncomingCalls(std::function<void()> work);

// Creates a COM apartment for the current thread and keeps it while this object exists. Nested scopes share the same
// apartment.
class ApartmentScope
{
public:
    ApartmentScope();
    ApartmentScope(const ApartmentScope&) = delete;
    ApartmentScope& operator=(const ApartmentScope&) = delete;

    // Ends the apartment if this is the outermost scope. Discards queued messages, and releases the objects that other
    // threads use. Other threads may keep their proxies, but all calls through them fail, even calls that are already
    // queued.
    ~ApartmentScope();
};
