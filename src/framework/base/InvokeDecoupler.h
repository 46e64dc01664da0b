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

    // Runs task->Execute() on a new thread. If the thread cannot be started, returns false, and the caller still owns
    // `task`.
    bool Invoke(std::unique_ptr<IDecoupledFunctionObject>&& task);

    // Waits for all tasks to end. Call this before destroying anything that the tasks use. While waiting, this thread
    // keeps handling COM calls and messages.
    void WaitForAll();

private:
    std::mutex m_mutex; // Guards m_threads.
    std::list<Thread> m_threads;
};
