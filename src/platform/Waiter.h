// Lets a thread sleep until an event wakes it. Internal to the platform library.
#pragma once

#include "platform/Deadline.h"

class Waiter
{
public:
    // Wakes the thread from Sleep(). If it is not sleeping yet, its next Sleep() returns immediately. Thread-safe.
    virtual void Wake() = 0;

    // Sleeps until Wake() is called or `deadline` has passed, but may return early. Call this only on the thread that
    // owns the waiter.
    virtual void Sleep(const Deadline& deadline) = 0;

protected:
    ~Waiter() = default;
};
