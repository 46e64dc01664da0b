// Lets a thread sleep until an event wakes it. Internal to the platform library.
#pragma once

#include "platform/Deadline.h"

class Waiter
{
public:
    // Ends Sleep(). If the thread is not sleeping yet, its next Sleep() returns immediately. Thread-safe.
    virtual void Wake() = 0;

    // Waits for Wake() or `deadline`, but may return early. Must be called on the thread that owns this object.
    virtual void Sleep(const Deadline& deadline) = 0;

protected:
    ~Waiter() = default;
};
