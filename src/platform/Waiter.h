// Lets a thread sleep until an event wakes it. Internal to the platform library.
#pragma once

#include "platform/Deadline.h"

class Waiter
{
public:
    // Ends the current Sleep(), or the next one if the thread is not sleeping. Thread-safe.
    virtual void Wake() = 0;

    // Must be called on the waiter's own thread. Can return early, so check your condition again after each call.
    virtual void Sleep(const Deadline& deadline) = 0;

protected:
    ~Waiter() = default;
};
