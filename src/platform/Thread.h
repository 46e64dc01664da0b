// A thread that keeps its library loaded while it runs. The end of the thread is an event that other threads can wait
// for.
#pragma once

#include "platform/Event.h"
#include "platform/ModuleLock.h"

#include <functional>
#include <memory>
#include <thread>

class Thread
{
public:
    Thread(); // Starts no thread. IsRunning returns false.

    // Starts a thread that runs `body`. If `body` uses COM objects, it must create an ApartmentScope first. Throws
    // std::system_error if the system cannot create another thread.
    explicit Thread(std::function<void()> body, ModuleLock lock = {});
    Thread(Thread&& other);
    Thread& operator=(Thread&& other); // Joins the thread that this object had before.
    ~Thread();                         // Joins the thread.

    bool IsRunning() const;

    // Signalled when the thread's function has returned. If the waiting thread must keep serving calls, wait for this
    // event before you call Join.
    Event& Ended() const;

    // Blocks until the thread has ended, without serving calls or messages. Has no effect if it is called on the thread
    // itself.
    void Join();
    void Detach(); // The thread continues to run after this object is destroyed.

    // Returns the thread id that is written to the log.
    static unsigned long CurrentId();

private:
    std::shared_ptr<Event> m_ended; // Shared with the running thread.
    std::thread m_thread;
};
