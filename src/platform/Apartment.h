// An apartment is a queue of calls and posted messages that belongs to one thread. A thread needs an apartment to run a
// message loop and to let other threads call its objects. Only the thread itself serves the queue.
//
// The thread serves calls in order of arrival while it runs its message loop, pumps messages, or waits for one of its
// own calls to return. Calls can therefore nest: while the thread waits inside one call, it may serve a later call,
// which then returns first. Update your own state before you call another object, and read all state again after the
// call. Never hold a lock during a call.
#pragma once

#include <functional>
#include <memory>

class Apartment
{
public:
    // Returns the apartment of the calling thread, or null if the thread has none.
    static std::shared_ptr<Apartment> Current();

    // Queues `message`, which the apartment's thread runs when it next dispatches messages. Returns false if the
    // apartment has ended. Thread-safe. `message` must not throw.
    virtual bool Post(std::function<void()> message) = 0;

    // Makes MessageLoop::Run return on the apartment's thread, after the thread has served everything that was queued
    // before this request. If Run is not running, the next Run returns. Returns false if the apartment has ended.
    // Thread-safe.
    virtual bool Quit() = 0;

    // Returns true if the apartment's thread is waiting for a call that the calling thread is serving.
    virtual bool IsWaitingForThisThread() const = 0;

protected:
    ~Apartment() = default;
};

// Runs `work` on the calling thread as soon as the thread is not serving a call from another thread: immediately, or
// after the outermost call has returned. Use this function for work that waits for other threads to end, because a
// thread cannot end while it waits for this thread to return from a call. `work` must not throw.
void RunAfterServedCalls(std::function<void()> work);

// Gives the calling thread an apartment for the lifetime of this object. Scopes can be nested, but only the outermost
// scope creates and ends the apartment. When the apartment ends, calls that are still queued fail, queued messages are
// discarded, and the references that other threads hold to objects of this thread are released.
class ApartmentScope
{
public:
    ApartmentScope();
    ApartmentScope(const ApartmentScope&) = delete;
    ApartmentScope& operator=(const ApartmentScope&) = delete;
    ~ApartmentScope();
};
