// Lets a thread sleep until an event wakes it. Internal to the platform library.
#pragma once

#include "platform/Deadline.h"

class Waiter
{
public:
    // Ends the current Sleep(), or the next one if the thread is not sleeping. Thread-safe.
    virtual void Wake() = 0;

    // Waits until Wake() or `deadline`, but may also return earlier. Must be called on the waiter's own thread.
    virtual void Sleep(const Deadline& deadline) = 0;

protected:
    ~Waiter() = default;
};
