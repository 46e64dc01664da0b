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

    // Waits until all tasks have ended, so that the caller can destroy objects that the tasks use. Meanwhile, handles
    // incoming COM calls and messages.
    void WaitForAll();

private:
    std::mutex m_mutex; // Guards m_threads.
    std::list<Thread> m_threads;
};
