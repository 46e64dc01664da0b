// Lets a thread sleep until an event wakes it. Internal to the platform library.
#pragma once

#include "platform/Deadline.h"

class Waiter
{
public:
    // Thread-safe. Ends the current Sleep. If the thread is not sleeping, the next Sleep returns immediately.
    virtual void Wake() = 0;

    // Must be called on the waiter's own thread. May return spuriously, so the caller must check its condition after
    // each call.
    virtual void Sleep(const Deadline& deadline) = 0;

protected:
    ~Waiter() = default;
};
