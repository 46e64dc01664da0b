// A thread that keeps its library loaded and whose end can be waited for like any event.
#pragma once

#include "platform/Event.h"
#include "platform/ModuleLock.h"

#include <functional>
#include <memory>
#include <thread>

class Thread
{
public:
    Thread(); // None: it has ended.

    // A body that calls or owns COM objects begins with an ApartmentScope. Throws std::system_error if the system has
    // no thread left.
    explicit Thread(std::function<void()> body, ModuleLock lock = {});
    Thread(Thread&& other);
    Thread& operator=(Thread&& other); // Joins a thread that it still had.
    ~Thread();                         // Joins.

    bool IsRunning() const;

    // Signalled when the body has returned. For waits that serve calls meanwhile, before a Join.
    Event& Ended() const;

    void Join();   // Waits without serving anything. Does nothing on the thread itself.
    void Detach(); // Lets the thread outlive this object.

    // As log lines show it.
    static unsigned long CurrentId();

private:
    std::shared_ptr<Event> m_ended; // The running thread holds it, too.
    std::thread m_thread;
};
