// Runs function objects in the background, each on its own thread.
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

    // Returns false if `object` is null or no thread can be created. The caller then still owns the object.
    bool Invoke(std::unique_ptr<IDecoupledFunctionObject>&& object);

    // Waits until all threads have ended. Serves incoming calls and messages while it waits. Must be called before any
    // object that the threads use is destroyed.
    void WaitForAll();

private:
    std::mutex m_mutex; // Guards m_threads.
    std::list<Thread> m_threads;
};
