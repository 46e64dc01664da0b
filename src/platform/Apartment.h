// An apartment is a queue of calls and posted messages that belongs to one thread. A thread needs an apartment to run a
// message loop and to let other threads call its objects. Only the thread itself serves the queue.
//
// The thread serves calls in order of arrival while it runs its message loop, pumps messages, or waits for one of its
// own calls to return. An object can therefore be called again while it is still waiting for a call of its own:
//
// - Update the object's state before you call another object. Read the state again after the call, because it may have
//   changed.
// - Never hold a lock during a call. A call that is served in the meantime may need the same lock.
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

    // Makes MessageLoop::Run() return on the apartment's thread, after the thread has served everything that was queued
    // before this request. If the message loop is not running, its next Run() returns. Returns false if the apartment
    // has ended. Thread-safe.
    virtual bool QuitMessageLoop() = 0;

    // Returns true if the apartment's thread has called an object on the current thread and is waiting for the call to
    // return.
    virtual bool IsWaitingForThisThread() const = 0;

protected:
    ~Apartment() = default;
};

// Runs `work` on the current thread when the thread is not serving any call from another thread: immediately, or after
// the outermost call has returned. Use this function for work that waits for other threads to end. If such work ran
// during a call, it could deadlock, because the thread that made the call cannot end before the call returns.
//
// `work` must not throw.
void RunAfterServedCalls(std::function<void()> work);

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
