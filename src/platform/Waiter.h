// For the platform's own files: how threads sleep until an event wakes them.
#pragma once

#include "platform/Deadline.h"

class Waiter
{
public:
    virtual void Wake() = 0; // Any thread. Ends the Sleep that runs, or the next one.

    // On its own thread. Whoever sleeps looks for himself what has changed; there may be nothing.
    virtual void Sleep(const Deadline& deadline) = 0;

protected:
    ~Waiter() = default;
};
