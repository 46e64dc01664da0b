// An apartment is a thread's queue of incoming calls and posted messages. A thread needs an apartment to run a message
// loop, and to let other threads call its objects.
//
// The thread handles incoming calls in order of arrival, while it runs its message loop, pumps messages, or waits for
// its own call to another thread. So an object can be called while one of its methods is still waiting for another
// thread. Two rules follow from this:
//
// - Update the object's state before you call another object, and read it again afterwards. It may have changed.
// - Never hold a lock while you call another object, because an incoming call may need the same lock.
#pragma once

#include <functional>
#include <memory>

class Apartment
{
public:
    // Returns the apartment of the calling thread, or null if the thread has none.
    static std::shared_ptr<Apartment> Current();

    // Queues `message` to run on the apartment's thread. `message` must not throw. Returns false if the apartment has
    // ended. Thread-safe.
    virtual bool Post(std::function<void()> message) = 0;

    // Makes MessageLoop::Run() return on the apartment's thread, once it has handled the calls and messages that are
    // already queued. If the thread is not running the message loop, this request applies to its next Run(). Returns
    // false if the apartment has ended. Thread-safe.
    virtual bool QuitMessageLoop() = 0;

    // Returns true if the apartment's thread has called an object on the current thread and is waiting for the result.
    virtual bool IsWaitingForCurrentThread() const = 0;

protected:
    ~Apartment() = default;
};

// Runs `work` immediately. Exception: if the current thread is handling calls from other threads, runs `work` after
// these calls have returned. `work` must not throw.
//
// Use this function if `work` waits for a thread to end. While you handle a call from that thread, waiting would
// deadlock, because the thread cannot end before its call returns.
void RunAfterIncomingCalls(std::function<void()> work);

// Gives the current thread an apartment while this object exists. Scopes can be nested, but only the outermost scope
// creates and ends the apartment. When the apartment ends, calls that are still queued fail, queued messages are
// discarded, and the references that other threads hold to objects of this thread are released.
class ApartmentScope
{
public:
    ApartmentScope();
    ApartmentScope(const ApartmentScope&) = delete;
    ApartmentScope& operator=(const ApartmentScope&) = delete;
    ~ApartmentScope();
};
