// A thread that takes part in calls owns an apartment: a queue of calls and posted messages, served by that thread
// alone.
//
// Calls begin in order of arrival, while the thread runs its message loop, pumps, or itself waits for the answer of a
// call. They nest: a later one may run inside an earlier one, and then ends first. So finish your own state first, call
// out last, and trust nothing old afterwards. Never hold a lock over a call.
#pragma once

#include <functional>
#include <memory>

class Apartment
{
public:
    // That of the calling thread; null if it has entered none.
    static std::shared_ptr<Apartment> Current();

    // Runs `message` on the apartment's thread, when that next dispatches messages. Any thread; false if it has ended.
    // A message must not throw.
    virtual bool Post(std::function<void()> message) = 0;

    // Ends the thread's MessageLoop::Run, the next one if it is not running yet, once everything posted before has been
    // served. Any thread; false if the apartment has ended.
    virtual bool Quit() = 0;

    // Whether its thread is waiting for a call that the calling thread is serving.
    virtual bool IsWaitingForThisThread() const = 0;

protected:
    ~Apartment() = default;
};

// Runs `work` on the calling thread when that serves no call of another thread: now, or as soon as the outermost one
// has returned. For work that waits for threads: a caller cannot end while its call is being served. It must not throw.
void AfterServedCalls(std::function<void()> work);

// Makes the calling thread an apartment for as long as this lives. Scopes nest; the outermost one counts. At its end
// calls that still wait fail, and the thread releases what others hold of its objects.
class ApartmentScope
{
public:
    ApartmentScope();
    ApartmentScope(const ApartmentScope&) = delete;
    ApartmentScope& operator=(const ApartmentScope&) = delete;
    ~ApartmentScope();
};
