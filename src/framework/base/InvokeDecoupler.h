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

    // Runs task->Execute() on a new thread. Returns false and leaves `task` with the caller if the thread cannot be
    // started.
    bool Invoke(std::unique_ptr<IDecoupledFunctionObject>&& task);

    // Waits for all tasks to end, so that the caller can safely destroy objects they use. Keeps handling COM calls and
    // messages while it waits.
    void WaitForAll();

private:
    std::mutex m_mutex; // Guards m_threads.
    std::list<Thread> m_threads;
};
