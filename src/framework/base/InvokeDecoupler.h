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

    // If the thread cannot start, returns false, and the caller keeps `task`.
    bool Invoke(std::unique_ptr<IDecoupledFunctionObject>&& task);

    // Handles COM calls and messages while waiting. Call this before destroying objects that tasks use.
    void WaitForAll();

private:
    std::mutex m_mutex; // Guards m_threads.
    std::list<Thread> m_threads;
};
