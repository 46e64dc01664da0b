// A thread that holds a ModuleLock while it runs, so that its library is not unloaded.
#pragma once

#include "platform/Event.h"
#include "platform/ModuleLock.h"

#include <functional>
#include <memory>
#include <thread>

class Thread
{
public:
    Thread(); // Creates an object without a thread. IsRunning() returns false.

    // `body` must create an ApartmentScope before it uses COM objects. Throws std::system_error if creating the thread
    // fails.
    explicit Thread(std::function<void()> body, ModuleLock lock = {});
    Thread(Thread&& other);
    Thread& operator=(Thread&& other); // Joins the old thread.
    ~Thread();                         // Joins the thread.

    bool IsRunning() const;

    Event& GetEndedEvent() const;

    // Waits for the thread to end, without handling COM calls. This causes a deadlock if the thread calls a COM object
    // that belongs to the thread that called Join(). To avoid this, first wait for GetEndedEvent() with
    // WaitForObjectPumpingMessages().
    void Join();
    void Detach();

    // Returns the id of the current thread for use in the log.
    static unsigned long CurrentId();

private:
    std::shared_ptr<Event> m_endedEvent; // Shared with the running thread.
    std::thread m_thread;
};
