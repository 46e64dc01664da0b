// Runs tasks in the background, each on its own thread.
#pragma once

#include "framework/base/IDecoupledFunctionObject.h"
#include "platform/Thread.h"

#include <list>
#include <memory>
#include <mutex>

class CInvokeDecoupler
{
public:
    ~CInvokeDecoupler() { WaitForAll(); }

    // Runs object->Execute() on a new thread, which then owns the object. If `object` is null or no thread can be
    // created, returns false and leaves the object with the caller.
    bool Invoke(std::unique_ptr<IDecoupledFunctionObject>&& object);

    // Waits until all threads have ended, and keeps handling incoming calls and messages while it waits. Must be called
    // before any object that the tasks use is destroyed.
    void WaitForAll();

private:
    std::mutex m_mutex; // Guards m_threads.
    std::list<Thread> m_threads;
};
