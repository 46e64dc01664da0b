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

    // Runs task->Execute() on a new thread, which takes ownership of `task`. Returns false if `task` is null or the
    // thread cannot be created. If so, the caller still owns `task`.
    bool Invoke(std::unique_ptr<IDecoupledFunctionObject>&& task);

    // Waits until all threads have ended, and keeps handling incoming calls and messages while waiting. Call this
    // function before you destroy any object that the tasks use.
    void WaitForAll();

private:
    std::mutex m_mutex; // Guards m_threads.
    std::list<Thread> m_threads;
};
